#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

class SkinnedMeshRenderer;

/// What the `SkinnedMeshCombiner` last made on this character. The next time it uses that again or removes it.
class SkinnedMeshManifest : public Component {
public:
    static void describe(ClassOf<SkinnedMeshManifest>& it);

    Ref<SkinnedMeshRenderer> MeshRenderer() const { return MeshRenderers.empty() ? nullptr : MeshRenderers.front(); }

    std::vector<Ref<SkinnedMeshRenderer>> MeshRenderers;
    std::vector<Ref<Transform>> AdditionalBoneGroups;
    std::int32_t VertexCount = 0, TriangleCount = 0;
};

}  // namespace dorvo
