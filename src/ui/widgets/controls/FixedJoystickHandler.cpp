/*
 * Turns the drags on its object into events for the whole app. Each of the three stages sends a
 * new event around the pointer's data, and the middle one adds where `content` stands.
 */
#include "ui/widgets/controls/FixedJoystickHandler.h"

#include "core/DorvoEventEnum.h"
#include "engine/scene/Transform.h"

namespace dorvo {

// A kind left out here is reported as not handled.
bool FixedJoystickHandler::handles(EventKind kind) const {
    return kind == EventKind::beginDrag || kind == EventKind::drag || kind == EventKind::endDrag;
}

void FixedJoystickHandler::onBeginDrag(PointerEventData& event) {
    sendAppEvent(create<DorvoEvent>(DorvoEventEnum::Joystick_OnBeginDrag, &event));
}

void FixedJoystickHandler::onDrag(PointerEventData& event) {
    // Measured from the knob's parent. Without a knob it is zero.
    const Vector3 knob = content ? content->localPosition() : Vector3(0);
    sendAppEvent(create<DorvoEvent>(DorvoEventEnum::Joystick_OnDrag, &event, knob));
}

void FixedJoystickHandler::onEndDrag(PointerEventData& event) {
    sendAppEvent(create<DorvoEvent>(DorvoEventEnum::Joystick_OnEndDrag, &event));
}

void FixedJoystickHandler::describe(ClassOf<FixedJoystickHandler>& it) {
    it.extends<DorvoBehaviour>();
    it.field("content", &FixedJoystickHandler::content);
}
DORVO_CLASS(FixedJoystickHandler);

}  // namespace dorvo
