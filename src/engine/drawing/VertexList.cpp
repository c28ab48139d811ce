/*
 * Builds the corner and index lists of meshes. Adding to a list doesn't touch its version; whoever
 * fills one calls changed() when it is complete. Rectangles go through addQuad(), which relies on
 * corners given in order around the edge.
 */
#include "engine/drawing/VertexList.h"

#include "engine/drawing/Version.h"

namespace dorvo {

void VertexList::changed() { version = nextVersion(); }

const VertexList& VertexList::wholeView() {
    // Filled once and then constant, so its version stays the same and steps that use it compare
    // equal from frame to frame.
    static const VertexList whole = [] {
        VertexList list;
        list.addRect({-1, -1, 2, 2}, {});
        list.changed();
        return list;
    }();
    return whole;
}

std::uint32_t VertexList::append(const VertexList& other) {
    // Both counts are taken before the first join, which already lengthens the vertices. With 4
    // own vertices without normals and 3 others with them, the normals become 4 zeros and then the
    // 3. The caller has to add the returned 4 to the other list's indices.
    const std::size_t first = vertices.size(), total = first + other.vertices.size();
    auto join = [&](auto& own, const auto& more) {
        if (own.empty() && more.empty()) return;
        own.resize(first);
        own.insert(own.end(), more.begin(), more.end());
        own.resize(total);
    };
    join(vertices, other.vertices), join(normals, other.normals);
    join(tangents, other.tangents), join(secondUvs, other.secondUvs);
    return static_cast<std::uint32_t>(first);
}

void VertexList::addQuad(const std::array<Vertex, 4>& corners) {
    auto first = static_cast<std::uint32_t>(vertices.size());
    vertices.insert(vertices.end(), corners.begin(), corners.end());
    // Both triangles share the diagonal from the first corner to the third: from 4 on, the indices
    // are 4, 5, 6 and 6, 7, 4.
    indices.insert(indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

void VertexList::addRect(const Rect& rect, Color32 color, const Rect& uv) {
    addQuad({Vertex{{rect.x, rect.y, 0}, color, {uv.x, uv.y}}, Vertex{{rect.x, rect.top(), 0}, color, {uv.x, uv.top()}},
             Vertex{{rect.right(), rect.top(), 0}, color, {uv.right(), uv.top()}},
             Vertex{{rect.right(), rect.y, 0}, color, {uv.right(), uv.y}}});
}

}  // namespace dorvo
