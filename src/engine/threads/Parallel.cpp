/*
 * Spreads numbered pieces of work over the calling thread and up to three helpers. The caller
 * posts the work in a `Pieces`, takes numbers from it like the helpers do, and then waits for
 * those still at work. Helpers stay for a while between calls, so that the next call finds them
 * awake.
 */
#include "engine/threads/Parallel.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <condition_variable>
#include <exception>
#include <memory>
#include <mutex>
#include <system_error>
#include <thread>
#include <utility>

#include "engine/threads/Worker.h"

namespace dorvo {
namespace {

struct Pieces {
    std::mutex mutex;
    std::condition_variable waiting, done;
    const std::function<void(int)>* piece = nullptr;
    int count = 0, next = 0, running = 0;
    std::exception_ptr error;

    bool areLeft() const { return next < count; }

    // Expects the lock held and returns with it held; it is open only while a piece runs. Numbers
    // are taken under it, so none is run twice.
    void workThrough(std::unique_lock<std::mutex>& lock) {
        while (areLeft()) {
            int number = next++;
            ++running;
            lock.unlock();
            std::exception_ptr failure;
            try {
                (*piece)(number);
            } catch (...) {
                failure = std::current_exception();
            }
            lock.lock();
            if (!error) error = std::move(failure);
            // This may reach 0 while numbers are left, but the caller waits only after it has seen
            // none left.
            if (--running == 0) done.notify_one();
        }
    }
};

/// A helper ends when it has had nothing to do for a while.
void help(const std::shared_ptr<Pieces>& pieces, Worker::Life& life) {
    // Shared, since a stop that has already taken the cut may call it after this function has
    // returned.
    auto stopping = std::make_shared<bool>();
    life.whenStopping([pieces, stopping] {
        // Without the lock, the flag could be set between a helper's check and its wait, and the
        // wake-up would be lost.
        std::lock_guard lock(pieces->mutex);
        *stopping = true;
        pieces->waiting.notify_all();
    });
    std::unique_lock lock(pieces->mutex);
    auto isCalled = [&] { return *stopping || pieces->areLeft(); };
    while (pieces->waiting.wait_for(lock, std::chrono::seconds(2), isCalled) && !*stopping) pieces->workThrough(lock);
}

void startHelpers(const std::shared_ptr<Pieces>& pieces) {
    static std::array<Worker, 3> helpers;
    // The count may be reported as 0; at least 1 keeps `cores - 1` from wrapping around. Two cores
    // give one helper, eight give three.
    static const std::size_t cores = std::max(std::thread::hardware_concurrency(), 1u);
    try {
        for (std::size_t i = 0; i < std::min(helpers.size(), cores - 1); ++i)
            helpers[i].start([pieces](Worker::Life& life) { help(pieces, life); });
    } catch (const std::system_error&) {  // without them it only takes longer
    }
}

}  // namespace

void Parallel::forEach(int count, bool large, const std::function<void(int)>& piece) {
    static const auto shared = std::make_shared<Pieces>();
    Pieces own;
    bool helped = large && count > 1;
    if (helped) startHelpers(shared);
    Pieces& pieces = helped ? *shared : own;
    std::unique_lock lock(pieces.mutex);
    // The pointer outlives the call in `shared`, but nobody reads it once `next` has reached
    // `count`.
    pieces.piece = &piece, pieces.count = count, pieces.next = 0;
    pieces.waiting.notify_all();
    pieces.workThrough(lock);
    pieces.done.wait(lock, [&] { return pieces.running == 0; });
    // Taken out, or the next call on `shared` would throw it again.
    if (pieces.error) std::rethrow_exception(std::exchange(pieces.error, nullptr));
}

}  // namespace dorvo
