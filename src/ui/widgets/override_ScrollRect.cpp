/*
 * Turns a two-finger pinch into zoom steps of a fixed factor, one a frame at most. onUpdate takes
 * the direction from the change in the fingers' distance and asks whether the limits allow a step.
 * ZoomAtPositon1 then puts the pivot under the point and scales about it, while ZoomAtPositon
 * works by matrix and leaves the pivot alone.
 */
#include "ui/widgets/override_ScrollRect.h"

#include <glm/ext/matrix_transform.hpp>

#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"

namespace dorvo {
namespace {

// The two nearly cancel each other: 1.035 * 0.966 is about 0.9998.
constexpr float growingStep = 1.035f, shrinkingStep = 0.966f;
constexpr float smallestSide = 670;  // one more step, and it still fills the crop frame

Vector2 sizeOf(const RectTransform& rectangle) { return {rectangle.rect().width, rectangle.rect().height}; }

}  // namespace

void override_ScrollRect::onUpdate() {
    const std::vector<Touch>& touches = Input::touches();
    if (touches.size() != 2 || !content()) return;
    const Touch &a = touches[0], &b = touches[1];
    if (a.phase != Touch::Phase::moved || b.phase != Touch::Phase::moved) return;
    Vector2 lastA = a.position - a.delta, lastB = b.position - b.delta;
    // The mean of the four points lies halfway between the fingers' old and new midpoints.
    Vector2 centre = (a.position + b.position + lastA + lastB) / 4.0f;
    // Only the sign matters: fingers now 200 apart that were 190 apart give 10, and one growing
    // step.
    float growth = glm::distance(a.position, b.position) - glm::distance(lastA, lastB);
    if (growth > 0 && mayGrow())
        ZoomAtPositon1(centre, growingStep);
    else if (growth < 0 && mayShrink())
        ZoomAtPositon1(centre, shrinkingStep);
}

bool override_ScrollRect::mayGrow() const {
    Vector3 scale = content()->localScale();
    // At a scale of 2.95 and a MaxScale of 3 one more step is taken, to about 3.05.
    return scale.x < MaxScale || scale.y < MaxScale;
}

bool override_ScrollRect::mayShrink() const {
    // The size as scaled is what counts: 1000 wide at 0.7 is 700 and may shrink to about 676, then
    // to about 653, where it stops.
    Vector2 scale(content()->localScale()), size = sizeOf(*content()) * scale;
    return (scale.x > MinScale || scale.y > MinScale) && size.x > smallestSide && size.y > smallestSide;
}

void override_ScrollRect::ZoomAtPositon1(Vector2 point, float factor) {
    float scale = content()->localScale().x * factor;
    // Comes before the scaling, which leaves the pivot in place and so the point under the fingers
    // too.
    setPiovt(point);
    content()->setLocalScale({scale, scale, 1});  // the late pass brings it back inside its bounds
}

/// Moves the content's pivot under a point of the screen. The content stays where it is.
void override_ScrollRect::setPiovt(Vector2 point) {
    RectTransform& zoomed = *content();
    const Canvas* canvas = sceneObject().getAbove<Canvas>();
    std::optional<Vector2> local = zoomed.toLocalPoint(point, canvas ? canvas->root().camera().get() : nullptr);
    Vector2 size = sizeOf(zoomed);
    // A side of 0 can't be divided by below, so the pivot stays as it is.
    if (!local || size.x == 0 || size.y == 0) return;
    // Taken before the pivot changes, because local points are measured from the pivot.
    Vector3 place = zoomed.toWorld(Vector3(*local, 0));
    // For a width of 200, a pivot of 0.5 and a local x of 50, the new pivot is 0.75. Setting the
    // position afterwards keeps the content from jumping.
    zoomed.setPivot(zoomed.pivot() + *local / size);
    zoomed.setPosition(place);
}

void override_ScrollRect::ZoomAtPositon(RectTransform& rectangle, Vector2 point, float factor) {
    Vector3 centre(point - rectangle.anchoredPosition(), 0);
    // Read from the last factor back: the centre is moved to the origin, the scale is applied
    // there, and the centre is moved back, so it stays fixed.
    Matrix zoomed = glm::translate(rectangle.localToWorld(), centre);
    zoomed = glm::translate(glm::scale(zoomed, Vector3(factor, factor, 1)), -centre);
    rectangle.setLocalScale({zoomed[0][0], zoomed[1][1], zoomed[2][2]});
    rectangle.setPosition(Vector3(zoomed[3]));
}

void override_ScrollRect::describe(ClassOf<override_ScrollRect>& it) {
    it.extends<PinchScrollRect>();
    it.field("MinScale", &override_ScrollRect::MinScale);
    it.field("MaxScale", &override_ScrollRect::MaxScale);
    it.field("ScaleSpeed", &override_ScrollRect::ScaleSpeed);
    it.operation("setScaleParameter", &override_ScrollRect::setScaleParameter);
}
DORVO_CLASS(override_ScrollRect);

}  // namespace dorvo
