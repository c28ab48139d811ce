#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// Marks a chain of bones that may swing, such as hair or a skirt, and is their switch. Nothing is simulated: the bones
/// stay as their clips put them.
class BonePhysics : public Component {
public:
    static void describe(ClassOf<BonePhysics>& it);

    Ref<Transform> root;  // the first bone of the chain
};

}  // namespace dorvo
