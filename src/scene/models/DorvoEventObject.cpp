/*
 * Passes calls from a model's clips on as app events. Two static flags, shared by all instances,
 * decide what gets through: one opens the relay as a whole, the other holds back the ends of
 * skills until an animation has been announced.
 */
#include "scene/models/DorvoEventObject.h"

namespace dorvo {

void DorvoEventObject::relay(const char* name, const Value& data) {
    if (battle_enabled) sendAppEvent(create<DorvoEvent>(name, data));
}

void DorvoEventObject::playModelAnim(const Value& text) {
    // Set before the event goes out, so a listener that reacts at once already finds it. Outside
    // battle the flag stays as it was.
    if (battle_enabled) _playModelAnimed = true;
    relay("playModelAnim", text);
}

void DorvoEventObject::skill0end() {
    // Passing this test isn't enough: relay still drops the event if battle has been switched off
    // since.
    if (_playModelAnimed) relay("skill0end");
}

void DorvoEventObject::skill1end() {
    if (_playModelAnimed) relay("skill1end");
}

void DorvoEventObject::describe(ClassOf<DorvoEventObject>& it) {
    it.extends<DorvoBehaviour>();
    it.variable("battle_enabled", &battle_enabled);
    it.operation("playModelAnim", &DorvoEventObject::playModelAnim);
    it.operation("skill0end", &DorvoEventObject::skill0end);
    it.operation("skill1end", &DorvoEventObject::skill1end);
    it.operation("skill1hit", &DorvoEventObject::skill1hit);
    it.operation("camInter", &DorvoEventObject::camInter);
    it.operation("camOut", &DorvoEventObject::camOut);
    it.operation("camZero", &DorvoEventObject::camZero);
    it.operation("playFlyEffect", &DorvoEventObject::playFlyEffect);
    it.operation("fullScreen", &DorvoEventObject::fullScreen);
    it.operation("enterQTE", &DorvoEventObject::enterQTE);
    it.operation("replayQTE", &DorvoEventObject::replayQTE);
    it.operation("rotation", &DorvoEventObject::rotation);
}
DORVO_CLASS(DorvoEventObject);

}  // namespace dorvo
