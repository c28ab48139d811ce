/*
 * Drives the animator beside it for scripts, finding it on first use and keeping it. A state is
 * played with its layer alone at full weight, while flags are passed on without touching the
 * weights.
 */
#include "effects/motions/DorvoMotionSwtich.h"

#include "engine/animation/Animator.h"

namespace dorvo {

Animator& DorvoMotionSwtich::animator() {
    if (!animator_) animator_ = sceneObject().get<Animator>();
    return *animator_;
}

void DorvoMotionSwtich::playAnim(const std::string& state, std::int32_t layer) {
    // With three layers and layer 1 asked for, the weights become 0, 1, 0, so no other layer mixes
    // into the state.
    for (std::int32_t one = 0; one < animator().layerCount(); ++one)
        animator().setLayerWeight(one, one == layer ? 1 : 0);
    animator().play(state, layer);
}

void DorvoMotionSwtich::setBodyAnimBool(const std::string& name, bool value) {
    animator().setFlag(name, value);
    setIdleShow = true;
}

bool DorvoMotionSwtich::isCurrAnimStateName(std::int32_t layer, const std::string& state) {
    // An empty name never matches, whatever the animator reports.
    return !state.empty() && animator().currentState(layer) == state;
}

void DorvoMotionSwtich::describe(ClassOf<DorvoMotionSwtich>& it) {
    it.extends<DorvoBehaviour>();
    it.operation("playAnim", &DorvoMotionSwtich::playAnim);
    it.operation("playBodyAnim", &DorvoMotionSwtich::playBodyAnim);
    it.operation("setBodyAnimBool", &DorvoMotionSwtich::setBodyAnimBool);
    it.operation("isCurrAnimStateName", &DorvoMotionSwtich::isCurrAnimStateName);
    it.property("setIdleShow", &DorvoMotionSwtich::setIdleShow);
    it.holds(&DorvoMotionSwtich::animator_);
}
DORVO_CLASS(DorvoMotionSwtich);

}  // namespace dorvo
