/*
 * Describes the record of one finger or the mouse. `EventSystem` uses the same record for all
 * events of a pointer and changes it between them, so a handler that keeps it sees later values,
 * not those of its own event.
 */
#include "engine/ui/events/PointerEventData.h"

#include "engine/drawing/Camera.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

void PointerEventData::describe(ClassOf<PointerEventData>& it) {
    it.extends<BaseEventData>();
    it.constructor<>();
    it.property("pointerId", &PointerEventData::pointerId);
    it.property("position", &PointerEventData::position);
    it.property("delta", &PointerEventData::delta);
    it.property("pressPosition", &PointerEventData::pressPosition);
    it.property("scrollDelta", &PointerEventData::scrollDelta);
    it.property("pressEventCamera", &PointerEventData::pressCamera);
    it.property("pointerEnter", &PointerEventData::hit);
    it.property("hovered", &PointerEventData::hovered);
    it.property("pointerPress", &PointerEventData::pressed);
    it.property("pointerClick", &PointerEventData::clickable);
    it.property("pointerDrag", &PointerEventData::dragged);
    it.property("dragging", &PointerEventData::isDragging);
    // `press` sets this to true before down and `prepareDrag` are sent. When it is false, the
    // first move begins the drag, whatever `dragDistance` is.
    it.property("useDragThreshold", &PointerEventData::waitsForDistance);
}
DORVO_CLASS(PointerEventData);

}  // namespace dorvo
