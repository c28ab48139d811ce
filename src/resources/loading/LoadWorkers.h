#pragma once
#include <string>

#include "core/threads/RequestMessageQueue.h"

namespace dorvo {

class DorvoLoader;
class DownloadFile;

/// The link between one load and its worker, who downloads or unzips. Each load has its own, so that nothing that comes
/// late reaches the next.
class LoadWorkers : public Object {
public:
    static void describe(ClassOf<LoadWorkers>& it);
    explicit LoadWorkers(const Ref<DorvoLoader>& loader);

    /// Waits for a worker of the download pool, which calls the loader's `startDownload`.
    void queueUp();
    /// The worker writes beside the file's place.
    void download(const Ref<DownloadFile>& worker, const std::string& url, const std::string& path,
                  const std::string& crc);
    bool isDownloading() const { return !url_.empty(); }
    /// Checks what the worker has written, and moves it into place. Fails when it isn't the file that was asked for.
    void finishDownload();

    /// Hands the loader one message of each kind at most.
    void pump();
    /// No message follows.
    void stop();

    const Ref<RequestMessageQueue> progressQueue, completeQueue, errorQueue;

private:
    std::string uncheckedPath() const { return path_ + ".unchecked"; }

    Ref<DorvoLoader> loader_;
    Ref<DownloadFile> file_;
    std::string url_, path_, crc_;
    bool isInPool_ = false;
};

}  // namespace dorvo
