#pragma once
#include <functional>

#include "engine/assets/Asset.h"
#include "engine/drawing/Frustum.h"
#include "engine/drawing/VertexList.h"

namespace dorvo {

/// The triangles of one material.
struct SubMesh {
    std::vector<std::uint32_t> indices;  // counted from the base vertex
    std::uint32_t baseVertex = 0;
};

/// The bones that move a vertex, and how much each has to say.
struct BoneWeight {
    std::array<std::uint32_t, 4> bones{};
    std::array<float, 4> weights{};
    bool operator==(const BoneWeight&) const = default;
};

/// How a mesh hangs on its bones.
struct Skin {
    std::vector<BoneWeight> weights;   // one for each vertex
    std::vector<glm::mat4> bindPoses;  // one for each bone: from the mesh to that bone, as both stood at rest
};

/// Another form of a mesh, such as a smile: how far each vertex moves.
struct BlendShape {
    std::string name;
    std::vector<Vector3> offsets;
};

/// Triangles that renderers share.
class Mesh : public Asset {
public:
    static void describe(ClassOf<Mesh>& it);

    /// A white floor of 10 by 10 units around its origin.
    static Ref<Mesh> plane();

    struct Instance {
        Ref<Mesh> mesh;
        std::size_t subMesh;
    };
    /// Each instance becomes a sub-mesh, where it stands, and brings all bones of its mesh behind those before it.
    static Ref<Mesh> combine(const std::vector<Instance>& instances);

    /// With the triangles of all sub-meshes.
    const VertexList& geometry() const { return geometry_; }
    std::size_t vertexCount() const { return geometry_.vertices.size(); }
    /// As one sub-mesh.
    void setGeometry(VertexList geometry);
    /// The list's own triangles don't count. A corner that it lacks fails with an `ArgumentError`.
    void setGeometry(VertexList vertices, std::vector<SubMesh> subMeshes);
    /// Lets a function change the vertices and their normals, but not how many there are.
    void reshape(const std::function<void(VertexList&)>& change);
    /// Takes over the geometry of another, without its skin and blend shapes. It costs only what has changed.
    void copyGeometry(const Mesh& other);

    const std::vector<SubMesh>& subMeshes() const { return subMeshes_; }
    /// A sub-mesh as it is drawn, with its own vertices only.
    const VertexList& piece(std::size_t subMesh) const;
    /// Around all its vertices.
    const BoundingSphere& bounds() const;

    const Skin& skin() const { return skin_; }
    void setSkin(Skin skin);
    const std::vector<BlendShape>& blendShapes() const { return blendShapes_; }
    void setBlendShapes(std::vector<BlendShape> shapes);

private:
    struct Piece {
        VertexList list;
        std::vector<std::uint32_t> origins;  // of its vertices in the whole
        std::uint64_t asOf = 0;
    };
    void cutPieces() const;

    VertexList geometry_;
    std::vector<SubMesh> subMeshes_;
    std::uint64_t trianglesAsOf_ = 0;  // the version with which they came
    Skin skin_;
    std::vector<BlendShape> blendShapes_;
    // Worked out when they are asked for.
    mutable std::vector<Piece> pieces_;
    mutable BoundingSphere bounds_;
    mutable std::uint64_t boundsAsOf_ = 0;
};

}  // namespace dorvo
