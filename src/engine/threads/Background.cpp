#include "engine/threads/Background.h"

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

struct Job {
    std::function<void()> work, finish;
};

struct Jobs {
    std::mutex lock;
    std::condition_variable idle;
    std::deque<Job> waiting;
    std::vector<Job> ready;
    bool working = false;
};

std::shared_ptr<Jobs>& jobs() {
    static std::shared_ptr<Jobs> all = [] {
        Object::atEnd([] { jobs() = std::make_shared<Jobs>(); });  // what is left refers to objects
        return std::make_shared<Jobs>();
    }();
    return all;
}
Worker& worker() {
    static Worker worker;
    return worker;
}

void workThrough(Jobs& jobs, Worker::Life& life) {
    std::unique_lock lock(jobs.lock);
    while (!jobs.waiting.empty() && !life.isStopping()) {
        Job job = std::move(jobs.waiting.front());
        jobs.waiting.pop_front();
        lock.unlock();
        World::guard("background work", nullptr, job.work);
        job.work = nullptr;
        lock.lock();
        jobs.ready.push_back(std::move(job));
    }
    jobs.working = false;
    jobs.idle.notify_all();
}

}  // namespace

void Background::run(std::function<void()> work, std::function<void()> finish) {
    std::shared_ptr<Jobs> all = jobs();
    std::lock_guard lock(all->lock);
    all->waiting.push_back({std::move(work), std::move(finish)});
    if (all->working) return;
    all->working = true;
    worker() = Worker();  // the one before may be ending still
    worker().start([all](Worker::Life& life) { workThrough(*all, life); });
}

void Background::finishReady() {
    std::shared_ptr<Jobs> all = jobs();
    std::unique_lock lock(all->lock);
    if (Clock::isStepped()) all->idle.wait(lock, [&] { return !all->working; });
    std::vector<Job> ready = std::exchange(all->ready, {});
    lock.unlock();
    for (Job& job : ready) World::guard("background work", nullptr, job.finish);
}

}  // namespace dorvo
