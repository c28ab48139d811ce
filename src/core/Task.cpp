/*
 * Runs routines as tasks on a single TaskManager, which is made on first use and kept across
 * scenes. Start hands it a CallWrapper, which steps the routine until it is done and then calls
 * finish. Each Start and Stop raises starts_, by which a wrapper notices that it has been
 * replaced.
 */
#include "core/Task.h"

#include "core/TimeManager.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

constinit Ref<TaskManager> TaskManager::singleton;
std::int32_t TaskManager::playingTask = 0;

TaskManager& TaskManager::host() {
    if (!singleton) {
        Ref<SceneObject> object = SceneObject::make("TaskManager");
        object->keepAcrossScenes();
        singleton = object->add<TaskManager>();
    }
    return *singleton;
}

void TaskState::Start() {
    running = true;
    if (cor_) cor_->stop();
    cor_ = TaskManager::host().start(CallWrapper(Ref<TaskState>(this), ++starts_));
    ++TaskManager::playingTask;
}

void TaskState::Stop() {
    ++starts_;  // a wrapper that is in the middle of its step ends after it, and tells nobody
    if (cor_) cor_->stop();
    cor_ = nullptr;
    running = false;
    stopped = true;
    --TaskManager::playingTask;
    letGoSoon();
}

void TaskState::finish(bool early) {
    letGoSoon();
    // Walks a copy, because a handler may change Finished, for instance through reset.
    for (const FinishedHandler& handler : std::vector(Finished)) handler(early);
}

void TaskState::letGoSoon() {
    // At most one release is pending at a time; releaseHeld clears the mark.
    if (!std::exchange(lettingGo_, true)) releaseHeldSoon();
}

void TaskState::releaseHeld() {
    // A handler may have called Start before the postponed release arrives; then the state keeps
    // what it holds.
    bool startedAgain = std::exchange(lettingGo_, false) && running;
    if (!startedAgain) Object::releaseHeld();
}

void TaskState::reset() {
    Finished.clear();
    running = paused = stopped = skipPause = false;
}

Routine TaskState::CallWrapper(Ref<TaskState> state, std::int32_t start) {
    // No step runs within Start itself, so the caller can still finish setting up the state.
    co_await nextFrame();
    // A reference of its own keeps the routine alive should the state drop it during a step.
    std::shared_ptr<Routine> routine = state->routine;
    bool failed = false;
    while (state->running) {
        if (TimeManager::isPauseGame() && !state->skipPause) {
            co_await nextFrame();
            if (TimeManager::isPauseGame() && !state->skipPause) continue;
        }
        if (state->paused) {
            co_await nextFrame();
            continue;
        }
        try {
            if (routine) routine->step();
        } catch (const std::exception& error) {
            log::exception("task", error);
            failed = true;
        }
        // The step may have called Stop or Start: starts_ is then 2, say, while this wrapper was
        // given 1. It leaves without touching running, which may belong to the newer start.
        if (state->starts_ != start) co_return;
        if (routine && !routine->isDone()) {
            Wait wait = routine->wait();
            co_await wait;
        } else {
            state->running = false;
        }
    }
    state->finish(failed || state->stopped);
}

void TaskManager::describe(ClassOf<TaskManager>& it) {
    it.extends<Component>();
    it.variable("singleton", &TaskManager::singleton);
}
void TaskState::describe(ClassOf<TaskState>& it) {
    it.extends<Object>();
    it.abstract();
    it.holds(&TaskState::routine, &TaskState::Finished, &TaskState::cor_);
}
void Task::describe(ClassOf<Task>& it) {
    it.extends<Object>();
    it.abstract();
}
DORVO_CLASS(TaskManager);
DORVO_CLASS(TaskState);
DORVO_CLASS(Task);

}  // namespace dorvo
