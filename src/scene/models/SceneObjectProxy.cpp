/*
 * Holds what scripts note about a loaded model and, for effects in the UI, applies one sorting
 * order to the renderers below it.
 */
#include "scene/models/SceneObjectProxy.h"

#include "engine/drawing/renderers/Renderer.h"

namespace dorvo {

// Setting `order` alone changes nothing on screen. Call this afterwards, and again when renderers
// are added.
void SceneObjectProxy::reflashOrder() {
    if (!isUIEffect) return;
    for (const Ref<Renderer>& renderer : sceneObject().getBelow<Renderer>()) renderer->setSortingOrder(order);
}

void SceneObjectProxy::describe(ClassOf<SceneObjectProxy>& it) {
    it.extends<DorvoBehaviour>();
    it.field("sceneObj", &SceneObjectProxy::sceneObj);
    // The same member under a second name.
    it.property("gameObj", &SceneObjectProxy::sceneObj);
    it.field("gameName", &SceneObjectProxy::gameName);
    it.field("game_index", &SceneObjectProxy::game_index);
    it.field("order", &SceneObjectProxy::order);
    it.field("isUIEffect", &SceneObjectProxy::isUIEffect);
    it.operation("reflashOrder", &SceneObjectProxy::reflashOrder);
}
DORVO_CLASS(SceneObjectProxy);

}  // namespace dorvo
