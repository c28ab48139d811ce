/*
 * Carries messages from one load's worker to its loader through three queues, which `pump` empties
 * into the loader's handlers. A download is written to a path of its own and reaches its final
 * place only through `finishDownload`. `stop` cuts the ties for good: the loader is let go, so a
 * new load needs a new object.
 */
#include "resources/loading/LoadWorkers.h"

#include "base/DorvoIO.h"
#include "engine/files/Files.h"
#include "net/download/DownloadFile.h"
#include "net/download/DownloadThreadPool.h"
#include "resources/DorvoLoader.h"
#include "resources/loading/Decoding.h"

namespace dorvo {
namespace {

Ref<RequestMessageQueue> queueTo(const RequestMessageQueue::QueueCallback& handler) {
    return create<RequestMessageQueue>("DorvoLoader", handler);
}

}  // namespace

LoadWorkers::LoadWorkers(const Ref<DorvoLoader>& loader)
    : progressQueue(queueTo({loader, &DorvoLoader::onLoadProgressByThread})),
      completeQueue(queueTo({loader, &DorvoLoader::onLoadCompleteByThread})),
      errorQueue(queueTo({loader, &DorvoLoader::onLoadErrorByThread})),
      loader_(loader) {}

void LoadWorkers::queueUp() {
    isInPool_ = true;
    DownloadThreadPool::add(loader_);
}

void LoadWorkers::download(const Ref<DownloadFile>& worker, const std::string& url, const std::string& path,
                           const std::string& crc) {
    file_ = worker;
    url_ = url;
    path_ = path;
    crc_ = crc;
    worker->push({url, uncheckedPath(), progressQueue, completeQueue, errorQueue, crc});
}

void LoadWorkers::finishDownload() {
    // A failed check throws before the move, so whatever lies at the final path stays untouched.
    decoding::checkFile(uncheckedPath(), url_, crc_);
    Files::move(uncheckedPath(), path_);
}

void LoadWorkers::pump() {
    // The loader is looked at before each queue, because a handler may call `stop` and so end the
    // load midway.
    for (const Ref<RequestMessageQueue>& queue : {progressQueue, completeQueue, errorQueue})
        if (loader_) queue->pump();
}

void LoadWorkers::stop() {
    // Taken out of the member first, so a second `stop` finds no worker. The worker is told to
    // stop before its partial file is deleted.
    if (Ref<DownloadFile> worker = std::exchange(file_, nullptr)) {
        worker->stopload(url_, uncheckedPath());
        if (Files::isFile(uncheckedPath())) DorvoIO::DeleteFile(uncheckedPath());
    }
    for (const Ref<RequestMessageQueue>& queue : {progressQueue, completeQueue, errorQueue}) {
        queue->queueFun = nullptr;
        queue->clear();
    }
    const Ref<DorvoLoader> loader = std::exchange(loader_, nullptr);
    // Only a load that has queued up is reported to the pool, and only once.
    if (std::exchange(isInPool_, false)) DownloadThreadPool::downloadUnload(loader);
}

void LoadWorkers::describe(ClassOf<LoadWorkers>& it) {
    it.extends<Object>();
    it.holds(&LoadWorkers::loader_, &LoadWorkers::file_);
}
DORVO_CLASS(LoadWorkers);

}  // namespace dorvo
