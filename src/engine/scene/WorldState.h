#pragma once
#include "engine/scene/World.h"

namespace dorvo {

/// The components that get one hook each frame, in the order in which they first ran. One that ends leaves at once,
/// also in the middle of a round.
class World::HookList {
public:
    /// `place` is where a component notes its index.
    HookList(const char* name, void (Component::*hook)(), std::uint32_t Component::* place)
        : name_(name), hook_(hook), place_(place) {}

    void add(Component& component);
    void remove(const Component& component);
    void callEach();

private:
    void closeGaps();

    const char* name_;
    void (Component::*hook_)();
    std::uint32_t Component::* place_;
    std::vector<Component*> components_;
    bool hasGaps_ = false;
};

struct World::State {
    std::vector<Ref<SceneObject>> roots;
    std::vector<Ref<Component>> starting;
    HookList updates{"onUpdate", &Component::onUpdate, &Component::updatePlace_};
    HookList lateUpdates{"onLateUpdate", &Component::onLateUpdate, &Component::lateUpdatePlace_};
    std::vector<Call> calls;
    std::vector<Ref<Component>> dyingComponents;
    std::vector<Ref<SceneObject>> dyingObjects;
    bool quitting = false;
    bool hasQuit = false;  // the hooks have run
};

}  // namespace dorvo
