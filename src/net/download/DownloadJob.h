#pragma once
#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>

#include "core/threads/RequestMessageQueue.h"

namespace dorvo {

class HttpStream;
struct HttpRequest;

/// What a download worker is asked for. Each message has the worker as its sender; a queue that is none is the one of
/// the request before.
struct DownloadRequest {
    std::string httpURL;
    std::string clientURL;  ///< where the file goes
    Ref<RequestMessageQueue> progressCall, completeCall, errorCall;
    std::string crc;  ///< the file's CRC-32 as a decimal number; empty: none
};

/// One request in a worker's hands: its transfer, which any thread may end, and its messages.
class DownloadJob {
public:
    explicit DownloadJob(DownloadRequest request);

    /// Sends the question. The answer lives as long as the job.
    HttpStream& ask(HttpRequest question);
    /// Ends the transfer: a wait for it fails with "Aborted".
    void stop();
    /// The same, and nobody hears of the job any more, not even what already waits in a queue.
    void cancel();
    bool isStopped() const { return stopped_; }

    /// A queue hands out one message a frame, so only one progress waits there, and that is always the newest.
    void tellProgress(const Ref<Object>& sender, const Value& progress);
    void tellComplete(const Ref<Object>& sender, const Value& result);
    void tellError(const Ref<Object>& sender, const Value& error);

    const DownloadRequest request;
    std::atomic<std::int64_t> count = 0;  ///< bytes of the file so far

    struct Line;  // what its messages know of it; they must not hold the queues that hold them

private:
    const std::shared_ptr<Line> line_;
    std::atomic<bool> stopped_ = false;
    std::mutex lock_;
    std::shared_ptr<HttpStream> answer_;
};

}  // namespace dorvo
