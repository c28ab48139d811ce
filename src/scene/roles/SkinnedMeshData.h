#pragma once
#include "engine/models/SkinnedMeshRenderer.h"

namespace dorvo {

/// Which lists a part's vertices have beside positions, texture coordinates and bone weights.
enum class MeshAttributes : std::uint8_t { None = 0, Color = 2, Normal = 4, Tangent = 8 };
template <>
inline constexpr bool takesAnyNumber<MeshAttributes> = true;

/// Bones that a part brings along, such as the chain of a braid.
class BoneGroupInfo : public Object {
public:
    static void describe(ClassOf<BoneGroupInfo>& it);
    static constexpr std::string_view BONE_GROUP_SUFFIX = "_BoneGroup";

    Ref<Transform> templateRoot;
    Vector3 localPosition{0}, localScale{1};
    Quaternion localRotation{1, 0, 0, 0};
    std::string path;  // of its parent; empty is the character's root
    std::string name;  // that of the sibling which it follows, and the suffix
};

/// One part of a character, such as its hair or a dress, for the `SkinnedMeshCombiner`.
class SkinnedMeshData : public Asset {
public:
    static void describe(ClassOf<SkinnedMeshData>& it);

    /// The same part around another form of its mesh. That takes the name, weights and bind poses of `source`, or else
    /// of this part's mesh.
    Ref<SkinnedMeshData> CloneWithMeshMapping(Mesh& other, const Ref<Mesh>& source = nullptr) const;

    Ref<Mesh> mesh;
    std::vector<std::string> bonePaths;    // from the character's root, one for each bind pose
    std::vector<Ref<Material>> materials;  // one for each sub-mesh
    MeshAttributes attributes = MeshAttributes::None;
    std::vector<Ref<BoneGroupInfo>> additionalBoneGroups;
    SkinnedMeshRenderer::Quality skinQuality = SkinnedMeshRenderer::Quality::automatic;
};

}  // namespace dorvo
