#pragma once
#include "engine/drawing/Mesh.h"
#include "engine/physics/Collider.h"
#include "engine/physics/FacetTree.h"

namespace dorvo {

/// The triangles of a mesh, for land and buildings. They stop from both sides, and it has no inside: what lies within a
/// closed mesh doesn't touch it.
class MeshCollider : public Collider {
public:
    static void describe(ClassOf<MeshCollider>& it);

    /// Without one it takes the mesh that its object shows.
    Ref<Mesh> sharedMesh;

    std::optional<Hit> cast(const Ray& ray) const override;
    Shape shape() const override;
    bool fillsShape() const override { return false; }
    std::optional<Overlap> overlapOf(const Shape& other) const override;
    /// As they stand in the world now.
    std::vector<Facet> triangles() const;

private:
    const FacetTree& tree() const;
    Matrix meshToWorld() const;

    mutable FacetTree tree_;
    mutable std::uint64_t treeAsOf_ = 0;  // the version of the mesh that it was made from
};

}  // namespace dorvo
