#include "engine/ui/RectMask.h"

#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

bool RectMask::isHit(Vector2 screenPoint, const Camera* camera) const {
    Ref<RectTransform> rect = sceneObject().rectTransform();
    return !rect || rect->contains(screenPoint, camera);
}

void RectMask::describe(ClassOf<RectMask>& it) {
    it.extends<Component>();
    it.needs<RectTransform>();
}

}  // namespace dorvo
