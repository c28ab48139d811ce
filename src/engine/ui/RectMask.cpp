/*
 * Tells what a rectangular mask leaves to be seen and hit, and which running mask further up clips
 * it in turn. Areas are compared in the coordinates of the canvas root, as the mask and what lies
 * below it each have a transform of their own.
 */
#include "engine/ui/RectMask.h"

#include <cmath>
#include <glm/common.hpp>

#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"

namespace dorvo {
namespace {

/// The lowest and the highest corner of the upright box around an area.
std::pair<Vector2, Vector2> boxAround(Rect area, const Matrix& placed) {
    // Starting from the infinities, the first corner replaces both bounds. After a rotation any of
    // the four may be the outermost.
    Vector2 lowest(INFINITY), highest(-INFINITY);
    for (float x : {area.x, area.right()})
        for (float y : {area.y, area.top()}) {
            Vector2 corner(placed * Vector4(x, y, 0, 1));
            lowest = glm::min(lowest, corner), highest = glm::max(highest, corner);
        }
    return {lowest, highest};
}

}  // namespace

/// A mask that is turned clips to the upright box around it, so both are measured on the canvas.
bool RectMask::hides(Rect area, const Transform& below) const {
    const Canvas* canvas = sceneObject().getAbove<Canvas>();
    if (!canvas) return false;
    const Transform& ground = canvas->root().transform();
    auto [low, high] = boxAround(area, below.matrixTo(ground));
    auto [from, to] = boxAround(sceneObject().rectTransform()->rect(), transform().matrixTo(ground));
    // Boxes that merely touch don't count as hidden.
    return high.x < from.x || low.x > to.x || high.y < from.y || low.y > to.y;
}

bool RectMask::isHit(Vector2 screenPoint, const Camera* camera) const {
    Ref<RectTransform> rect = sceneObject().rectTransform();
    return !rect || rect->contains(screenPoint, camera);
}

const RectMask* RectMask::above() const {
    const SceneObject* at = &sceneObject();
    while (true) {
        const Canvas* canvas = at->get<Canvas>();
        // Checked before stepping up, so a canvas with its own sorting on the mask's own object
        // ends the search, while a mask beside such a canvas on a parent is still found.
        if (canvas && canvas->isRunning() && canvas->overridesSorting()) return nullptr;
        Ref<Transform> parent = at->transform().parent();
        if (!parent) return nullptr;
        at = &parent->sceneObject();
        if (const RectMask* mask = at->get<RectMask>(); mask && mask->isRunning()) return mask;
    }
}

void RectMask::describe(ClassOf<RectMask>& it) {
    it.extends<Component>();
    it.needs<RectTransform>();
}
DORVO_CLASS(RectMask);

}  // namespace dorvo
