#pragma once
#include "core/DorvoBehaviour.h"
#include "engine/ui/events/EventHandler.h"

namespace dorvo {

/// A stick on the screen. It tells the whole app of its drags, by "Joystick_OnBeginDrag", "Joystick_OnDrag" and
/// "Joystick_OnEndDrag", each with the pointer's event. The one in the middle also brings the place of the knob.
///
/// It doesn't move the knob: a scroll view that stands before it on its object does.
class FixedJoystickHandler : public DorvoBehaviour, public EventHandler {
public:
    static void describe(ClassOf<FixedJoystickHandler>& it);

    bool handles(EventKind kind) const override;
    void onBeginDrag(PointerEventData& event) override;
    void onDrag(PointerEventData& event) override;
    void onEndDrag(PointerEventData& event) override;

    Ref<Transform> content;  // the knob
};

}  // namespace dorvo
