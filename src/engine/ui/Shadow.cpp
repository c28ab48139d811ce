/*
 * Puts shifted copies of a graphic's mesh, all in one colour, before the graphic's own triangles.
 * The setters mark the graphic's vertices dirty, so that its mesh is built again with the new
 * values.
 */
#include "engine/ui/Shadow.h"

#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Graphic.h"

namespace dorvo {

void Shadow::setColor(Color color) { color_ = finite(color, "effectColor"), redraw(); }
void Shadow::setDistance(Vector2 distance) { distance_ = finite(distance, "effectDistance"), redraw(); }
void Shadow::setUsesGraphicAlpha(bool uses) { usesGraphicAlpha_ = uses, redraw(); }

void Shadow::redraw() const {
    if (Ref<SceneObject> object = owner())
        if (auto* graphic = object->get<Graphic>()) graphic->markVerticesDirty();
}

void Shadow::addCopies(VertexList& mesh, const std::vector<Vector2>& offsets) const {
    // Taken before the loop, because the list grows in it and a second offset must not copy the
    // first copy.
    std::vector<Vertex> vertices = mesh.vertices;
    std::vector<std::uint32_t> indices;
    for (Vector2 offset : offsets) {
        auto first = static_cast<std::uint32_t>(mesh.vertices.size());
        for (Vertex vertex : vertices) {
            vertex.position += Vector3(offset, 0);
            Color32 color = color_;
            // Alpha 128 on a vertex of alpha 128 gives 128 * 128 / 255 = 64.
            if (usesGraphicAlpha_) color.a = static_cast<std::uint8_t>(color.a * vertex.color.a / 255);
            vertex.color = color;
            mesh.vertices.push_back(vertex);
        }
        // With 4 vertices and two offsets, first is 4, then 8. The mesh's own indices stay
        // untouched until the loop is over.
        for (std::uint32_t index : mesh.indices) indices.push_back(first + index);
    }
    mesh.indices.insert(mesh.indices.begin(), indices.begin(), indices.end());
}

void Shadow::describe(ClassOf<Shadow>& it) {
    it.extends<Component>();
    it.field("effectColor", &Shadow::color, &Shadow::setColor);
    it.field("effectDistance", &Shadow::distance, &Shadow::setDistance);
    it.field("useGraphicAlpha", &Shadow::usesGraphicAlpha, &Shadow::setUsesGraphicAlpha);
}
DORVO_CLASS(Shadow);

}  // namespace dorvo
