/*
 * Turns presses and drags along a track into places between its ends, and lays parts along it by
 * their anchors. A press either grips the handle or slides to the pointer at once, and the drags
 * after it keep that grip.
 */
#include "engine/ui/SlidingControl.h"

#include "engine/drawing/Camera.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

void SlidingControl::setDirection(Direction direction) {
    direction_ = direction;
    showValue();
}
void SlidingControl::setHandle(const Ref<RectTransform>& handle) {
    handle_ = handle;
    showValue();
}
void SlidingControl::onEnabled() {
    Selectable::onEnabled();
    showValue();
}

void SlidingControl::span(const Ref<RectTransform>& part, float from, float to) const {
    if (!part) return;
    // The comparison needs the two upright directions to come last in the enum.
    int axis = direction_ >= Direction::bottomToTop;
    bool backwards = direction_ == Direction::rightToLeft || direction_ == Direction::topToBottom;
    Vector2 low = part->anchorMin(), high = part->anchorMax();
    // Backwards, 0 to 0.3 becomes 0.7 to 1; the ends swap so that low stays below high.
    low[axis] = backwards ? 1 - to : from;
    high[axis] = backwards ? 1 - from : to;
    if (low != part->anchorMin()) part->setAnchorMin(low);
    if (high != part->anchorMax()) part->setAnchorMax(high);
}

// Measures in the handle's parent, or in the control's own rectangle if it has no handle. The
// result isn't clamped: a pointer beyond the track gives less than 0 or more than 1.
std::optional<float> SlidingControl::placeOf(const PointerEventData& event) const {
    auto track = as<RectTransform>(handle_ ? handle_->parent() : Ref<Transform>(&transform()));
    if (!track) return std::nullopt;
    std::optional<Vector2> point = track->toLocalPoint(event.position, event.pressCamera.get());
    if (!point) return std::nullopt;
    Rect room = track->rect();
    bool upright = direction_ >= Direction::bottomToTop;
    float length = upright ? room.height : room.width;
    if (length <= 0) return std::nullopt;
    float place = (upright ? point->y - room.y : point->x - room.x) / length;
    return direction_ == Direction::rightToLeft || direction_ == Direction::topToBottom ? 1 - place : place;
}

bool SlidingControl::handles(EventKind kind) const {
    if (kind == EventKind::drag || kind == EventKind::prepareDrag) return isInteractable();
    return Selectable::handles(kind);
}

void SlidingControl::onPointerDown(PointerEventData& event) {
    Selectable::onPointerDown(event);
    std::optional<float> place = placeOf(event);
    if (!isInteractable() || !place) return;
    bool isOnHandle = handle_ && handle_->contains(event.position, event.pressCamera.get());
    // Gripping a handle that stands at 0.4 at place 0.43 keeps 0.03, so a drag to 0.63 slides to
    // 0.6 and the handle doesn't jump to the pointer.
    grip_ = isOnHandle ? *place - handlePlace() : 0;
    if (!isOnHandle) slideTo(*place);
}

void SlidingControl::onDrag(PointerEventData& event) {
    std::optional<float> place = placeOf(event);
    if (isInteractable() && place) slideTo(*place - grip_);
}

void SlidingControl::describe(ClassOf<SlidingControl>& it) {
    it.extends<Selectable>();
    it.field("handleRect", &SlidingControl::handle, &SlidingControl::setHandle);
    it.field("direction", &SlidingControl::direction, &SlidingControl::setDirection);
    it.property("onValueChanged", +[](SlidingControl& self) { return self.onValueChanged_; });
}

}  // namespace dorvo
