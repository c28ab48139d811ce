/*
 * Registers the component class with its base and the one field it describes.
 */
#include "engine/animation/BonePhysics.h"

#include "engine/scene/Transform.h"

namespace dorvo {

void BonePhysics::describe(ClassOf<BonePhysics>& it) {
    it.extends<Component>();
    it.field("root", &BonePhysics::root);
}
DORVO_CLASS(BonePhysics);

}  // namespace dorvo
