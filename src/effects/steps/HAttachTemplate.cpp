/*
 * Uses the base's timer to place copies of a template one after another. The base calls `_Run`
 * every frame after the delay, so `_isAttached` lets a single call through, and each repeat rearms
 * it with a new delay. `undo` leaves the copies alone; `onDisabled` destroys them.
 */
#include "effects/steps/HAttachTemplate.h"

#include <utility>

#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/time/Clock.h"

namespace dorvo {

void HAttachTemplate::_Run(float, float) {
    if (std::exchange(_isAttached, true)) return;
    if (model) attach();
    // With a `repeatCount` of 2, `_Count` is 0, 1 and 2 at this check, and three copies are made
    // in all.
    if (repeatCount <= static_cast<float>(_Count)) return;
    _timer = 0;
    ++_Count;
    delay = repeatTime;
    _isAttached = false;
}

void HAttachTemplate::attach() {
    std::erase(_templateInstances, nullptr);
    Transform& made = _templateInstances.emplace_back(model->copy(&transform()))->transform();
    Vector3 place = startPosition;
    // Each axis draws its own number: a start of 2 with a range of 3 lands between -1 and 5.
    for (int axis = 0; axis < 3; ++axis) place[axis] += Random::between(-1, 1) * positionRange[axis];
    if (worldSpace) {
        made.setPosition(place);
        made.setEulerAngles(startRotation);
    } else {
        made.setLocalPosition(place);
        made.setLocalEulerAngles(startRotation);
    }
}

void HAttachTemplate::undo() {
    _isAttached = false;
    _Count = 0;
}

void HAttachTemplate::onDisabled() {
    for (const Ref<SceneObject>& made : std::exchange(_templateInstances, {}))
        if (made) made->destroy();
}

// It is among its own parts: the flag comes first, and ends the recursion.
void HAttachTemplate::Pause() {
    if (!isEnabled() || std::exchange(_isPause, true)) return;
    // Gathered anew at each pause, so that the copies attached so far are included.
    paused_ = EffectParts(sceneObject());
    paused_.setPaused(true);
}

void HAttachTemplate::Resume() {
    // The flag is cleared first, because the parts call this method again.
    if (isEnabled() && std::exchange(_isPause, false)) std::exchange(paused_, {}).setPaused(false);
}

void HAttachTemplate::describe(ClassOf<HAttachTemplate>& it) {
    it.extends<HEffectBase>();
    // The field has another name in the code because `template` is a C++ keyword.
    it.field("template", &HAttachTemplate::model);
    it.field("worldSpace", &HAttachTemplate::worldSpace);
    it.field("startPosition", &HAttachTemplate::startPosition);
    it.field("positionRange", &HAttachTemplate::positionRange);
    it.field("startRotation", &HAttachTemplate::startRotation);
    it.field("repeatCount", &HAttachTemplate::repeatCount);
    it.field("repeatTime", &HAttachTemplate::repeatTime);
    it.holds(&HAttachTemplate::_templateInstances, &HAttachTemplate::paused_);
}
DORVO_CLASS(HAttachTemplate);

}  // namespace dorvo
