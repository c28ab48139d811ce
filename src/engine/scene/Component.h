#pragma once
#include <cstdint>
#include <type_traits>
#include <vector>

#include "engine/object/ClassOf.h"
#include "engine/time/Routine.h"

namespace dorvo {

class SceneObject;
class Transform;

/// Something that a scene object can do. The engine calls its hooks; an error that leaves one is logged, and the frame
/// goes on with the next component.
class Component : public Object {
public:
    static void describe(ClassOf<Component>& it);

    /// The object it is on. Fails once the component is destroyed; `owner` answers none instead.
    SceneObject& sceneObject() const;
    Ref<SceneObject> owner() const;
    Transform& transform() const;

    bool isEnabled() const { return enabled_; }
    void setEnabled(bool enabled);
    /// Enabled, on an object that is active with all above it.
    bool isRunning() const { return running_; }

    /// Marks it; it is gone at the end of the frame, and lookups skip it at once.
    void destroy();
    void destroyNow();
    bool isDying() const { return dying_; }

    /// Runs a routine to its first wait, then once a frame. It ends with the component or when the object is
    /// deactivated. Starting one on an inactive object fails with a warning and answers none.
    Ref<RunningRoutine> start(Routine routine);
    void stopRoutines();
    /// Calls an operation once after some seconds of game time, even while the object is inactive.
    void callLater(const Callback<void()>& operation, double seconds);
    /// The same again and again.
    void callRepeatedly(const Callback<void()>& operation, double seconds, double interval);
    void cancelCalls();

    std::string toText() const override;

    // The hooks, in the order of a life. Override what you need, and call that of a base class that has one.
    /// On a copy, once all its parts have their fields and before any of them wakes up: what the original has put aside
    /// to put it back later, or made for its object alone, is no field that scripts and templates could set, but a copy
    /// looks as changed as its original and needs it too.
    virtual void onCopied(const Component& original) {}
    virtual void onCreated() {}  ///< inside the call that adds or copies it; on an inactive object when that wakes up
    virtual void onEnabled() {}
    virtual void onStart() {}  ///< once, before the first update, never inside the call that creates it
    virtual void onUpdate() {}
    virtual void onLateUpdate() {}
    virtual void onAppPause(bool paused) {}
    virtual void onAppFocus(bool focused) {}
    virtual void onDisabled() {}
    virtual void onQuit() {}  ///< on every component, before any is destroyed
    virtual void onDestroyed() {}

    /// Lets go of whoever listens to it: they would keep each other alive. Unlike the hooks it is always called,
    /// exactly once and last of all, also when the component never woke up.
    virtual void dropListeners() {}

    // Which hooks a class overrides, so that a frame and a copy visit only those that have something to do.
    enum Hook : std::uint32_t { updates = 1, lateUpdates = 2, copies = 4 };
    template <class T>
    static constexpr std::uint32_t hooksOf() {
        std::uint32_t hooks = 0;
        if constexpr (!std::is_same_v<decltype(&T::onUpdate), void (Component::*)()>) hooks |= updates;
        if constexpr (!std::is_same_v<decltype(&T::onLateUpdate), void (Component::*)()>) hooks |= lateUpdates;
        if constexpr (!std::is_same_v<decltype(&T::onCopied), void (Component::*)(const Component&)>) hooks |= copies;
        return hooks;
    }

private:
    friend class SceneObject;
    friend class Transform;
    friend class World;
    void awaken();
    void refreshRunning();
    void end();

    SceneObject* object_ = nullptr;  // the object holds the component, and empties this when it goes
    std::vector<Ref<RunningRoutine>> routines_;
    std::size_t sweepAt_ = 16;  // when to drop the ended ones
    bool enabled_ = true;
    bool created_ = false;
    bool started_ = false;
    bool running_ = false;
    bool dying_ = false;
    bool ended_ = false;                                   // from the moment its end begins
    bool listed_ = false;                                  // the world calls its updates
    std::uint32_t updatePlace_ = 0, lateUpdatePlace_ = 0;  // in the world's lists
};

}  // namespace dorvo
