/*
 * Starts the zip workers and keeps a list of them, so that they can be killed together. Each
 * worker is listed before it starts and stays there until removeDownThread takes it out or
 * killsAllDown empties the list. The list may be used from several threads and is touched only
 * under its lock.
 */
#include "update/unpacking/UnZipThread.h"

#include <mutex>
#include <vector>

#include "core/DorvoDebug.h"
#include "resources/ResTempData.h"
#include "update/unpacking/DorvoUnzip.h"
#include "update/unpacking/UnzipToCacheNew.h"

namespace dorvo {
namespace {

using Queue = UnZipThread::Queue;

std::mutex downsLock;
constinit std::vector<Ref<ZipWorker>> downs;

/// Before it starts: it may have ended by the time that `start` returns.
void enlist(const Ref<ZipWorker>& worker) {
    std::lock_guard guard(downsLock);
    downs.push_back(worker);
}

/// With a line for each step: the log of a launch that stands still here shows how far it came.
template <class CacheWorker>
Ref<ZipWorker> startOnArchive(const std::string& name, const ResTempData& request, Bytes archive, const Queue& complete,
                              const Queue& error) {
    DorvoDebug::Log(name + " 1", request.clientURL);
    // The size is read here because the next step moves the archive into the worker.
    DorvoDebug::Log(name + " 2", archive.size());
    const Ref<ZipWorker> worker = create<CacheWorker>(request, std::move(archive));
    DorvoDebug::Log(name + " 3");
    enlist(worker);
    DorvoDebug::Log(name + " 4");
    worker->start(complete, error);
    DorvoDebug::Log(name + " 5");
    return worker;
}

}  // namespace

Ref<ZipWorker> UnZipThread::unzip(const std::string& zipFile, const std::string& folder, const Queue&,
                                  const Queue& complete, const Queue& error) {
    const Ref<ZipWorker> worker = create<DorvoUnzip>(zipFile, folder);
    enlist(worker);
    worker->start(complete, error);
    return worker;
}

Ref<ZipWorker> UnZipThread::unzipToCache(const ResTempData& request, Bytes archive, const Queue&, const Queue& complete,
                                         const Queue& error) {
    return startOnArchive<UnzipToCache>("unzipToCache", request, std::move(archive), complete, error);
}

Ref<ZipWorker> UnZipThread::unzipToCacheNew(const ResTempData& request, Bytes archive, const Queue&,
                                            const Queue& complete, const Queue& error) {
    return startOnArchive<UnzipToCacheNew>("unzipToCacheNew", request, std::move(archive), complete, error);
}

void UnZipThread::removeDownThread(const ZipWorker& worker) {
    std::lock_guard guard(downsLock);
    // Workers are compared by address. One that killsAllDown has already taken from the list is
    // simply not found.
    std::erase_if(downs, [&](const Ref<ZipWorker>& one) { return one.get() == &worker; });
}

void UnZipThread::killsAllDown() {
    std::unique_lock guard(downsLock);
    // The whole list is taken over under the lock, and the copy keeps the workers alive while they
    // are killed.
    const std::vector<Ref<ZipWorker>> all = std::exchange(downs, {});
    // Released before the killing: the mutex can't be locked twice by one thread, so a
    // removeDownThread called from within killThread would otherwise hang.
    guard.unlock();
    for (const Ref<ZipWorker>& worker : all) worker->killThread();
}

}  // namespace dorvo
