/*
 * Carries one request's transfer and its messages between the worker's thread and the main thread.
 * The cancel flag and the newest progress sit in a `Line` that the job shares with its queued
 * messages, so a message can outlive the job and still learn that nobody wants it.
 */
#include "net/download/DownloadJob.h"

#include <optional>

#include "core/threads/ThreadBase.h"
#include "engine/net/HttpStream.h"

namespace dorvo {

struct DownloadJob::Line {
    std::atomic<bool> isCancelled = false;
    std::mutex lock;
    std::optional<Value> progress;  // while a message waits to tell it

    // Returns what was there before: a value means that a progress message already waits in the
    // queue.
    std::optional<Value> exchangeProgress(std::optional<Value> next) {
        std::lock_guard guard(lock);
        return std::exchange(progress, std::move(next));
    }
};

namespace {

/// Decides on the main thread whether it is still wanted: there nobody can cancel between the look and the call.
class DownloadMessage : public RequestMessage {
public:
    static void describe(ClassOf<DownloadMessage>& it) { it.extends<RequestMessage>(); }
    /// Without data it tells the progress of the moment.
    DownloadMessage(std::shared_ptr<DownloadJob::Line> line, const Ref<Object>& sender, std::optional<Value> data)
        : RequestMessage(sender, data.value_or(Value())), line_(std::move(line)), isProgress_(!data) {}

    void Execute(RequestMessageQueue& queue) override {
        // Taking the value also empties the slot, so that the next `tellProgress` pushes a new
        // message.
        if (isProgress_) data = line_->exchangeProgress(std::nullopt).value_or(Value());
        Ref<ThreadBase> worker = as<ThreadBase>(target);
        if (!line_->isCancelled && !(worker && worker->isKilled())) RequestMessage::Execute(queue);
    }

private:
    std::shared_ptr<DownloadJob::Line> line_;
    bool isProgress_;
};

}  // namespace

DownloadJob::DownloadJob(DownloadRequest request) : request(std::move(request)), line_(std::make_shared<Line>()) {}

HttpStream& DownloadJob::ask(HttpRequest question) {
    std::lock_guard lock(lock_);
    // Checked under the lock that `stop` takes: either the stop came first and this throws, or
    // `answer_` is set and the stop can abort it.
    if (stopped_) throw HttpError("Request Aborted", 0);
    answer_ = std::make_shared<HttpStream>(std::move(question));
    return *answer_;
}

void DownloadJob::stop() {
    std::lock_guard lock(lock_);
    stopped_ = true;
    if (answer_) answer_->abort();
}

void DownloadJob::cancel() {
    // The flag goes up before the abort, so the error that the abort causes in the worker is no
    // longer told.
    line_->isCancelled = true;
    stop();
}

void DownloadJob::tellProgress(const Ref<Object>& sender, const Value& progress) {
    // If 10, 11 and 12 arrive before the queue is pumped, 10 pushes a message, 11 and 12 only
    // replace the value, and the message tells 12.
    if (!request.progressCall || line_->isCancelled || line_->exchangeProgress(progress)) return;
    request.progressCall->push(create<DownloadMessage>(line_, sender, std::nullopt));
}

void DownloadJob::tellComplete(const Ref<Object>& sender, const Value& result) {
    if (!request.completeCall || line_->isCancelled) return;
    // Wrapped explicitly, because a message without data counts as progress.
    request.completeCall->push(create<DownloadMessage>(line_, sender, std::make_optional(result)));
}

void DownloadJob::tellError(const Ref<Object>& sender, const Value& error) {
    if (!request.errorCall || line_->isCancelled) return;
    request.errorCall->push(create<DownloadMessage>(line_, sender, std::make_optional(error)));
}

}  // namespace dorvo
