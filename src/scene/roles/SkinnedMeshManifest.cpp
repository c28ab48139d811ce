/*
 * Shows scripts what the last combining left on a character: its renderers, its added bone groups,
 * and the vertices and triangles summed over the renderers.
 */
#include "scene/roles/SkinnedMeshManifest.h"

namespace dorvo {

void SkinnedMeshManifest::describe(ClassOf<SkinnedMeshManifest>& it) {
    it.extends<Component>();
    it.field("MeshRenderers", &SkinnedMeshManifest::MeshRenderers);
    it.field("AdditionalBoneGroups", &SkinnedMeshManifest::AdditionalBoneGroups);
    it.field("VertexCount", &SkinnedMeshManifest::VertexCount);
    it.field("TriangleCount", &SkinnedMeshManifest::TriangleCount);
    it.property("MeshRenderer", &SkinnedMeshManifest::MeshRenderer);
}
DORVO_CLASS(SkinnedMeshManifest);

}  // namespace dorvo
