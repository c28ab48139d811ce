#pragma once
#include <vector>

#include "engine/object/ClassOf.h"

namespace dorvo {

class SceneObject;
class SkinnedMeshData;
class SkinnedMeshManifest;

enum class SkinnedMeshCombineMode {
    Invalid = -1,
    SingleRenderer,           ///< one mesh, with one sub-mesh for each material and each bone once
    MultipleRenderers,        ///< each part as it is, on a renderer of its own
    SingleRendererEngineImpl  ///< one mesh, with all sub-meshes and bones of the parts behind each other
};

/// Dresses a character: puts parts on the skeleton below its root, in place of those it had.
class SkinnedMeshCombiner {
public:
    SkinnedMeshCombiner() = delete;
    static void describe(ClassOf<SkinnedMeshCombiner>& it);
    using Parts = std::vector<Ref<SkinnedMeshData>>;

    /// False, and nothing changes, without parts, or when one mesh is to be made of parts whose attributes differ. A
    /// part that lacks its mesh, a material or a bind pose fails with an `ArgumentError` before anything changes.
    ///
    /// A bone that the skeleton lacks stays none, and what hangs on it doesn't move; one mesh logs that as an error.
    /// Blend shapes belong to a part's own mesh: a face that talks needs `MultipleRenderers`.
    static bool Combine(const Ref<SceneObject>& target, const Parts& parts, SkinnedMeshCombineMode mode,
                        Ref<SkinnedMeshManifest>& manifest);
};

}  // namespace dorvo
