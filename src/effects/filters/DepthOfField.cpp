#include "effects/filters/DepthOfField.h"

#include "engine/scene/SceneObject.h"

namespace dorvo {

void DepthOfField::onEnabled() {
    filter_->InitCamera(sceneObject().get<Camera>());
    filter_->EnableDof(true);
}

void DepthOfField::onRenderImage(const Ref<RenderTexture>& source, const Ref<RenderTexture>& destination) {
    filter_->Filter(source, destination);
}

void DepthOfField::describe(ClassOf<DepthOfField>& it) {
    it.extends<Component>();
    it.needs<Camera>();
    it.readOnly("filter", &DepthOfField::filter_);
}
DORVO_CLASS(DepthOfField);

}  // namespace dorvo
