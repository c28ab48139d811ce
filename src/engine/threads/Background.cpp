/*
 * Queues long jobs, runs them on up to four workers, and hands each finished job back to the
 * thread that calls finishReady. A job moves from `waiting` through a worker's hands into `ready`;
 * one mutex guards both lists and the marks of which places are taken. Workers are started on
 * demand by `run` and end when they find nothing to take.
 */
#include "engine/threads/Background.h"

#include <algorithm>
#include <array>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <vector>

#include "engine/object/Object.h"
#include "engine/scene/World.h"
#include "engine/threads/Worker.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

/// Few enough to leave the frames a processor.
constexpr std::size_t mostWorkers = 4;
// The last place. `run` picks the first free one, so this is reached only when the other three are
// taken.
constexpr std::size_t keptForSmall = mostWorkers - 1;

struct Job {
    std::uint64_t number;
    std::int64_t size;
    std::function<void()> work, finish;
};

struct Jobs {
    std::mutex lock;
    std::condition_variable idle;
    std::deque<Job> waiting;
    std::vector<Job> ready;
    std::uint64_t count = 0;
    std::array<bool, mostWorkers> working{};
};

std::shared_ptr<Jobs>& jobs() {
    static std::shared_ptr<Jobs> all = [] {
        Object::atEnd([] { jobs() = std::make_shared<Jobs>(); });  // what is left refers to objects
        return std::make_shared<Jobs>();
    }();
    return all;
}
Worker& worker(std::size_t place) {
    static std::array<Worker, mostWorkers> workers;
    return workers[place];
}

/// The oldest, but for the one worker: it takes the smallest, since a small file may still hold a large picture.
std::deque<Job>::iterator nextFor(std::size_t place, std::deque<Job>& waiting) {
    if (place != keptForSmall) return waiting.begin();
    auto smallest = std::ranges::min_element(waiting, {}, &Job::size);
    // With 200000 and 5000 bytes waiting it takes the 5000; with nothing under 131072 it takes
    // none, and the worker ends.
    return smallest != waiting.end() && smallest->size < Background::large ? smallest : waiting.end();
}

void workThrough(Jobs& jobs, std::size_t place, Worker::Life& life) {
    std::unique_lock lock(jobs.lock);
    while (!life.isStopping()) {
        auto next = nextFor(place, jobs.waiting);
        if (next == jobs.waiting.end()) break;
        Job job = std::move(*next);
        jobs.waiting.erase(next);
        lock.unlock();
        World::guard("background work", nullptr, job.work);
        // What the work captured is let go here, outside the lock and before `finish` can run.
        job.work = nullptr;
        lock.lock();
        jobs.ready.push_back(std::move(job));
    }
    // Still under the lock that found nothing to take, so `run` can't queue a job in between and
    // count on this worker.
    jobs.working[place] = false;
    jobs.idle.notify_all();
}

}  // namespace

void Background::run(std::int64_t size, std::function<void()> work, std::function<void()> finish) {
    std::shared_ptr<Jobs> all = jobs();
    std::lock_guard lock(all->lock);
    all->waiting.push_back({all->count++, size, std::move(work), std::move(finish)});
    const std::size_t place = std::ranges::find(all->working, false) - all->working.begin();
    // The job stays queued: a busy worker looks there again before it gives up its place.
    if (place == mostWorkers || (place == keptForSmall && size >= large)) return;
    worker(place) = Worker();  // the one before may be ending still
    worker(place).start([all, place](Worker::Life& life) { workThrough(*all, place, life); });
    // Marked only after the start, so that a start that throws leaves the place free.
    all->working[place] = true;
}

void Background::finishReady() {
    std::shared_ptr<Jobs> all = jobs();
    std::unique_lock lock(all->lock);
    if (Clock::isStepped()) all->idle.wait(lock, [&] { return std::ranges::count(all->working, true) == 0; });
    std::vector<Job> ready = std::exchange(all->ready, {});
    // A `finish` may call `run`, which takes this lock.
    lock.unlock();
    std::ranges::sort(ready, {}, &Job::number);
    for (Job& job : ready) World::guard("background work", nullptr, job.finish);
}

}  // namespace dorvo
