/*
 * Feeds one thread with jobs: `push` appends them, and the thread loops between `takeNext`, which
 * sleeps until there is a job or an end, and the subclass's `download`. `lock_` guards the line,
 * the running job and `hasEnded_`; `timeout_` needs no lock, as it is set before the thread
 * starts.
 */
#include "net/download/DownloadWorker.h"

#include <algorithm>

#include "engine/files/Files.h"
#include "engine/net/HttpRequest.h"

namespace dorvo {
namespace {

// Looks anywhere in the path, not just at its end: "list.txt.tmp" counts as ".txt".
bool containsAny(const std::string& path, std::initializer_list<const char*> endings) {
    return std::ranges::any_of(endings, [&](const char* ending) { return path.find(ending) != path.npos; });
}

}  // namespace

void DownloadWorker::push(DownloadRequest request) {
    // Each queue is inherited by itself, so a request may bring a new error queue and keep the
    // other two.
    for (auto queue : {&DownloadRequest::progressCall, &DownloadRequest::completeCall, &DownloadRequest::errorCall})
        if (!(request.*queue)) request.*queue = last_.*queue;
    {
        // The check and the insertion share one lock, so `endIfIdle` can't end the worker between
        // them. It is released before the error is pushed, to call no other code while holding it.
        std::unique_lock lock(lock_);
        if (hasEnded_) {
            lock.unlock();
            if (request.errorCall) request.errorCall->push(Ref<Object>(this), "the download worker has ended");
            return;
        }
        downs_.push_back(std::make_shared<DownloadJob>(request));
        changed_.notify_one();
    }
    last_ = std::move(request);
    if (std::exchange(isStarted_, true)) return;
    timeout_ = longestSilence;
    startThread([this](Worker::Life& life) { HandleLog(life); });
}

void DownloadWorker::HandleLog(Worker::Life& life) {
    // Without this a stop would leave the thread asleep in `takeNext`; `end` wakes it and aborts a
    // running transfer.
    life.whenStopping([this] { end(); });
    while (std::shared_ptr<DownloadJob> job = takeNext()) download(*job);
}

/// Waits for one. None when the worker has ended.
std::shared_ptr<DownloadJob> DownloadWorker::takeNext() {
    std::unique_lock lock(lock_);
    // Cleared only when the thread comes back for more, so a job counts as running until
    // `download` has returned.
    current_ = nullptr;
    changed_.wait(lock, [this] { return hasEnded_ || !downs_.empty(); });
    // The end wins over jobs that still wait.
    if (hasEnded_) return nullptr;
    current_ = std::move(downs_.front());
    downs_.pop_front();
    return current_;
}

std::int32_t DownloadWorker::getDownTotal() const {
    std::lock_guard lock(lock_);
    return static_cast<std::int32_t>(downs_.size());
}

bool DownloadWorker::hasEnded() const {
    std::lock_guard lock(lock_);
    return hasEnded_;
}

std::shared_ptr<DownloadJob> DownloadWorker::current() const {
    std::lock_guard lock(lock_);
    return current_;
}

void DownloadWorker::cancelAll() {
    std::lock_guard lock(lock_);
    downs_.clear();
    // `current_` stays set here; the worker clears it once the aborted download returns.
    if (current_) current_->cancel();
}

void DownloadWorker::endIfIdle() {
    std::lock_guard lock(lock_);
    if (downs_.empty()) hasEnded_ = true;
}

void DownloadWorker::end() {
    // Takes the lock itself, and a `std::mutex` can't be locked twice by one thread, so it must
    // come before the guard.
    cancelAll();
    std::lock_guard lock(lock_);
    hasEnded_ = true;
    changed_.notify_one();
}

void DownloadWorker::killThread() {
    end();
    last_ = {};
    ThreadBase::killThread();
}

HttpRequest DownloadWorker::fileRequest(const std::string& url) const {
    HttpRequest request{.url = url, .timeout = timeout_};
    request.headers.set("Accept-Language", "zh-cn");
    request.headers.set("Accept-Encoding", "gzip, deflate");
    return request;
}

std::string DownloadWorker::resultOf(const std::string& path) {
    return containsAny(path, {".txt", ".xml", ".json"}) ? LoadFile(path) : "";
}

std::string DownloadWorker::LoadFile(const std::string& path) {
    if (path.empty() || containsAny(path, {".resbundle", ".zip"})) return "";
    try {
        return Files::readText(path);
    } catch (const std::exception& error) {
        trace("error", error.what());
        return "";
    }
}

void DownloadWorker::DeleteFile(const std::string& path) {
    try {
        if (Files::isFile(path)) Files::remove(path);
    } catch (const FileError&) {
        // Whoever writes there next finds out.
    }
}

void DownloadWorker::describe(ClassOf<DownloadWorker>& it) {
    it.extends<ThreadBase>();
    it.holds(&DownloadWorker::last_);
}
DORVO_CLASS(DownloadWorker);

}  // namespace dorvo
