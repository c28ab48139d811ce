/*
 * Draws a rectangle with a hole over a target and lets presses through there. refresh measures the
 * target in this layer's own space, when it is set and at each late update, and asks for a redraw
 * only if the bounds changed. buildMesh works from those stored bounds, whereas isHit asks the
 * target itself.
 */
#include "ui/widgets/overlays/HighlightMask.h"

namespace dorvo {
namespace {

/// Clockwise from the top left.
void addCorners(VertexList& mesh, Vector2 min, Vector2 max, Color32 color) {
    for (Vector2 corner : {Vector2(min.x, max.y), max, Vector2(max.x, min.y), min}) mesh.add({{corner, 0}, color});
}

}  // namespace

void HighlightMask::SetTarget(const Ref<RectTransform>& target) {
    target_ = target;
    refresh();
}

bool HighlightMask::isHit(Vector2 screenPoint, const Camera* camera) const {
    return !target_ || !target_->contains(screenPoint, camera);
}

void HighlightMask::refresh() {
    const Corners hole = target_ ? rectTransform().boundsOf(*target_) : Corners{Vector3(0), Vector3(0)};
    if (std::exchange(hole_, hole) != hole) markAllDirty();
}

void HighlightMask::buildMesh(VertexList& mesh) {
    // Two zero corners stand for no hole, and the plain graphic is drawn.
    if (hole_[0] == Vector3(0) && hole_[1] == Vector3(0)) return MaskableGraphic::buildMesh(mesh);
    const Rect rect = rectTransform().rect();
    const Vector2 min(rect.x, rect.y), max = min + Vector2(rect.width, rect.height);
    addCorners(mesh, min, max, color());
    // A hole that reached over the edge would fold the frame over itself.
    addCorners(mesh, glm::clamp(Vector2(hole_[0]), min, max), glm::clamp(Vector2(hole_[1]), min, max), color());
    // Vertices 0 to 3 are the outer corners and 4 to 7 those of the hole, so the outer ones must
    // be added first. Side 0 gives the triangles 4, 0, 1 and 4, 1, 5; the modulo joins side 3 to
    // corner 0 again.
    for (std::uint32_t side = 0; side < 4; ++side) {
        const std::uint32_t next = (side + 1) % 4;
        mesh.addTriangle(4 + side, side, next);
        mesh.addTriangle(4 + side, next, 4 + next);
    }
}

void HighlightMask::describe(ClassOf<HighlightMask>& it) {
    it.extends<MaskableGraphic>();
    it.field("_target", &HighlightMask::target_);
    it.operation("SetTarget", &HighlightMask::SetTarget);
}
DORVO_CLASS(HighlightMask);

}  // namespace dorvo
