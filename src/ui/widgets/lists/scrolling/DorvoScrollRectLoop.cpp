/*
 * Lets a drag carry on after the content has been moved under the finger. The new start is only
 * noted when it is set, and the next drag event begins the drag afresh from there.
 */
#include "ui/widgets/lists/scrolling/DorvoScrollRectLoop.h"

#include <utility>

#include "engine/object/Finite.h"

namespace dorvo {

void DorvoScrollRectLoop::setContentStartPosition(float x, float y) {
    if (!content()) return;
    if (isDragging()) newStart_ = finite(Vector2(x, y), "the start position");
    rememberPosition();
}

void DorvoScrollRectLoop::onDrag(PointerEventData& event) {
    // The exchange empties the pending start, so it is used once at most, and one left over from a
    // finished drag is dropped.
    if (std::optional<Vector2> start = std::exchange(newStart_, std::nullopt); start && isDragging()) {
        // The way that the finger had gone until then is part of the new start already.
        Vector2 now = std::exchange(event.position, event.position - event.delta);
        onBeginDrag(event);
        event.position = now;
        setDragStart(*start);
    }
    ScrollRect::onDrag(event);
}

void DorvoScrollRectLoop::describe(ClassOf<DorvoScrollRectLoop>& it) {
    it.extends<ScrollRect>();
    it.operation("setContentStartPosition", &DorvoScrollRectLoop::setContentStartPosition);
}
DORVO_CLASS(DorvoScrollRectLoop);

}  // namespace dorvo
