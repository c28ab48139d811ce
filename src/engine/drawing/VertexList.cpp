#include "engine/drawing/VertexList.h"

namespace dorvo {

void VertexList::changed() {
    static std::uint64_t last = 0;
    version = ++last;
}

void VertexList::addQuad(const std::array<Vertex, 4>& corners) {
    auto first = static_cast<std::uint32_t>(vertices.size());
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    indices.insert(indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

void VertexList::addRect(const Rect& rect, Color32 color, const Rect& uv) {
    addQuad({Vertex{{rect.x, rect.y, 0}, color, {uv.x, uv.y}}, Vertex{{rect.x, rect.top(), 0}, color, {uv.x, uv.top()}},
             Vertex{{rect.right(), rect.top(), 0}, color, {uv.right(), uv.top()}},
             Vertex{{rect.right(), rect.y, 0}, color, {uv.right(), uv.y}}});
}

}  // namespace dorvo
