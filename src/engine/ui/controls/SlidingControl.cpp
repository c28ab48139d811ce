/*
 * Translates between pointer positions and places along a track, for sliding controls in four
 * directions. A press or drag goes through placeOf() to the subclass's slideTo(); to show a value,
 * the subclass calls span(), which moves a part by its anchors on the track's axis alone. Both
 * placeOf() and span() mirror a backwards direction, so subclasses need not know of it.
 */
#include "engine/ui/controls/SlidingControl.h"

#include "engine/drawing/Camera.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {
namespace {

void stretch(const Ref<RectTransform>& rect, int axis, float from, float to) {
    if (!rect) return;
    Vector2 low = rect->anchorMin(), high = rect->anchorMax();
    low[axis] = from, high[axis] = to;
    rect->setAnchorMin(low);
    rect->setAnchorMax(high);
}

}  // namespace

void SlidingControl::setDirection(Direction direction) {
    int before = axis();
    direction_ = direction;
    // The axis that is left gets back the anchors the parts came with, as showValue() sets only
    // those of the new one.
    if (axis() != before)
        for (const Part* part : {&handle_, &fill_})
            stretch(part->rect, before, part->anchorMin[before], part->anchorMax[before]);
    showValue();
}
void SlidingControl::setPart(Part& part, const Ref<RectTransform>& rect) {
    part.rect = rect;
    // Must be read before showValue(), which may stretch the part and so overwrite them.
    if (rect) part.anchorMin = rect->anchorMin(), part.anchorMax = rect->anchorMax();
    showValue();
}
void SlidingControl::onEnabled() {
    Selectable::onEnabled();
    showValue();
}

void SlidingControl::span(const Part& part, float from, float to) const {
    // Backwards, 0.1 to 0.3 becomes 0.7 to 0.9.
    isBackwards() ? stretch(part.rect, axis(), 1 - to, 1 - from) : stretch(part.rect, axis(), from, to);
}

std::optional<float> SlidingControl::placeOf(const PointerEventData& event) const {
    auto track = as<RectTransform>(handle() ? handle()->parent() : Ref<Transform>(&transform()));
    if (!track) return std::nullopt;
    std::optional<Vector2> point = track->toLocalPoint(event.position, event.pressCamera.get());
    if (!point) return std::nullopt;
    Rect room = track->rect();
    float length = axis() == 0 ? room.width : room.height;
    if (length <= 0) return std::nullopt;
    // Not clamped: beyond the ends it is below 0 or above 1. On a track from x -100 with a length
    // of 200, a point at 50 gives 0.75, or 0.25 backwards.
    float place = ((*point)[axis()] - (axis() == 0 ? room.x : room.y)) / length;
    return isBackwards() ? 1 - place : place;
}

bool SlidingControl::handles(EventKind kind) const {
    if (kind == EventKind::drag || kind == EventKind::prepareDrag) return isInteractable();
    return Selectable::handles(kind);
}

void SlidingControl::onPointerDown(PointerEventData& event) {
    Selectable::onPointerDown(event);
    std::optional<float> place = placeOf(event);
    if (!isInteractable() || !place) return;
    bool isOnHandle = handle() && handle()->contains(event.position, event.pressCamera.get());
    // Keeps the handle from jumping under the finger: held at 0.56 with its middle at 0.5, the
    // grip is 0.06, and a drag to 0.7 slides it to 0.64.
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
DORVO_CLASS(SlidingControl);

}  // namespace dorvo
