/*
 * Keeps coroutines going over many frames. All of them sit in one static set of queues, where
 * start() and step() share the same path: run() resumes a routine up to its next wait, then
 * place() moves it to the queue that this wait names, or finish() frees it and wakes those that
 * wait for its end. step() first gathers what is due and only then runs it, since running adds to
 * the same queues. Stopping doesn't search the queues; a stopped routine is dropped when its turn
 * comes.
 */
#include "engine/time/Routine.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

struct Sleeper {
    double until;
    std::int64_t number;  // those due at one moment wake in the order in which they lay down
    Ref<RunningRoutine> routine;
    // The heap is ordered with std::greater, so its front is the smallest: of sleepers due at 2.0
    // and 1.5 the one at 1.5, and of two at 1.5 the one with the lower number.
    bool operator>(const Sleeper& other) const {
        return until != other.until ? until > other.until : number > other.number;
    }
};

/// Not resumed in the frame in which it began to wait.
struct Waiting {
    Ref<RunningRoutine> routine;
    std::int64_t since = Clock::frame();
};

struct Queues {
    std::vector<Waiting> nextFrame;
    std::vector<Ref<RunningRoutine>> endOfFrame;
    std::vector<Waiting> operations;
    std::vector<Sleeper> sleepers;  // a heap, the next to wake first
    std::int64_t sleeperNumber = 0;
};
Queues& queues() {
    static Queues all;
    return all;
}

}  // namespace

Wait until(const Ref<PendingOperation>& operation) { return {Wait::Kind::operation, 0, operation}; }
Wait until(const Ref<RunningRoutine>& routine) { return {Wait::Kind::routine, 0, routine}; }

void Routine::step() {
    if (isDone()) return;
    handle_.promise().wait = {};
    handle_.resume();
    // After an exception the coroutine stands at its final suspend point, so isDone() already
    // holds when this throws. The exchange hands the error on just once.
    if (std::exception_ptr error = std::exchange(handle_.promise().error, nullptr)) std::rethrow_exception(error);
}

void RunningRoutine::stop() {
    stopped_ = true;
    // During a step the coroutine is still executing and must not be destroyed. run() then finds
    // it stopped and finishes it after the step.
    if (!stepping_) RoutineQueue::finish(*this);
}

Ref<RunningRoutine> RoutineQueue::start(Routine routine) {
    Ref<RunningRoutine> running = create<RunningRoutine>(std::move(routine));
    run(running);
    return running;
}

void RoutineQueue::run(Ref<RunningRoutine> routine) {
    // It may have been stopped while it lay in a queue, or by another routine that was due in the
    // same pass.
    if (routine->stopped_) return;
    routine->stepping_ = true;
    try {
        routine->routine_.step();
    } catch (const std::exception& error) {
        log::exception("routine", error);
    }
    routine->stepping_ = false;
    if (routine->isRunning())
        place(std::move(routine));
    else
        finish(*routine);
}

void RoutineQueue::place(Ref<RunningRoutine> routine) {
    Queues& all = queues();
    const Wait& wait = routine->routine_.wait();  // the routine is moved to where it waits
    switch (wait.kind) {
        case Wait::Kind::frame: all.nextFrame.push_back({std::move(routine)}); break;
        case Wait::Kind::endOfFrame: all.endOfFrame.push_back(std::move(routine)); break;
        case Wait::Kind::seconds:
            // 0/0 too, which has no place in any order and would hold up all other sleepers.
            if (!(wait.seconds > 0)) return all.nextFrame.push_back({std::move(routine)});
            // The length becomes a moment on the clock: 1.5 seconds that begin at 10 are over at
            // 11.5.
            all.sleepers.push_back({Clock::time() + wait.seconds, ++all.sleeperNumber, std::move(routine)});
            std::push_heap(all.sleepers.begin(), all.sleepers.end(), std::greater<>());
            break;
        case Wait::Kind::operation: all.operations.push_back({std::move(routine)}); break;
        case Wait::Kind::routine: {
            auto* other = static_cast<RunningRoutine*>(wait.awaited.behind());
            // One that has already ended would never wake anybody, so the wait for it lasts just
            // until the next frame.
            if (other && other->isRunning())
                other->waiting_.push_back(std::move(routine));
            else
                all.nextFrame.push_back({std::move(routine)});
            break;
        }
    }
}

void RoutineQueue::finish(RunningRoutine& routine) {
    // Move assignment swaps the handles, so the temporary destroys the coroutine, with its locals,
    // at the end of this statement.
    routine.routine_ = Routine();
    // The list is emptied first, so a later stop() of an ended routine wakes nobody twice.
    for (Ref<RunningRoutine>& waiting : std::exchange(routine.waiting_, {})) queues().nextFrame.push_back({waiting});
}

void RoutineQueue::step() {
    Queues& all = queues();
    std::vector<Ref<RunningRoutine>> due;
    auto old = all.nextFrame.begin();
    // Entries are added at the back, so older frames come first: of those since 7, 7 and 8, frame
    // 8 takes two and stops at the third.
    for (; old != all.nextFrame.end() && old->since != Clock::frame(); ++old) due.push_back(std::move(old->routine));
    all.nextFrame.erase(all.nextFrame.begin(), old);
    while (!all.sleepers.empty() && all.sleepers.front().until <= Clock::time()) {
        std::pop_heap(all.sleepers.begin(), all.sleepers.end(), std::greater<>());
        due.push_back(std::move(all.sleepers.back().routine));
        all.sleepers.pop_back();
    }
    std::erase_if(all.operations, [&](const Waiting& waiting) {
        const Ref<RunningRoutine>& routine = waiting.routine;
        // This has to come first: stop() has taken the coroutine away, and wait() would go through
        // a null handle.
        if (!routine->isRunning()) return true;
        if (waiting.since == Clock::frame()) return false;
        auto* operation = static_cast<PendingOperation*>(routine->routine_.wait().awaited.get());
        if (operation && !operation->isDone()) return false;
        due.push_back(routine);
        return true;
    });
    for (Ref<RunningRoutine>& routine : due) run(std::move(routine));
}

void RoutineQueue::stepEndOfFrame() {
    // Routines that wait for the end of the frame again land in the fresh list, and so run the
    // next time instead of now.
    for (Ref<RunningRoutine>& routine : std::exchange(queues().endOfFrame, {})) run(std::move(routine));
}

void RoutineQueue::clear() { queues() = {}; }

void PendingOperation::describe(ClassOf<PendingOperation>& it) {
    it.extends<Object>();
    it.property("isDone", &PendingOperation::isDone);
    it.property("progress", &PendingOperation::progress);
}

void RunningRoutine::describe(ClassOf<RunningRoutine>& it) {
    it.extends<Object>();
    it.abstract();
    it.operation("stop", &RunningRoutine::stop);
    it.property("isRunning", &RunningRoutine::isRunning);
}
DORVO_CLASS(PendingOperation);
DORVO_CLASS(RunningRoutine);

}  // namespace dorvo
