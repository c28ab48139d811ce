#pragma once
#include "engine/ui/events/AxisEventData.h"
#include "engine/ui/events/PointerEventData.h"

namespace dorvo {

/// A component that takes events of the interface. An event goes to every handler on its object, in the order of the
/// components; when none there handles its kind, to the nearest object above that has one.
class EventHandler {
public:
    virtual ~EventHandler() = default;

    virtual bool handles(EventKind kind) const = 0;
    /// Calls the operation of this kind.
    virtual void handle(EventKind kind, BaseEventData& event);

    virtual void onPointerEnter(PointerEventData& event) {}
    virtual void onPointerExit(PointerEventData& event) {}
    virtual void onPointerDown(PointerEventData& event) {}
    virtual void onPointerUp(PointerEventData& event) {}
    virtual void onPointerClick(PointerEventData& event) {}
    /// Pressed, and perhaps about to be dragged: a gliding list stops, also when its rows take the drag.
    virtual void onPrepareDrag(PointerEventData& event) {}
    virtual void onBeginDrag(PointerEventData& event) {}
    virtual void onDrag(PointerEventData& event) {}
    virtual void onEndDrag(PointerEventData& event) {}
    virtual void onScroll(PointerEventData& event) {}
    virtual void onSelect(BaseEventData& event) {}
    /// Each frame while it is selected.
    virtual void onUpdateSelected(BaseEventData& event) {}
    virtual void onDeselect(BaseEventData& event) {}
    virtual void onMove(AxisEventData& event) {}
    virtual void onSubmit(BaseEventData& event) {}
};

}  // namespace dorvo
