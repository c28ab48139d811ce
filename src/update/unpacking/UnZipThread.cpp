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

/// It is listed first: it may have ended before `start` returns.
Ref<ZipWorker> start(const Ref<ZipWorker>& worker, const Queue& complete, const Queue& error) {
    {
        std::lock_guard guard(downsLock);
        downs.push_back(worker);
    }
    worker->start(complete, error);
    return worker;
}

}  // namespace

Ref<ZipWorker> UnZipThread::unzip(const std::string& zipFile, const std::string& folder, const Queue&,
                                  const Queue& complete, const Queue& error) {
    return start(create<DorvoUnzip>(zipFile, folder), complete, error);
}

Ref<ZipWorker> UnZipThread::unzipToCache(const ResTempData& request, Bytes archive, const Queue&, const Queue& complete,
                                         const Queue& error) {
    DorvoDebug::Log("unzipToCache 1", request.clientURL, archive.size());
    return start(create<UnzipToCache>(request, std::move(archive)), complete, error);
}

Ref<ZipWorker> UnZipThread::unzipToCacheNew(const ResTempData& request, Bytes archive, const Queue&,
                                            const Queue& complete, const Queue& error) {
    DorvoDebug::Log("unzipToCacheNew 1", request.clientURL, archive.size());
    return start(create<UnzipToCacheNew>(request, std::move(archive)), complete, error);
}

void UnZipThread::removeDownThread(const ZipWorker& worker) {
    std::lock_guard guard(downsLock);
    std::erase_if(downs, [&](const Ref<ZipWorker>& one) { return one.get() == &worker; });
}

void UnZipThread::killsAllDown() {
    std::unique_lock guard(downsLock);
    const std::vector<Ref<ZipWorker>> all = std::exchange(downs, {});
    guard.unlock();
    for (const Ref<ZipWorker>& worker : all) worker->killThread();
}

}  // namespace dorvo
