/*
 * Passes a mesh on to partsOf and moves its bounding sphere from the object's coordinates into the
 * world.
 */
#include "engine/drawing/renderers/MeshRenderer.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

std::vector<Renderer::Part> MeshRenderer::parts(const Camera&) { return mesh_ ? partsOf(*mesh_) : std::vector<Part>(); }

std::optional<BoundingSphere> MeshRenderer::bounds() {
    // Without a mesh there is no sphere, so cameras still ask, and parts answers with an empty
    // list.
    if (!mesh_) return std::nullopt;
    return mesh_->bounds().transformed(transform().localToWorld());
}

void MeshRenderer::describe(ClassOf<MeshRenderer>& it) {
    it.extends<Renderer>();
    it.field("mesh", &MeshRenderer::mesh, &MeshRenderer::setMesh);
}
DORVO_CLASS(MeshRenderer);

}  // namespace dorvo
