/*
 * Hands its camera and the switch to a DofFilter.
 */
#include "effects/filters/DepthOfField.h"

#include "engine/scene/SceneObject.h"

namespace dorvo {

void DepthOfField::switchTo(bool on) {
    // Comes first, because `EnableDof()` also switches the camera's depth.
    if (on) filter_->InitCamera(sceneObject().get<Camera>());
    filter_->EnableDof(on);
}

void DepthOfField::describe(ClassOf<DepthOfField>& it) {
    it.extends<ImageEffectBase>();
    it.readOnly("filter", &DepthOfField::filter_);
}
DORVO_CLASS(DepthOfField);

}  // namespace dorvo
