/*
 * Starts an animation state on one chosen layer of the animator on "body". onStart() looks the
 * animator up and then calls play(), at once or after the delay. Scripts can call play() again
 * with other values.
 */
#include "scene/models/ModelPlayAnim.h"

#include "engine/animation/Animator.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

void ModelPlayAnim::onStart() {
    Ref<Transform> body = transform().find("body");
    // Looked up before the layer name is checked, so that a later play() from a script has its
    // animator even when nothing plays at the start.
    anim = body ? body->sceneObject().get<Animator>() : nullptr;
    if (layerName.empty()) return;
    if (time > 0)
        callLater({this, &ModelPlayAnim::play}, time);
    else
        play();
}

void ModelPlayAnim::play() {
    if (!anim) return;
    std::vector<Ref<AnimatorLayer>> layers = anim->layers();
    // Layer 0 is the fallback. If several layers share the name, the last one wins.
    std::int32_t chosen = 0;
    for (std::int32_t layer = 0; layer < anim->layerCount(); ++layer) {
        anim->setLayerWeight(layer, 0);
        if (layers[layer]->name == layerName) chosen = layer;
    }
    anim->setLayerWeight(chosen, 1);
    anim->play(state, chosen);
}

void ModelPlayAnim::describe(ClassOf<ModelPlayAnim>& it) {
    it.extends<Component>();
    it.field("state", &ModelPlayAnim::state);
    it.field("layerName", &ModelPlayAnim::layerName);
    it.field("time", &ModelPlayAnim::time);
    it.property("anim", &ModelPlayAnim::anim);
    it.operation("play", &ModelPlayAnim::play);
}
DORVO_CLASS(ModelPlayAnim);

}  // namespace dorvo
