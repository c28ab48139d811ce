#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/scene/Component.h"

namespace dorvo {

/// The host of all tasks: a scene object that survives scene changes.
class TaskManager : public Component {
public:
    static void describe(ClassOf<TaskManager>& it);

    /// Made when it is first needed, and again after it was destroyed.
    static TaskManager& host();
    /// The host, none before the first task.
    static Ref<TaskManager> singleton;
    /// Starts minus stops, for the profiler overlay.
    static std::int32_t playingTask;
};

/// What a task drives, and how it stands.
class TaskState : public Object {
public:
    using FinishedHandler = Callback<void(bool)>;
    static void describe(ClassOf<TaskState>& it);
    explicit TaskState(Routine routine) : routine(std::make_shared<Routine>(std::move(routine))) {}
    void releaseHeld() override;

    /// Drives what `routine` holds now, from the next frame on. A second start replaces the first.
    void Start();
    void Stop();
    void Pause() { paused = true; }
    void Unpause() { paused = false; }
    void reset();

    std::vector<FinishedHandler> Finished;
    std::shared_ptr<Routine> routine;  // shared with the wrapper that steps it: a step may put another here
    bool running = false;
    bool paused = false;
    bool stopped = false;
    bool skipPause = false;

private:
    static Routine CallWrapper(Ref<TaskState> state, std::int32_t start);
    void finish(bool early);
    void letGoSoon();

    Ref<RunningRoutine> cor_;
    bool lettingGo_ = false;
    std::int32_t starts_ = 0;
};

/// A routine that holds still while the game is paused, unless it is marked to skip the pause.
///
/// One that has ended or was stopped lets go of its routine and its handlers, and so of whoever they hold, unless it is
/// started again within that frame. To go on later, pause it.
class Task : public Object {
public:
    using FinishedHandler = TaskState::FinishedHandler;
    static void describe(ClassOf<Task>& it);
    Task(Routine routine, bool autoStart) : task(create<TaskState>(std::move(routine))) {
        if (autoStart) Start();
    }

    bool Running() const { return task->running; }
    bool Paused() const { return task->paused; }
    void setSkipPause(bool skip) { task->skipPause = skip; }
    void Start() { task->Start(); }
    void Stop() { task->Stop(); }
    void Pause() { task->Pause(); }
    void Unpause() { task->Unpause(); }
    /// Told when the routine has ended: true when an error ended it, or the task had been stopped at some time before.
    void whenFinished(const FinishedHandler& handler) { task->Finished.push_back(handler); }

    const Ref<TaskState> task;
};

}  // namespace dorvo
