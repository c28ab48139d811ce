/*
 * Writes the layer and the order into the renderer on the same object, if there is one.
 */
#include "ui/DorvoRenderSort.h"

#include "engine/drawing/Material.h"
#include "engine/drawing/renderers/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "services/DorvoLuaIO.h"

namespace dorvo {

void DorvoRenderSort::resetSort() {
    Renderer* renderer = sceneObject().get<Renderer>();
    if (!renderer) return;
    renderer->setSortingLayer(layerName);
    renderer->setSortingOrder(order);
    Ref<Material> material = renderer->sharedMaterial();
    // The queue is counted from the shader's own and not from the material's, so repeated calls
    // don't add up: a shader at 3000 with order 5 gives 3005 each time.
    if (DorvoLuaIO::renderSort_flag && material && material->shader())
        material->setRenderQueue(material->shader()->renderQueue() + order);
}

void DorvoRenderSort::describe(ClassOf<DorvoRenderSort>& it) {
    it.extends<Component>();
    it.operation("resetSort", &DorvoRenderSort::resetSort);
    it.field("layerName", &DorvoRenderSort::layerName);
    it.field("order", &DorvoRenderSort::order);
}
DORVO_CLASS(DorvoRenderSort);

}  // namespace dorvo
