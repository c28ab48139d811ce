#pragma once
#include "engine/scene/World.h"

namespace dorvo {

struct World::State {
    std::vector<Ref<SceneObject>> roots;
    std::vector<Ref<Component>> starting;
    std::vector<Component*> updates, lateUpdates;  // swept when a component ends
    std::vector<Call> calls;
    std::vector<Ref<Component>> dyingComponents;
    std::vector<Ref<SceneObject>> dyingObjects;
    bool quitting = false;
    bool hasQuit = false;  // the hooks have run
};

}  // namespace dorvo
