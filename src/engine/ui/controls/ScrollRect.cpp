/*
 * Moves content behind a window by drag, wheel, scrollbars or its own momentum. measure() puts
 * both rectangles into the window's coordinates, and overhang() tells from them how far the
 * content must go back to cover the window; dragging, scrolling and gliding correct their moves by
 * it. onLateUpdate() ties this together once a frame: it follows the drag, lets the layout settle,
 * glides or takes up the finger's speed, tells listeners, and at last remembers the state and
 * updates the bars. That order matters, since speed and change are judged against what the frame
 * before remembered.
 */
#include "engine/ui/controls/ScrollRect.h"

#include <algorithm>
#include <cmath>
#include <glm/matrix.hpp>

#include "engine/drawing/Camera.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"
#include "engine/ui/controls/Scrollbar.h"
#include "engine/ui/events/PointerEventData.h"
#include "engine/ui/layout/LayoutPass.h"

namespace dorvo {
namespace {

// What a rectangle has along an axis.
float low(const Rect& rect, int axis) { return axis == 0 ? rect.x : rect.y; }
float size(const Rect& rect, int axis) { return axis == 0 ? rect.width : rect.height; }
float high(const Rect& rect, int axis) { return low(rect, axis) + size(rect, axis); }

/// How far content gives way when it is pulled beyond its end: half as far at first, and never more than half a window.
float pulled(float beyond, float window) {
    // In a window of 100, a pull of 100 gives 100 * 100 / (2 * 200) = 25, and one of 300 gives
    // 37.5. The sign is kept, and an empty window gives 0 instead of a division by zero.
    return window > 0 ? beyond * window / (2 * (std::abs(beyond) + window)) : 0;
}

/// Moves towards a place without swinging over it.
void spring(float& position, float& velocity, float target, float duration, float seconds) {
    // The exact solution of a critically damped spring, so the path doesn't depend on the length
    // of a frame. From rest at 100 away, with a duration of 0.1, about 73.6 are left after 0.05 s.
    // The lower bound keeps a duration of 0 from dividing by zero.
    float stiffness = 2 / std::max(duration, 0.001f), fading = std::exp(-stiffness * seconds);
    float away = position - target, pace = velocity + stiffness * away;
    position = target + (away + pace * seconds) * fading;
    velocity = (velocity - stiffness * pace * seconds) * fading;
    // An exponential doesn't quite arrive, so the last bit is skipped; glide() can then find
    // nothing left to do.
    if (std::abs(position - target) < 0.1f && std::abs(velocity) < 1) position = target, velocity = 0;
}

}  // namespace

Ref<RectTransform> ScrollRect::viewport() const { return viewport_ ? viewport_ : sceneObject().rectTransform(); }

// Needs content_; the callers check it.
ScrollRect::Record ScrollRect::measure() const {
    Ref<RectTransform> window = viewport();
    Record now{{}, window->rect()};
    Matrix toWindow = content_->matrixTo(*window);
    Vector2 lowest(INFINITY), highest(-INFINITY);
    // Takes the bounds of the moved corners, so scaled or turned content is measured as it appears
    // in the window.
    for (Vector3 corner : content_->localCorners()) {
        Vector2 place(toWindow * Vector4(corner, 1));
        lowest = glm::min(lowest, place), highest = glm::max(highest, place);
    }
    // Content that is smaller than the window counts as being as large.
    Vector2 missing = glm::max(Vector2(now.view.width, now.view.height) - (highest - lowest), Vector2(0));
    // The pivot decides which side is filled up. Content 40 high in a window of 100 misses 60:
    // with pivot 1 all of it is added below, with 0.5 it is 30 on either side.
    lowest -= missing * content_->pivot();
    highest += missing * (Vector2(1) - content_->pivot());
    now.content = {lowest.x, lowest.y, highest.x - lowest.x, highest.y - lowest.y};
    return now;
}

// What must be added to the content, after it has moved by a given way, to close a gap at either
// end. A window from 0 to 100 and content from 20 to 220 give -20. An axis that doesn't scroll
// gives 0.
Vector2 ScrollRect::overhang(const Record& now, Vector2 moved) const {
    Vector2 back(0);
    if (movement == Movement::unrestricted) return back;
    for (int axis : {0, 1}) {
        if (!(axis == 0 ? horizontal : vertical)) continue;
        float atLow = low(now.view, axis) - low(now.content, axis) - moved[axis];
        float atHigh = high(now.view, axis) - high(now.content, axis) - moved[axis];
        if (atLow < -0.001f)
            back[axis] = atLow;
        else if (atHigh > 0.001f)
            back[axis] = atHigh;
    }
    return back;
}

void ScrollRect::moveContent(Vector2 position) {
    // An axis that is switched off keeps its place, whatever the caller worked out for it.
    if (!horizontal) position.x = content_->anchoredPosition().x;
    if (!vertical) position.y = content_->anchoredPosition().y;
    if (position != content_->anchoredPosition()) content_->setAnchoredPosition(position);
}

float ScrollRect::normalizedPosition(int axis) const {
    if (!content_) return 0;
    Record now = measure();
    // What doesn't fit into the window, and how much of that lies before its low edge. With
    // content of 300, a window of 100 and 50 before it, the position is 50 / 200 = 0.25. Pulled
    // beyond an end, it leaves the range 0 to 1.
    float hidden = size(now.content, axis) - size(now.view, axis),
          before = low(now.view, axis) - low(now.content, axis);
    // With nothing to scroll there is nothing to divide by, so it is one end or the other.
    if (hidden < 0.01f) return before > 0.01f ? 1 : 0;
    return before / hidden;
}
void ScrollRect::setNormalizedPosition(int axis, float position) {
    if (!content_ || !isFinite(position)) return;
    // New content may not have its size yet, and the position is a share of that size.
    LayoutPass::run();
    Record now = measure();
    float hidden = size(now.content, axis) - size(now.view, axis),
          before = low(now.view, axis) - low(now.content, axis);
    // From 50 before the window to position 0.5 of 200 hidden, the content moves by 50 - 100 =
    // -50.
    float moved = before - position * hidden;
    if (std::abs(moved) < 0.01f) return;
    Vector2 place = content_->anchoredPosition();
    place[axis] += moved;
    content_->setAnchoredPosition(place);
    // Otherwise the content would glide on from the place it was just given.
    velocity_[axis] = 0;
}
void ScrollRect::setNormalizedPosition(Vector2 position) {
    for (int axis : {0, 1}) setNormalizedPosition(axis, position[axis]);
}

// The remembered places shift along. So a drag under way doesn't jump back at the finger's next
// move, and the shift isn't taken for speed.
void ScrollRect::shiftContent(Vector2 by) {
    if (!content_) return;
    content_->setAnchoredPosition(content_->anchoredPosition() + by);
    contentStart_ += by;
    lastPosition_ += by;
}

void ScrollRect::setVelocity(Vector2 velocity) { velocity_ = finite(velocity, "velocity"); }

bool ScrollRect::handles(EventKind kind) const {
    // Relies on the drag kinds standing next to each other in EventKind, from prepareDrag to
    // endDrag.
    return kind == EventKind::scroll || (kind >= EventKind::prepareDrag && kind <= EventKind::endDrag);
}

void ScrollRect::onBeginDrag(PointerEventData& event) {
    if (!isRunning() || !content_) return;
    std::optional<Vector2> point = viewport()->toLocalPoint(event.position, event.pressCamera.get());
    if (!point) return;
    dragging_ = true;
    // Other fingers are ignored from here on, as onDrag() and onEndDrag() compare with this one.
    pointer_ = event.pointerId;
    // An event without a drag under way isn't kept, or followForsakenDrag() would end the drag in
    // the next frame.
    finger_ = event.isDragging ? Ref<PointerEventData>(&event) : nullptr;
    pointerStart_ = *point;
    contentStart_ = content_->anchoredPosition();
}

void ScrollRect::onDrag(PointerEventData& event) {
    if (!isRunning() || !content_ || !dragging_ || event.pointerId != pointer_) return;
    std::optional<Vector2> point = viewport()->toLocalPoint(event.position, event.pressCamera.get());
    if (!point) return;
    // Counted from where the drag began and not from the last move, so the resistance at the ends
    // doesn't add up.
    Vector2 position = contentStart_ + *point - pointerStart_;
    Record now = measure();
    Vector2 back = overhang(now, position - content_->anchoredPosition());
    // First back to the end, then in elastic movement a part of the way out again. In a window of
    // 100, a finger 100 too far gives back -100, and the content ends 25 beyond.
    position += back;
    if (movement == Movement::elastic)
        position -= Vector2(pulled(back.x, now.view.width), pulled(back.y, now.view.height));
    moveContent(position);
}

void ScrollRect::onEndDrag(PointerEventData& event) {
    const bool goesOn = event.isDragging && !event.dragged;  // only the child was hidden that it came through
    if (event.pointerId == pointer_ && !(goesOn && isRunning())) endDrag();
}

// Leaves velocity_ alone, so the content glides on at the finger's speed.
void ScrollRect::endDrag() {
    dragging_ = false;
    finger_ = nullptr;
}

/// A drag that began on a child comes through that child. Without it the content would hang where it is for good.
void ScrollRect::followForsakenDrag() {
    // Its own reference keeps the event while endDrag() lets go of finger_.
    Ref<PointerEventData> finger = finger_;
    if (!finger) return;
    if (!finger->isDragging)
        onEndDrag(*finger);
    else if (!finger->dragged || !finger->dragged->isActiveInHierarchy())
        onDrag(*finger);
}

void ScrollRect::onScroll(PointerEventData& event) {
    if (!isRunning() || !content_) return;
    // Away from the player shows what is above, or in a view that only goes sideways, what is to the left.
    Vector2 turned = -event.scrollDelta;
    // A wheel that turns only up and down still moves a view that goes only sideways.
    if (!vertical && turned.x == 0) turned.x = -turned.y;
    if (turned == Vector2(0)) return;
    Vector2 moved = turned * scrollSensitivity;
    // The overhang is added in full, so unless movement is unrestricted the wheel stops at the
    // ends, even in an elastic view.
    moveContent(content_->anchoredPosition() + moved + overhang(measure(), moved));
}

// Each axis goes its own way: one may spring back while the other still runs out.
void ScrollRect::glide(float seconds) {
    Record now = measure();
    Vector2 back = overhang(now), position = content_->anchoredPosition(), before = position;
    if (back == Vector2(0) && velocity_ == Vector2(0)) return;
    for (int axis : {0, 1}) {
        if (movement == Movement::elastic && back[axis] != 0) {
            spring(position[axis], velocity_[axis], position[axis] + back[axis], elasticity, seconds);
        } else if (inertia) {
            // A power of the time, so the frame rate makes no difference: at a rate of 0.1, a
            // speed of 1000 is 100 after one second, however many frames it took.
            velocity_[axis] *= std::pow(std::clamp(decelerationRate, 0.0f, 1.0f), seconds);
            // Below one unit a second it counts as standing still, or it would creep on for long.
            if (std::abs(velocity_[axis]) < 1) velocity_[axis] = 0;
            position[axis] += velocity_[axis] * seconds;
        } else {
            velocity_[axis] = 0;
        }
    }
    // The whole step is checked against the ends, so a fast glide stops there and doesn't show a
    // gap for a frame.
    if (movement == Movement::clamped) position += overhang(now, position - before);
    moveContent(position);
}

void ScrollRect::onLateUpdate() {
    // Comes first, so that a drag found to have ended lets the content glide in this same frame.
    followForsakenDrag();
    if (!content_) return;
    LayoutPass::run();  // or its ends and bars would be those of the last frame
    float seconds = static_cast<float>(Clock::realDelta());
    if (!dragging_) {
        glide(seconds);
    } else if (inertia && seconds > 0) {
        Vector2 pace = (content_->anchoredPosition() - lastPosition_) / seconds;
        // Blends a tenth of a second of movement: a frame of 0.02 s takes over a fifth of the new
        // pace, one of 0.1 s or more all of it. A single uneven frame thus doesn't decide the
        // glide.
        velocity_ += (pace - velocity_) * std::min(seconds * 10, 1.0f);
    }
    if (told_ && measure() != *told_) onValueChanged_->raise(normalizedPosition());
    // A listener may have taken the content away or destroyed this view.
    if (!content_ || isDestroyed()) return;
    rememberPosition();
    showScrollbars(*told_);
}

void ScrollRect::rememberPosition() {
    told_ = measure();
    lastPosition_ = content_->anchoredPosition();
}

/// Hidden, it hears of the end of its drag, unless it is back before the finger's next move.
void ScrollRect::onDisabled() {
    // Still active, only this component was switched off, so the drag is ended here.
    if (sceneObject().isActiveInHierarchy()) endDrag();
    stopMovement();
}

void ScrollRect::dropListeners() {
    onValueChanged_->clear();
    // The bars hold listeners that point to this view, so those are removed as well.
    for (int axis : {0, 1}) setScrollbar(axis, nullptr);
}

void ScrollRect::setScrollbar(int axis, const Ref<Scrollbar>& scrollbar) {
    ControlEvent::Listener listener(this, axis == 0 ? &ScrollRect::onHorizontalBar : &ScrollRect::onVerticalBar);
    // The old bar is let go first, so setting the same bar again doesn't make it call twice.
    if (scrollbars_[axis]) scrollbars_[axis]->onValueChanged().remove(listener);
    scrollbars_[axis] = scrollbar;
    if (scrollbar) scrollbar->onValueChanged().add(listener);
}

// The handle shows the share in view and shrinks while the content is pulled too far: 100 of 400
// gives 0.25, and with a gap of 20 it is 0.2.
void ScrollRect::showScrollbars(const Record& now) {
    Vector2 beyond = glm::abs(overhang(now));
    for (int axis : {0, 1}) {
        const Ref<Scrollbar>& bar = scrollbars_[axis];
        if (!bar || size(now.content, axis) <= 0) continue;
        bar->setSize((size(now.view, axis) - beyond[axis]) / size(now.content, axis));
        // Set quietly, because this view listens to the bar's onValueChanged itself.
        bar->setValueQuietly(normalizedPosition(axis));
    }
}

void ScrollRect::describe(ClassOf<ScrollRect>& it) {
    it.extends<Component>();
    it.field("content", &ScrollRect::content, &ScrollRect::setContent);
    // Gives the viewport as it was set, which may be none, where viewport() would fall back on the
    // view's own rectangle.
    it.field("viewport", +[](ScrollRect& self) { return self.viewport_; }, &ScrollRect::setViewport);
    it.field("horizontal", &ScrollRect::horizontal);
    it.field("vertical", &ScrollRect::vertical);
    it.field("movementType", &ScrollRect::movement);
    it.field("elasticity", &ScrollRect::elasticity);
    it.field("inertia", &ScrollRect::inertia);
    it.field("decelerationRate", &ScrollRect::decelerationRate);
    it.field("scrollSensitivity", &ScrollRect::scrollSensitivity);
    it.field(
        "horizontalScrollbar", +[](ScrollRect& self) { return self.scrollbars_[0]; },
        +[](ScrollRect& self, Ref<Scrollbar> bar) { self.setScrollbar(0, bar); });
    it.field(
        "verticalScrollbar", +[](ScrollRect& self) { return self.scrollbars_[1]; },
        +[](ScrollRect& self, Ref<Scrollbar> bar) { self.setScrollbar(1, bar); });
    it.property("velocity", &ScrollRect::velocity, &ScrollRect::setVelocity);
    it.property(
        "normalizedPosition", +[](ScrollRect& self) { return self.normalizedPosition(); },
        +[](ScrollRect& self, Vector2 position) { self.setNormalizedPosition(position); });
    it.property(
        "horizontalNormalizedPosition", +[](ScrollRect& self) { return self.normalizedPosition(0); },
        +[](ScrollRect& self, float position) { self.setNormalizedPosition(0, position); });
    it.property(
        "verticalNormalizedPosition", +[](ScrollRect& self) { return self.normalizedPosition(1); },
        +[](ScrollRect& self, float position) { self.setNormalizedPosition(1, position); });
    it.property("onValueChanged", +[](ScrollRect& self) { return self.onValueChanged_; });
    it.operation("StopMovement", &ScrollRect::stopMovement);
    it.operation("OnBeginDrag", &ScrollRect::onBeginDrag);
    it.operation("OnDrag", &ScrollRect::onDrag);
    it.operation("OnEndDrag", &ScrollRect::onEndDrag);
    it.operation("OnScroll", &ScrollRect::onScroll);
    it.holds(&ScrollRect::finger_);
    it.takeAnyNumber({"normalizedPosition", "horizontalNormalizedPosition", "verticalNormalizedPosition"});
}
DORVO_CLASS(ScrollRect);

}  // namespace dorvo
