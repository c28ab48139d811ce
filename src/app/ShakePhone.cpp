/*
 * Compares the vertical acceleration of successive frames, and answers a large jump with a
 * vibration and an app event.
 */
#include "app/ShakePhone.h"

#include "app/DorvoGame.h"
#include "config/DorvoCore.h"
#include "core/DorvoDebug.h"
#include "core/DorvoEventEnum.h"
#include "engine/input/Input.h"

namespace dorvo {

void ShakePhone::onCreated() { sceneObject().keepAcrossScenes(); }

void ShakePhone::onUpdate() {
    float y = Input::acceleration().y;
    // The old value is replaced in every frame, also when nothing is reported. From -1 to 1.2 the
    // change is 2.2, which reaches the default limit of 2.
    float change = y - std::exchange(old_y_, y);
    if (std::abs(change) < check_dis) return;
    if (enabledShake) Input::vibrate();
    if (!DorvoCore::game) return;
    DorvoDebug::Log("shakephone");
    DorvoCore::game->dispatchEvent(DorvoEventEnum::shakePhoneEvent);
}

void ShakePhone::describe(ClassOf<ShakePhone>& it) {
    it.extends<Component>();
    it.field("enabledShake", &ShakePhone::enabledShake);
    it.field("check_dis", &ShakePhone::check_dis);
}
DORVO_CLASS(ShakePhone);

}  // namespace dorvo
