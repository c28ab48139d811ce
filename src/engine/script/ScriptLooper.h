#pragma once
#include "engine/object/ClassOf.h"
#include "engine/scene/Component.h"
#include "engine/script/ScriptState.h"

namespace dorvo {

/// Tells a script state about every frame, by its functions `Frame.update(delta, realDelta)` and `Frame.lateUpdate()`,
/// and runs the scripts' routines. A routine is a function that yields what it waits for: nothing is the next frame, a
/// number is seconds of game time, "endOfFrame" is after everything is drawn, and an operation or another routine is
/// its end.
///
///     local opening = Engine.Looper.Start(function(door)
///         coroutine.yield(2)
///         door:open()
///     end, door)
///     opening:stop()
class ScriptLooper : public Component {
public:
    static void describe(ClassOf<ScriptLooper>& it);
    void onUpdate() override;
    void onLateUpdate() override;
    void releaseHeld() override { update_ = lateUpdate_ = nullptr; }

    /// Takes the two functions as they are now: from here on the name `Frame` is the game's to use.
    void follow(ScriptState& state);

    /// The routine ends with `driver`, on which it runs, or with its state.
    static Ref<RunningRoutine> start(const Ref<ScriptFunction>& body, const Arguments& arguments);

    static Ref<Component> driver;

private:
    Ref<ScriptFunction> update_, lateUpdate_;
};

}  // namespace dorvo
