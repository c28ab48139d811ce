#pragma once
#include <functional>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace dorvo {

/// Everything that runs: the root objects and the frame.
class World {
public:
    /// One frame, from the clock to the freeing of what nobody holds.
    static void frame();
    /// Asks the program to end after this frame. Code after the call still runs.
    static void quit();
    static bool isQuitting();
    /// Runs the quit hooks, destroys everything and lets go of what is left.
    static void end();

    static void setPaused(bool paused);
    static void setFocused(bool focused);

    static const std::vector<Ref<SceneObject>>& roots();
    /// Destroys what doesn't survive a scene change.
    static void clearScene();

    /// Runs engine callbacks: an error is logged with its origin, and the caller goes on.
    static void guard(const char* origin, const Object* object, const std::function<void()>& body);

private:
    friend class Component;
    friend class SceneObject;
    friend class Transform;

    struct Call {
        double due;
        double interval;  // 0: once
        Ref<Component> owner;
        Callback<void()> operation;
    };
    struct State;
    static State& state();
    static void list(Component& component);
    static void startComponents();
    static void eachComponent(const std::function<void(Component&)>& visit);
    static void runCalls();
    static void endDying();
};

}  // namespace dorvo
