/*
 * Turns anchors, pivot, size delta and anchored position into a rectangle placed relative to that
 * of the parent. The setters store their value and call changed(); settlePosition() later works
 * out rect_ and position_ when a reader such as rect() asks for them. What alters the anchors or
 * the size goes through change(), which also marks the object for the layout pass. Screen points
 * travel the other way, as a ray brought into local coordinates and cut with the plane z = 0.
 * While fit() imposes a foreign placement, own_ keeps the original until beforeNewParent() puts it
 * back.
 */
#include "engine/scene/RectTransform.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/matrix.hpp>
#include <limits>

#include "engine/drawing/Camera.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/layout/LayoutPass.h"

namespace dorvo {

// Asking the parent for rect() settles it first, so the rectangles above are current before this
// one is worked out. A plain transform as parent, or none, gives a default rectangle.
Rect RectTransform::parentRect() const {
    auto* above = dynamic_cast<const RectTransform*>(parent_);
    return above ? above->rect() : Rect{};
}

void RectTransform::settlePosition() const {
    Rect outer = parentRect();
    Vector2 outerSize(outer.width, outer.height);
    // With a parent of 200 by 100 around its centre, anchors (0, 0) and (1, 1), a size delta of
    // (-20, -20) and a pivot of 0.5, the size is 180 by 80, rect_ starts at (-90, -40), and the
    // position is the anchored position itself.
    Vector2 size = sizeDelta_ + (anchorMax_ - anchorMin_) * outerSize;
    rect_ = {-pivot_.x * size.x, -pivot_.y * size.y, size.x, size.y};
    Vector2 anchor = anchorMin_ + (anchorMax_ - anchorMin_) * pivot_;
    position_ = Vector3(Vector2(outer.x, outer.y) + anchor * outerSize + anchored_, depth_);
}

Rect RectTransform::rect() const {
    settle();
    return rect_;
}

/// Layouts notice a new size, not a new place.
void RectTransform::change(Vector2& place, Vector2 value) {
    // Writing the same value again leaves here, so it neither marks the layout nor calls
    // changed().
    if (place == value) return;
    place = value;
    LayoutPass::mark(*this);
    changed();
}

void RectTransform::onEnabled() { LayoutPass::mark(*this); }
void RectTransform::onDisabled() { LayoutPass::mark(*this); }

void RectTransform::setAnchorMin(Vector2 anchor) { change(anchorMin_, finite(anchor, "an anchor")); }
void RectTransform::setAnchorMax(Vector2 anchor) { change(anchorMax_, finite(anchor, "an anchor")); }
// The pivot has no part in the size that settlePosition() computes, so this bypasses change() and
// marks no layout.
void RectTransform::setPivot(Vector2 pivot) { pivot_ = finite(pivot, "a pivot"), changed(); }
void RectTransform::setAnchoredPosition(Vector2 position) { anchored_ = finite(position, "a position"), changed(); }
void RectTransform::setAnchoredPosition3D(Vector3 position) {
    depth_ = finite(position, "a position").z;
    setAnchoredPosition(Vector2(position));
}
void RectTransform::setSizeDelta(Vector2 size) { change(sizeDelta_, finite(size, "a size")); }

Vector2 RectTransform::offsetMin() const { return anchored_ - sizeDelta_ * pivot_; }
Vector2 RectTransform::offsetMax() const { return anchored_ + sizeDelta_ * (Vector2(1) - pivot_); }
void RectTransform::setOffsetMin(Vector2 offset) {
    Vector2 moved = finite(offset, "an offset") - offsetMin();
    // The opposite corner has to stay put, so the pivot takes just its share of the move. With a
    // pivot of 0.5, anchored at 0 and a size delta of 100, moving the offset from -50 to -30 gives
    // 10 and 80; the upper offset remains 50.
    anchored_ += moved * (Vector2(1) - pivot_);
    change(sizeDelta_, sizeDelta_ - moved);
}
void RectTransform::setOffsetMax(Vector2 offset) {
    Vector2 moved = finite(offset, "an offset") - offsetMax();
    anchored_ += moved * pivot_;
    change(sizeDelta_, sizeDelta_ + moved);
}

void RectTransform::setSize(int axis, float size) {
    if (axis != 0 && axis != 1) throw ArgumentError("a rectangle has the axes 0 and 1, not " + std::to_string(axis));
    Rect outer = parentRect();
    Vector2 delta = sizeDelta_;
    // Solves the size formula of settlePosition() for the delta: a width of 150 with anchors 0 and
    // 1 in a parent 200 wide needs -50.
    delta[axis] = size - (anchorMax_[axis] - anchorMin_[axis]) * (axis == 0 ? outer.width : outer.height);
    setSizeDelta(delta);
}

void RectTransform::setInset(Edge edge, float inset, float size) {
    int axis = edge == Edge::top || edge == Edge::bottom;
    bool far = edge == Edge::top || edge == Edge::right;
    Vector2 low = anchorMin_, high = anchorMax_, delta = sizeDelta_, place = anchored_;
    low[axis] = high[axis] = far;
    delta[axis] = size;
    // The anchored position is measured to the pivot, not to the edge. On the right edge, an inset
    // of 10, a size of 40 and a pivot of 0.5 give -10 - 20 = -30, so the right side ends up at
    // -10.
    place[axis] = far ? -inset - size * (1 - pivot_[axis]) : inset + size * pivot_[axis];
    if (place != anchored_) setAnchoredPosition(place);
    change(anchorMin_, low);
    change(anchorMax_, high);
    change(sizeDelta_, delta);
}

void RectTransform::place(const Placement& placement) {
    // These direct writes bypass changed(); setAnchoredPosition3D() below calls it whatever the
    // value, which covers them too.
    anchorMin_ = placement.anchorMin, anchorMax_ = placement.anchorMax, pivot_ = placement.pivot;
    setSizeDelta(placement.sizeDelta);
    setAnchoredPosition3D(placement.anchored);
    setLocalRotation(placement.rotation);
    setLocalScale(placement.scale);
}

void RectTransform::fit(Vector2 size, Vector3 worldPosition, Quaternion worldRotation, Vector3 scale) {
    // Saved on the first fit alone: a later one would otherwise overwrite the original with the
    // fitted placement.
    if (!own_)
        own_ = std::make_unique<Placement>(
            Placement{anchorMin_, anchorMax_, pivot_, sizeDelta_, anchoredPosition3D(), localRotation(), localScale()});
    place({Vector2(0), Vector2(0), Vector2(0.5f), size, Vector3(0), Quaternion(1, 0, 0, 0), scale});
    setRotation(worldRotation);
    setPosition(worldPosition);
}
void RectTransform::beforeNewParent() {
    // Moving it out empties own_, so the placement is restored once and the next fit saves afresh.
    if (std::unique_ptr<Placement> own = std::move(own_)) place(*own);
}

void RectTransform::setLocalPosition(Vector3 position) {
    settle();
    // The anchors stay as they are and the anchored position takes up the difference, which is
    // right only against a settled position_.
    anchored_ += Vector2(finite(position, "a position")) - Vector2(position_);
    depth_ = position.z;
    changed();
}

std::array<Vector3, 4> RectTransform::localCorners() const {
    Rect r = rect();
    return {Vector3(r.x, r.y, 0), Vector3(r.x, r.top(), 0), Vector3(r.right(), r.top(), 0), Vector3(r.right(), r.y, 0)};
}
std::array<Vector3, 4> RectTransform::worldCorners() const {
    std::array<Vector3, 4> corners = localCorners();
    for (Vector3& corner : corners) corner = toWorld(corner);
    return corners;
}

std::optional<Vector2> RectTransform::toLocalPoint(Vector2 point, const Camera* camera) const {
    Ray ray = camera ? camera->screenToRay(point) : Ray{{point, 0}, {0, 0, 1}};
    Matrix toHere = glm::inverse(localToWorld());
    Vector3 origin(toHere * Vector4(ray.origin, 1)), direction(toHere * Vector4(ray.direction, 0));
    float distance = -origin.z / direction.z;  // not finite along the plane, nor when that is flattened to nothing
    // Without a camera the ray starts at z = 0 and the plane may lie on either side, so a negative
    // distance counts; with one, it would lie behind the ray's start.
    if (!std::isfinite(distance) || (camera && distance < 0)) return std::nullopt;
    return Vector2(origin + direction * distance);
}

std::optional<Vector3> RectTransform::toWorldPoint(Vector2 point, const Camera* camera) const {
    std::optional<Vector2> local = toLocalPoint(point, camera);
    if (!local) return std::nullopt;
    return toWorld(Vector3(*local, 0));
}

bool RectTransform::contains(Vector2 point, const Camera* camera) const {
    std::optional<Vector2> hit = toLocalPoint(point, camera);
    return hit && rect().contains(*hit);
}

std::array<Vector3, 2> RectTransform::boundsOf(const RectTransform& other) const {
    constexpr float far = std::numeric_limits<float>::max();
    std::array<Vector3, 2> bounds{Vector3(far), Vector3(-far)};
    other.sceneObject().visit([&](const SceneObject& object) {
        // An object's own corners are taken in before its activity is looked at, so an inactive
        // one still counts.
        if (Ref<RectTransform> rect = object.rectTransform())
            for (Vector3 corner : rect->localCorners()) {
                corner = Vector3(rect->matrixTo(*this) * Vector4(corner, 1));
                bounds = {glm::min(bounds[0], corner), glm::max(bounds[1], corner)};
            }
        return object.isActiveInHierarchy();
    });
    return bounds;
}

void RectTransform::describe(ClassOf<RectTransform>& it) {
    it.extends<Transform>();
    it.field("anchorMin", &RectTransform::anchorMin, &RectTransform::setAnchorMin);
    it.field("anchorMax", &RectTransform::anchorMax, &RectTransform::setAnchorMax);
    it.field("pivot", &RectTransform::pivot, &RectTransform::setPivot);
    it.field("sizeDelta", &RectTransform::sizeDelta, &RectTransform::setSizeDelta);
    it.field("anchoredPosition3D", &RectTransform::anchoredPosition3D, &RectTransform::setAnchoredPosition3D);
    it.field("anchoredPosition", &RectTransform::anchoredPosition, &RectTransform::setAnchoredPosition);
    it.property("offsetMin", &RectTransform::offsetMin, &RectTransform::setOffsetMin);
    it.property("offsetMax", &RectTransform::offsetMax, &RectTransform::setOffsetMax);
    it.property("rect", &RectTransform::rect);
    it.operation("SetSizeWithCurrentAnchors", &RectTransform::setSize);
    it.operation("SetInsetAndSizeFromParentEdge", &RectTransform::setInset);
    using Seen = std::optional<Ref<Camera>>;  // none where the canvas covers the screen by itself
    it.operation(
        "ContainsScreenPoint", +[](RectTransform& self, Vector2 point, Seen camera) {
            return self.contains(point, camera.value_or(nullptr).get());
        });
    it.operation(
        "ScreenPointToWorldPoint", +[](RectTransform& self, Vector2 point, Seen camera) {
            return self.toWorldPoint(point, camera.value_or(nullptr).get());
        });
    it.operation(
        "ScreenPointToLocalPoint", +[](RectTransform& self, Vector2 point, Seen camera) {
            return self.toLocalPoint(point, camera.value_or(nullptr).get());
        });
    it.operation("RebuildLayout", +[](RectTransform& self) { LayoutPass::runNow(self); });
}
DORVO_CLASS(RectTransform);

}  // namespace dorvo
