#pragma once
#include <coroutine>
#include <exception>
#include <utility>

#include "engine/object/Object.h"

namespace dorvo {

class RunningRoutine;

/// Something the engine works on in the background: an asset, a scene, a web request.
class PendingOperation : public Object {
public:
    static void describe(ClassOf<PendingOperation>& it);
    virtual bool isDone() const = 0;
    /// From 0 to 1.
    virtual float progress() const { return isDone() ? 1.0f : 0.0f; }
};

/// What a routine waits for.
struct Wait {
    enum class Kind { frame, endOfFrame, seconds, operation, routine };
    Kind kind = Kind::frame;
    double seconds = 0;   // of game time
    Ref<Object> awaited;  // an operation or a routine
};

inline Wait nextFrame() { return {}; }
/// After everything is drawn.
inline Wait endOfFrame() { return {Wait::Kind::endOfFrame, 0, {}}; }
inline Wait seconds(double count) { return {Wait::Kind::seconds, count, {}}; }
Wait until(const Ref<PendingOperation>& operation);
/// Resumes in the frame after the other has ended.
Wait until(const Ref<RunningRoutine>& routine);

/// A function that goes on over several frames.
///
///     Routine fadeOut(Ref<DorvoPanel> panel, float time) {
///         for (float passed = 0; passed < time; passed += Clock::delta()) {
///             panel->setAlpha(1 - passed / time);
///             co_await nextFrame();
///         }
///     }
///
/// Write routines as plain functions with parameters by value, and only `co_await wait;` by itself: prepare what it
/// needs in the lines above. Whoever holds the routine steps it; `Component::start` hands that to the engine.
class Routine {
public:
    struct promise_type {
        Wait wait;
        std::exception_ptr error;

        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { error = std::current_exception(); }
        std::suspend_always await_transform(Wait next) {
            wait = std::move(next);
            return {};
        }
    };

    Routine() = default;
    Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle_, other.handle_);
        return *this;
    }
    ~Routine() {
        if (handle_) handle_.destroy();
    }

    explicit operator bool() const { return handle_ != nullptr; }
    bool isDone() const { return !handle_ || handle_.done(); }
    /// Runs it to its next wait. Passes on the error that ended it. Never step a routine from within itself.
    void step();
    /// What it waits for now.
    const Wait& wait() const { return handle_.promise().wait; }

private:
    explicit Routine(std::coroutine_handle<promise_type> handle) : handle_(handle) {}
    std::coroutine_handle<promise_type> handle_;
};

/// A routine that the engine steps. Keep it to stop it or to wait for its end.
class RunningRoutine : public Object {
public:
    static void describe(ClassOf<RunningRoutine>& it);
    explicit RunningRoutine(Routine routine) : routine_(std::move(routine)) {}

    bool isRunning() const { return !stopped_ && !routine_.isDone(); }
    /// It isn't resumed any more. Inside itself it works on to its next wait.
    void stop();

private:
    friend class RoutineQueue;
    Routine routine_;
    bool stopped_ = false;
    bool stepping_ = false;
    std::vector<Ref<RunningRoutine>> waiting_;  // for its end
};

/// The engine's running routines. Each is stepped once at its start and then once a frame, or when its wait is over;
/// those that wait for a time cost nothing until then.
class RoutineQueue {
public:
    static Ref<RunningRoutine> start(Routine routine);
    /// Resumes all whose wait for a frame, a time, an operation or another routine is over.
    static void step();
    static void stepEndOfFrame();
    static void clear();

private:
    friend class RunningRoutine;
    static void run(Ref<RunningRoutine> routine);
    static void place(Ref<RunningRoutine> routine);
    static void finish(RunningRoutine& routine);
};

}  // namespace dorvo
