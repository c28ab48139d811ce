#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "engine/object/Math.h"

namespace dorvo {

struct Vertex {
    Vector3 position{0};
    Color32 color;
    /// Its place in the texture, from (0, 0) at the bottom left to (1, 1).
    Vector2 uv{0};
    bool operator==(const Vertex&) const = default;
};

/// Corners, and the triangles between them. Plain data.
class VertexList {
public:
    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;  // three make a triangle

    /// For shaders that ask: one for each vertex, or none. Lightmaps lie on the second texture coordinates; a mesh that
    /// has none answers its first.
    std::vector<Vector3> normals;
    std::vector<Vector4> tangents;  // along u; w is 1 or -1, for the side on which v lies
    std::vector<Vector2> secondUvs;
    Vector3 normal(std::size_t index) const { return index < normals.size() ? normals[index] : Vector3(0, 0, -1); }
    Vector2 secondUv(std::size_t index) const {
        return index < secondUvs.size() ? secondUvs[index] : vertices[index].uv;
    }

    /// Another number for each state of any list that is drawn: whoever has filled one says so.
    std::uint64_t version = 0;
    void changed();

    void clear() { vertices.clear(), indices.clear(), normals.clear(), tangents.clear(), secondUvs.clear(); }
    std::uint32_t add(const Vertex& vertex) {
        vertices.push_back(vertex);
        return static_cast<std::uint32_t>(vertices.size() - 1);
    }
    void addTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c) { indices.insert(indices.end(), {a, b, c}); }
    /// The vertices of another list, without its triangles, and answers the index of the first. Where only one of the
    /// two has normals, tangents or second coordinates, the other's vertices get zeros.
    std::uint32_t append(const VertexList& other);
    /// Four corners around their two triangles.
    void addQuad(const std::array<Vertex, 4>& corners);
    /// An upright rectangle of one colour.
    void addRect(const Rect& rect, Color32 color, const Rect& uv = {0, 0, 1, 1});

    /// A white rectangle from -1 to 1.
    static const VertexList& wholeView();
};

}  // namespace dorvo
