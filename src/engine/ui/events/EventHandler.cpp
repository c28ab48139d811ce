/*
 * Turns the kind of an event into a call of the matching operation and gives the record the type
 * which that operation takes.
 */
#include "engine/ui/events/EventHandler.h"

namespace dorvo {

void EventHandler::handle(EventKind kind, BaseEventData& event) {
    // The cast is unchecked: from `enter` to `scroll` the caller must pass a `PointerEventData`,
    // for `move` an `AxisEventData`. Selection and submit take the base as it comes.
    auto pointer = [&]() -> PointerEventData& { return static_cast<PointerEventData&>(event); };
    // There is no default, so a kind that is added to the enum calls nothing until it has a case
    // here.
    switch (kind) {
        case EventKind::enter: return onPointerEnter(pointer());
        case EventKind::exit: return onPointerExit(pointer());
        case EventKind::down: return onPointerDown(pointer());
        case EventKind::up: return onPointerUp(pointer());
        case EventKind::click: return onPointerClick(pointer());
        case EventKind::prepareDrag: return onPrepareDrag(pointer());
        case EventKind::beginDrag: return onBeginDrag(pointer());
        case EventKind::drag: return onDrag(pointer());
        case EventKind::endDrag: return onEndDrag(pointer());
        case EventKind::scroll: return onScroll(pointer());
        case EventKind::select: return onSelect(event);
        case EventKind::updateSelected: return onUpdateSelected(event);
        case EventKind::deselect: return onDeselect(event);
        case EventKind::move: return onMove(static_cast<AxisEventData&>(event));
        case EventKind::submit: return onSubmit(event);
    }
}

}  // namespace dorvo
