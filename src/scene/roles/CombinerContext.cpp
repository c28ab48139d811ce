/*
 * Merges several skinned meshes into one, with one submesh for each distinct material and a single
 * list of bones. CreateCombinerContext() first checks the parts and notes for each submesh its
 * material slot and where its part's vertices will begin. combine() then joins the vertices,
 * renumbers the bones and shifts the indices by those notes. Vertices must be joined in the order
 * in which the parts were noted, or the indices point at the wrong ones.
 */
#include "scene/roles/CombinerContext.h"

#include <algorithm>
#include <unordered_map>

#include "engine/log/Log.h"

namespace dorvo {

/// The bones of all parts, each once, and the weights that count them so.
class CombinerContext::Bones {
public:
    // Say the first part has bones a and b, the second b and c. The second part's numbers are then
    // 1 and 2, so its weight on bone 0 goes to bone 1. The loop works on copies, and the part's
    // own weights stay as they were.
    void add(const SkinnedMeshData& part, std::size_t vertexCountSoFar) {
        std::vector<std::uint32_t> numbers;
        for (std::size_t i = 0; i < part.bonePaths.size(); ++i)
            numbers.push_back(RemapBoneIndex(part.bonePaths[i], part.mesh->skin().bindPoses[i]));
        for (BoneWeight weight : part.mesh->skin().weights) {
            for (int n = 0; n < 4; ++n) {
                // A bone number beyond the part's list has no counterpart in the new one, so its
                // influence is set to nothing.
                if (weight.bones[n] < numbers.size())
                    weight.bones[n] = numbers[weight.bones[n]];
                else
                    weight.weights[n] = 0;
            }
            skin.weights.push_back(weight);
        }
        // Keeps one weight entry for each vertex. A part with fewer weights than vertices is
        // filled up with default entries, so the next part's weights still start at its first
        // vertex.
        skin.weights.resize(vertexCountSoFar);
    }

    std::vector<std::string> paths;
    Skin skin;

private:
    /// A bone keeps the bind pose of the first part that names it.
    std::uint32_t RemapBoneIndex(const std::string& path, const Matrix& bindPose) {
        // The number offered is the next free one. A path that is known keeps its old number.
        const auto [known, isNew] = numbers_.try_emplace(path, static_cast<std::uint32_t>(paths.size()));
        if (isNew) paths.push_back(path), skin.bindPoses.push_back(bindPose);
        return known->second;
    }

    std::unordered_map<std::string, std::uint32_t> numbers_;
};

// The list must hold at least one part, as the first sets the attributes that all others have to
// match. One part that fails gives up the whole combination.
std::optional<CombinerContext> CombinerContext::CreateCombinerContext(const std::vector<Ref<SkinnedMeshData>>& parts) {
    CombinerContext context;
    context.meshDataArray = parts;
    context.meshAttributes = parts.front()->attributes;
    for (std::int32_t number = 0; number < std::ssize(parts); ++number)
        if (!context.addPart(number)) return std::nullopt;
    // FillSubMeshIndices() opens a new submesh when a slot equals the number it has so far, which
    // works only if references arrive slot by slot.
    std::ranges::sort(context.subMeshRefs, {}, &SubMeshReferecne::rank);
    return context;
}

bool CombinerContext::addPart(std::int32_t number) {
    const SkinnedMeshData& part = *meshDataArray[number];
    if (part.attributes != meshAttributes) {
        log::error("Skinned meshes to be combined must have same attribute");
        return false;
    }
    for (std::int32_t i = 0; i < std::ssize(part.mesh->subMeshes()); ++i) {
        const std::size_t indexCount = part.mesh->subMeshes()[i].indices.size();
        if (indexCount > INT32_MAX) {
            log::error("Index count exceeded " + std::to_string(INT32_MAX));
            return false;
        }
        // A material that isn't in the list yet gives the list's size, which is the slot it gets
        // when it is added in the next line.
        const auto slot = std::int32_t(std::ranges::find(materials, part.materials[i]) - materials.begin());
        if (slot == std::ssize(materials)) materials.push_back(part.materials[i]);
        subMeshRefs.push_back({i, slot, number, totalVertexCount, std::int32_t(indexCount)});
    }
    // Raised only after the part's submeshes are noted, so that each of them holds the count of
    // vertices before its own part.
    totalVertexCount += std::int32_t(part.mesh->vertexCount());
    return true;
}

CombinedMesh CombinerContext::combine() const {
    Bones bones;
    Ref<Mesh> mesh = create<Mesh>();
    // FillVerices() also fills the bones, so their skin and paths can be moved out only after this
    // line.
    mesh->setGeometry(FillVerices(bones), FillSubMeshIndices());
    mesh->setSkin(std::move(bones.skin));
    return {mesh, std::move(bones.paths), materials};
}

VertexList CombinerContext::FillVerices(Bones& bones) const {
    VertexList all;
    all.vertices.reserve(totalVertexCount), all.normals.reserve(totalVertexCount);
    bones.skin.weights.reserve(totalVertexCount);
    for (const Ref<SkinnedMeshData>& part : meshDataArray) {
        all.append(part->mesh->geometry());
        bones.add(*part, all.vertices.size());
    }
    auto has = [&](MeshAttributes one) { return (int(meshAttributes) & int(one)) != 0; };
    // Second UVs are dropped whatever the attributes say. The other channels go only when the
    // parts lack them.
    all.secondUvs.clear();
    if (!has(MeshAttributes::Normal)) all.normals.clear();
    if (!has(MeshAttributes::Tangent)) all.tangents.clear();
    if (!has(MeshAttributes::Color))
        for (Vertex& vertex : all.vertices) vertex.color = {};
    return all;
}

std::vector<SubMesh> CombinerContext::FillSubMeshIndices() const {
    std::vector<SubMesh> subMeshes;
    for (const SubMeshReferecne& reference : subMeshRefs) {
        // Counted from the first part that has the material, the indices stay small.
        if (reference.targetSubMeshId == std::ssize(subMeshes))
            subMeshes.push_back({{}, std::uint32_t(reference.baseVertexIndex)});
        AddSubMesh(reference, subMeshes.back());
    }
    return subMeshes;
}

void CombinerContext::AddSubMesh(const SubMeshReferecne& reference, SubMesh& into) const {
    const SubMesh& from = meshDataArray[reference.meshDataIndex]->mesh->subMeshes()[reference.currSubMeshIndex];
    // If the submesh starts at vertex 100, this part at 250 and its own base is 10, the offset is
    // 160. Index 5 becomes 165, and with the base of 100 it means vertex 265, which is 250 + 10 +
    // 5.
    const std::uint32_t offset = reference.baseVertexIndex - into.baseVertex + from.baseVertex;
    into.indices.resize(into.indices.size() + reference.indexCount);
    std::ranges::transform(from.indices, into.indices.end() - reference.indexCount,
                           [offset](std::uint32_t index) { return offset + index; });
}

}  // namespace dorvo
