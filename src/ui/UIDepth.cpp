/*
 * Writes the sorting order at the start and whenever reflash is called; changing the fields alone
 * has no effect until then.
 */
#include "ui/UIDepth.h"

#include "engine/drawing/renderers/Renderer.h"
#include "engine/scene/GetOrAdd.h"
#include "engine/ui/Canvas.h"

namespace dorvo {

void UIDepth::reflash() {
    if (!isUI) {
        for (const Ref<Renderer>& renderer : sceneObject().getBelow<Renderer>(true)) renderer->setSortingOrder(order);
        return;
    }
    Ref<Canvas> canvas = getOrAdd<Canvas>(sceneObject());
    // Without this a nested canvas sorts with its parent and its own order isn't used.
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
