#include "engine/ui/RectMask.h"

#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"

namespace dorvo {

bool RectMask::isHit(Vector2 screenPoint, const Camera* camera) const {
    Ref<RectTransform> rect = sceneObject().rectTransform();
    return !rect || rect->contains(screenPoint, camera);
}

const RectMask* RectMask::above() const {
    const SceneObject* at = &sceneObject();
    while (true) {
        const Canvas* canvas = at->get<Canvas>();
        if (canvas && canvas->isRunning() && canvas->overridesSorting()) return nullptr;
        Ref<Transform> parent = at->transform().parent();
        if (!parent) return nullptr;
        at = &parent->sceneObject();
        if (const RectMask* mask = at->get<RectMask>(); mask && mask->isRunning()) return mask;
    }
}

void RectMask::describe(ClassOf<RectMask>& it) {
    it.extends<Component>();
    it.needs<RectTransform>();
}
DORVO_CLASS(RectMask);

}  // namespace dorvo
