/*
 * Runs bodies on threads that are asked to stop rather than waited for. Each thread has a `State`,
 * shared by its Worker, the thread itself and a global list, so it outlasts a Worker that is
 * destroyed early. Stopping sets a flag, wakes sleepers and runs the cuts; the thread marks its
 * end, and only then does `joinEnded` join it and drop it from the list.
 */
#include "engine/threads/Worker.h"

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "engine/log/Log.h"

namespace dorvo {

// `lock` guards `cuts` and pairs with `changed`. The two flags are atomic so that they can be read
// without it, but they are set under it, so that no waiter misses the change.
struct Worker::Life::State {
    std::mutex lock;
    std::condition_variable changed;
    std::vector<std::function<void()>> cuts;
    std::atomic<bool> stopping = false;
    std::atomic<bool> ended = false;
    std::thread thread;
};

namespace {

// Guards the list, not the states in it.
std::mutex allLock;
std::vector<std::shared_ptr<Worker::Life::State>>& all() {
    static auto* states = new std::vector<std::shared_ptr<Worker::Life::State>>;  // outlives what is left behind
    return *states;
}

}  // namespace

bool Worker::Life::isStopping() const { return state_->stopping; }

bool Worker::Life::sleep(double seconds) {
    std::unique_lock lock(state_->lock);
    return !state_->changed.wait_for(lock, std::chrono::duration<double>(seconds),
                                     [this] { return state_->stopping.load(); });
}

// Flag and list are looked at under one lock, so a cut is either stored for `stop` or, when the
// stop came first, run at once on the calling thread.
void Worker::Life::whenStopping(std::function<void()> cut) {
    {
        std::lock_guard lock(state_->lock);
        if (!state_->stopping) {
            state_->cuts.push_back(std::move(cut));
            return;
        }
    }
    cut();
}

Worker& Worker::operator=(Worker&& other) noexcept {
    if (this != &other) {
        stop();
        state_ = std::move(other.state_);
    }
    return *this;
}

void Worker::start(std::function<void(Life&)> body) {
    if (isRunning()) return;
    auto state = std::make_shared<Life::State>();
    // Held until the state is in the list, so `joinEnded` can't meet it before its thread is
    // assigned.
    std::lock_guard lock(allLock);
    all().reserve(all().size() + 1);  // nothing may fail once the thread runs
    state->thread = std::thread([state, body = std::move(body)]() mutable {
        Life life;
        life.state_ = state;
        try {
            body(life);
        } catch (const std::exception& error) {
            log::exception("worker", error);
        }
        body = nullptr;  // lets go of what it shared before anybody sees the end
        std::lock_guard lock(state->lock);
        state->cuts.clear();
        state->ended = true;
        state->changed.notify_all();
    });
    all().push_back(state);
    state_ = state;
}

// Lets go of the state at once: `isRunning` is false from here on, though the thread may still be
// at work, and `start` can begin another.
void Worker::stop() {
    if (auto state = std::exchange(state_, nullptr)) stop(*state);
}

void Worker::stop(Life::State& state) {
    std::vector<std::function<void()>> cuts;
    {
        std::lock_guard lock(state.lock);
        state.stopping = true;
        // Taken out, so that each cut runs once, and run after the lock is released, so that a cut
        // may take locks itself.
        cuts.swap(state.cuts);
        state.changed.notify_all();
    }
    for (auto& cut : cuts) cut();
}

bool Worker::isRunning() const { return state_ && !state_->ended; }

void Worker::joinEnded() {
    std::lock_guard lock(allLock);
    std::erase_if(all(), [](const std::shared_ptr<Life::State>& state) {
        if (!state->ended) return false;
        // Hardly waits, as `ended` is set when the body is over and only the thread's last steps
        // remain.
        state->thread.join();
        return true;
    });
}

bool Worker::joinAll(double seconds) {
    // One deadline for all: with 2 seconds and three workers that hang, the waits come to 2
    // seconds, not 6.
    auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    std::vector<std::shared_ptr<Life::State>> waiting;
    {
        std::lock_guard lock(allLock);
        waiting = all();
    }
    // All are asked before any is waited for, so they wind down side by side.
    for (auto& state : waiting) stop(*state);
    for (auto& state : waiting) {
        std::unique_lock lock(state->lock);
        state->changed.wait_until(lock, std::chrono::time_point_cast<std::chrono::steady_clock::duration>(end),
                                  [&] { return state->ended.load(); });
    }
    joinEnded();
    std::lock_guard lock(allLock);
    return all().empty();
}

}  // namespace dorvo
