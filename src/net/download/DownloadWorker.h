#pragma once
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <string>

#include "core/threads/ThreadBase.h"
#include "net/download/DownloadJob.h"

namespace dorvo {

/// What both download workers share: a line of requests, and a thread that starts with the first and takes one after
/// another. Everything public is for the main thread.
class DownloadWorker : public ThreadBase {
public:
    static void describe(ClassOf<DownloadWorker>& it);

    /// A worker that has ended answers with an error.
    virtual void push(DownloadRequest request);
    /// How many requests wait.
    std::int32_t getDownTotal() const;
    /// It takes no more requests.
    bool hasEnded() const;
    /// Ends the download and the worker. Nobody hears of either any more.
    void killThread() override;

    /// A file's text. Empty for packages and archives, and with a line in the log when it can't be read.
    std::string LoadFile(const std::string& path);
    /// Never fails.
    static void DeleteFile(const std::string& path);

    std::int32_t downThreadIndex = 0;           ///< given by its owner
    static inline double longestSilence = 300;  ///< seconds without a byte after which a download fails

protected:
    /// On the worker. It tells the job's queues how it ends, and lets no error out.
    virtual void download(DownloadJob& job) = 0;

    /// The download that runs; none in between.
    std::shared_ptr<DownloadJob> current() const;
    /// The last request that was pushed.
    const DownloadRequest& lastRequest() const { return last_; }
    /// The one that runs and those that wait.
    void cancelAll();
    /// On the worker: ends it after this download, unless a request waits.
    void endIfIdle();

    /// What every request says.
    HttpRequest fileRequest(const std::string& url) const;
    /// What the message about a finished file carries: a text file's text, else an empty one.
    std::string resultOf(const std::string& path);

private:
    void HandleLog(Worker::Life& life);
    std::shared_ptr<DownloadJob> takeNext();
    void end();

    DownloadRequest last_;
    bool isStarted_ = false;
    double timeout_ = 0;  // `longestSilence` as it was when the thread started

    mutable std::mutex lock_;
    std::condition_variable changed_;
    std::deque<std::shared_ptr<DownloadJob>> downs_;
    std::shared_ptr<DownloadJob> current_;
    bool hasEnded_ = false;
};

}  // namespace dorvo
