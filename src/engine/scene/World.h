#pragma once
#include <cstdint>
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
    /// Runs the quit hooks, where `end` hasn't yet: whoever has workers to wait for does it after this.
    static void callQuitHooks();
    /// Runs the quit hooks, destroys everything and lets go of what is left.
    static void end();

    static void setPaused(bool paused);
    static void setFocused(bool focused);

    static const std::vector<Ref<SceneObject>>& roots();
    /// The first component of a class, base class or interface on an active object; none when there is none.
    template <class T>
    static Ref<T> find() {
        Ref<T> found;
        for (std::size_t i = 0; i < roots().size() && !found; ++i)
            Ref<SceneObject>(roots()[i])->visit([&](const SceneObject& object) {
                if (!found && object.isActiveInHierarchy()) found = Ref<T>(object.get<T>());
                return !found && object.isActiveInHierarchy();
            });
        return found;
    }
    static Ref<Component> find(const ClassInfo& info);
    /// All of them, in hierarchy order.
    template <class T>
    static std::vector<Ref<T>> findAll() {
        std::vector<Ref<T>> all;
        for (const Ref<SceneObject>& root : roots())
            for (Ref<T>& found : root->getBelow<T>()) all.push_back(std::move(found));
        return all;
    }
    /// Destroys what doesn't survive a scene change. What is being assembled isn't touched.
    static void clearScene();

    /// Counts up whenever a component starts or stops running and whenever the tree changes its order. What was
    /// gathered by a walk over the tree holds good until then.
    static std::uint32_t changes() { return changes_; }
    static void noteChange() { ++changes_; }

    /// Runs engine callbacks: an error is logged with its origin, and the caller goes on.
    static void guard(const char* origin, const Object* object, const std::function<void()>& body);

private:
    friend class Component;
    friend class SceneObject;
    friend class Transform;

    inline static std::uint32_t changes_ = 0;
    struct Call {
        double due;
        double interval;  // 0: once
        Ref<Component> owner;
        Callback<void()> operation;
    };
    struct State;
    static State& state();
    class HookList;
    static void list(Component& component);
    static void unlist(Component& component);
    static void startComponents();
    static void eachComponent(const std::function<void(Component&)>& visit);
    static void runCalls();
    static void endDying();
};

}  // namespace dorvo
