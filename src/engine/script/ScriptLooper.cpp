/*
 * Runs script functions as Lua threads inside native coroutines, and passes each frame on to a
 * script state. `start` puts a function and its arguments on a new Lua thread; `run` then
 * alternates between `resume`, which turns what the script yields into a `Wait`, and awaiting that
 * on `driver`. The frame methods do nothing until `follow` has found their functions.
 */
#include "engine/script/ScriptLooper.h"

#include <lua.hpp>

#include "engine/script/ScriptCall.h"
#include "engine/script/ScriptErrors.h"
#include "engine/time/Clock.h"

namespace dorvo {

constinit Ref<Component> ScriptLooper::driver;

namespace {

/// A function of a script that goes on from yield to yield.
class ScriptRoutine : public ScriptReference {
public:
    static void describe(ClassOf<ScriptRoutine>& it) { it.extends<ScriptReference>(); }
    // The value on top of `script` is the thread itself; the reference to it keeps the collector
    // from freeing what `thread_` points to.
    ScriptRoutine(lua_State* script, lua_State* thread) : ScriptReference(script), thread_(thread) {}

    /// Runs it to its next yield. False when it has ended.
    bool resume(int arguments, Wait& wait) {
        if (!state()) return false;
        if (!isOpen()) return true;  // a worker has the state: later
        ScriptState::Use use(*state());
        scriptErrors::Nesting nesting;
        int result = lua_resume(thread_, arguments);
        if (result == 0) return false;
        // A failed thread keeps its error on its own stack, so it is read from there.
        if (result != LUA_YIELD) throw scriptErrors::at(thread_, 0);
        Value yielded = lua_gettop(thread_) > 0 ? ScriptState::read(thread_, 1) : Value();
        lua_settop(thread_, 0);
        // A yielded 2 waits two seconds. With nothing yielded, `wait` stays as `run` made it.
        if (yielded.isNumber())
            wait = seconds(yielded.real());
        else if (yielded.text() == "endOfFrame")
            wait = endOfFrame();
        else if (Ref<PendingOperation> operation = yielded.as<PendingOperation>())
            wait = until(operation);
        else if (Ref<RunningRoutine> routine = yielded.as<RunningRoutine>())
            wait = until(routine);
        else if (!yielded.isNone())
            throw ScriptError("a routine can't wait for " + yielded.toText());
        return true;
    }

private:
    lua_State* thread_;
};

// Takes the reference by value, so the coroutine's frame keeps the routine alive between its
// waits.
Routine run(Ref<ScriptRoutine> routine, int arguments) {
    for (;;) {
        Wait wait;
        if (!routine->resume(std::exchange(arguments, 0), wait)) co_return;
        co_await wait;
    }
}

}  // namespace

Ref<RunningRoutine> ScriptLooper::start(const Ref<ScriptFunction>& body, const Arguments& arguments) {
    if (!driver) throw Error("there is nothing yet that runs routines");
    if (!body || !body->isOpen()) return nullptr;
    lua_State* script = body->state()->handle();
    lua_State* thread = lua_newthread(script);
    // This takes the thread off `script`. The function and then its arguments go on the thread's
    // own stack, in the order that `lua_resume` expects.
    Ref<ScriptRoutine> routine = dorvo::create<ScriptRoutine>(script, thread);
    body->push(thread);
    for (const Value& argument : arguments) ScriptState::push(thread, argument);
    return driver->start(run(routine, static_cast<int>(arguments.size())));
}

void ScriptLooper::follow(ScriptState& state) {
    update_ = state.function("Frame.update");
    lateUpdate_ = state.function("Frame.lateUpdate");
}

void ScriptLooper::onUpdate() {
    if (!update_) return;
    if (ScriptCall call(*update_); call) {
        call.push(Clock::delta());
        call.push(Clock::realDelta());
        call.run();
    }
}

void ScriptLooper::onLateUpdate() {
    if (lateUpdate_) lateUpdate_->call({});
}

void ScriptLooper::describe(ClassOf<ScriptLooper>& it) {
    it.extends<Component>();
    it.name("Looper");
    it.function("Start", &ScriptLooper::start);
}
DORVO_CLASS(ScriptLooper);

}  // namespace dorvo
