/*
 * Adds to the offset on one axis each frame and writes both axes to the renderer's own material.
 */
#include "effects/steps/ScrollUV.h"

#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"

namespace dorvo {

void ScrollUV::onUpdate() {
    float& moved = direction == Direction::Horizontal ? offset.x : offset.y;
    moved += speed * static_cast<float>(Clock::delta());
    // Starts the texture over after a whole length: 0.75 and a step of 0.25 give 0.
    if (moved >= 1) moved = 0;
    // Looked for on each update until there is one.
    if (!material_) material_ = OwnMaterial(sceneObject());
    if (material_) material_.setOffset(offset);
}

void ScrollUV::describe(ClassOf<ScrollUV>& it) {
    it.extends<Component>();
    it.field("speed", &ScrollUV::speed);
    it.field("direction", &ScrollUV::direction);
    it.property("offset", &ScrollUV::offset);
    it.holds(&ScrollUV::material_);
}
DORVO_CLASS(ScrollUV);

}  // namespace dorvo
