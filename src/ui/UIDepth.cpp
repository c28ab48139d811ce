#include "ui/UIDepth.h"

#include "engine/drawing/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"

namespace dorvo {

void UIDepth::reflash() {
    if (!isUI) {
        for (const Ref<Renderer>& renderer : sceneObject().getBelow<Renderer>(true)) renderer->setSortingOrder(order);
        return;
    }
    Ref<Canvas> canvas(sceneObject().get<Canvas>());
    if (!canvas) canvas = sceneObject().add<Canvas>();
    canvas->setOverridesSorting(true);
    canvas->setSortingOrder(order);
}

void UIDepth::describe(ClassOf<UIDepth>& it) {
    it.extends<Component>();
    it.operation("reflash", &UIDepth::reflash);
    it.field("order", &UIDepth::order);
    it.field("isUI", &UIDepth::isUI);
}
DORVO_CLASS(UIDepth);

}  // namespace dorvo
