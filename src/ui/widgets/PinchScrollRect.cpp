#include "ui/widgets/PinchScrollRect.h"

#include "engine/input/Input.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

void PinchScrollRect::onBeginDrag(PointerEventData& event) {
    if (Input::touches().size() < 2) ScrollRect::onBeginDrag(event);
}

void PinchScrollRect::onDrag(PointerEventData& event) {
    if (Input::touches().size() > 1) {
        wasPinched_ = true;
        // A drag that went on would keep zoomed content from its bounds, and take the zoom for a fling.
        endDrag();
        stopMovement();
    } else if (std::exchange(wasPinched_, false)) {
        ScrollRect::onBeginDrag(event);
    } else {
        ScrollRect::onDrag(event);
    }
}

void PinchScrollRect::describe(ClassOf<PinchScrollRect>& it) { it.extends<ScrollRect>(); }
DORVO_CLASS(PinchScrollRect);

}  // namespace dorvo
