#pragma once
#include <optional>
#include <tuple>

#include "scene/roles/SkinnedMeshData.h"

namespace dorvo {

/// One mesh of all parts, and what its renderer needs.
struct CombinedMesh {
    Ref<Mesh> mesh;
    std::vector<std::string> bonePaths;
    std::vector<Ref<Material>> materials;
};

/// Where one sub-mesh of a part goes.
struct SubMeshReferecne {
    std::int32_t currSubMeshIndex;  // within its part
    std::int32_t targetSubMeshId;   // that of its material
    std::int32_t meshDataIndex;
    std::int32_t baseVertexIndex;  // where its part begins among all vertices
    std::int32_t indexCount;

    auto rank() const { return std::tuple(targetSubMeshId, meshDataIndex, currSubMeshIndex); }
};

/// The plan for one mesh of several parts. They share a sub-mesh where they share a material, and a bone where they
/// name the same path.
class CombinerContext {
public:
    /// None, with an error in the log, for parts that can't be one mesh.
    static std::optional<CombinerContext> CreateCombinerContext(const std::vector<Ref<SkinnedMeshData>>& parts);
    CombinedMesh combine() const;

private:
    class Bones;
    bool addPart(std::int32_t number);
    VertexList FillVerices(Bones& bones) const;
    std::vector<SubMesh> FillSubMeshIndices() const;
    void AddSubMesh(const SubMeshReferecne& reference, SubMesh& into) const;

    std::vector<Ref<SkinnedMeshData>> meshDataArray;
    MeshAttributes meshAttributes = MeshAttributes::None;
    std::vector<Ref<Material>> materials;  // each once
    std::vector<SubMeshReferecne> subMeshRefs;
    std::int32_t totalVertexCount = 0;
};

}  // namespace dorvo
