/*
 * Turns a list of points into a flat band of triangles, separately for each camera. At every call
 * parts has bandFor compute a fresh band, keeps it under the camera's address and hands out a
 * pointer to it. An unchanged band leaves the kept mesh untouched.
 */
#include "engine/drawing/renderers/LineRenderer.h"

#include <glm/geometric.hpp>

#include "engine/object/ClassOf.h"

namespace dorvo {

Vector3& LineRenderer::pointAt(std::int32_t index) {
    if (index < 0 || index >= pointCount()) throw ArgumentError("the line has no point " + std::to_string(index));
    return points_[index];
}

VertexList LineRenderer::bandFor(const Camera& camera) const {
    std::vector<Vector3> points = points_;
    if (!inWorld)
        for (Vector3& point : points) point = transform().toWorld(point);
    VertexList band;
    // Fewer than two points give an empty band, which also keeps the division by size minus one
    // away from zero.
    for (std::size_t i = 0; i < points.size() && points.size() > 1; ++i) {
        // Runs from the previous point to the next, so that a corner is cut across evenly; an end
        // point stands in for its missing neighbour.
        Vector3 along = points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0];
        Vector3 sight = camera.orthographic ? camera.transform().forward() : points[i] - camera.transform().position();
        Vector3 across = glm::cross(along, sight);
        float length = glm::length(across), part = float(i) / (points.size() - 1);
        // Half the width goes to each side: with widths 1 and 3, the middle of three points has
        // part 0.5, width 2 and an offset of 1. A zero length can't be scaled, so the band narrows
        // to nothing there.
        if (length > 0) across *= (startWidth + (endWidth - startWidth) * part) / 2 / length;
        auto mix = [&](float Color::* channel) {
            return startColor.*channel + (endColor.*channel - startColor.*channel) * part;
        };
        Color32 color(Color{mix(&Color::r), mix(&Color::g), mix(&Color::b), mix(&Color::a)});
        std::uint32_t left = band.add({points[i] + across, color, {part, 1}});
        std::uint32_t right = band.add({points[i] - across, color, {part, 0}});
        if (i == 0) continue;
        // Each point adds two vertices, so left - 2 and right - 2 are those of the point before.
        band.addTriangle(left - 2, left, right);
        band.addTriangle(right, right - 2, left - 2);
    }
    return band;
}

std::vector<Renderer::Part> LineRenderer::parts(const Camera& camera) {
    // Bands of cameras that no longer run are dropped only when a new camera turns up.
    if (!bands_.contains(&camera)) {
        std::vector<Ref<Camera>> running = Camera::all();
        std::erase_if(bands_,
                      [&](const auto& band) { return std::count(running.begin(), running.end(), band.first) == 0; });
    }
    VertexList& mesh = bands_[&camera];
    // Comparing vertices is enough, as the triangles follow from the number of points.
    if (VertexList band = bandFor(camera); band.vertices != mesh.vertices) {
        mesh = std::move(band);
        mesh.changed();
    }
    Ref<Material> material = sharedMaterial() ? sharedMaterial() : Material::plain();
    return {{&mesh, material, material->texture("_MainTex"), nullptr, true}};
}

void LineRenderer::describe(ClassOf<LineRenderer>& it) {
    it.extends<Renderer>();
    it.field("positions", &LineRenderer::points, &LineRenderer::setPoints);
    it.property("positionCount", &LineRenderer::pointCount, &LineRenderer::setPointCount);
    it.field("startWidth", &LineRenderer::startWidth);
    it.field("endWidth", &LineRenderer::endWidth);
    it.field("startColor", &LineRenderer::startColor);
    it.field("endColor", &LineRenderer::endColor);
    it.field("useWorldSpace", &LineRenderer::inWorld);
    it.operation(
        "SetPosition", +[](LineRenderer& self, std::int32_t index, Vector3 point) { self.pointAt(index) = point; });
    it.operation("GetPosition", +[](LineRenderer& self, std::int32_t index) { return self.pointAt(index); });
}
DORVO_CLASS(LineRenderer);

}  // namespace dorvo
