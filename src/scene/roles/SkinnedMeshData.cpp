/*
 * Lets scripts fill in the parts of a character and the bone groups they bring along, and makes a
 * variant of a part around another mesh. The variant shares materials and bone groups with its
 * origin.
 */
#include "scene/roles/SkinnedMeshData.h"

namespace dorvo {

// Changes `other` itself, which the clone then refers to. The bone paths still come from this
// part, so the joints of `source` must have the same number and order.
Ref<SkinnedMeshData> SkinnedMeshData::CloneWithMeshMapping(Mesh& other, const Ref<Mesh>& source) const {
    const Mesh& model = *(source ? source : mesh);
    other.setName(model.name());
    other.setSkin(model.skin());
    Ref<SkinnedMeshData> clone = dorvo::create<SkinnedMeshData>();
    clone->setName(name());
    clone->mesh = &other;
    clone->bonePaths = bonePaths;
    clone->materials = materials;
    clone->attributes = attributes;
    clone->additionalBoneGroups = additionalBoneGroups;
    return clone;
}

void BoneGroupInfo::describe(ClassOf<BoneGroupInfo>& it) {
    it.extends<Object>();
    // Scripts see another name than C++, where `template` is a reserved word.
    it.field("template", &BoneGroupInfo::templateRoot);
    it.field("localPosition", &BoneGroupInfo::localPosition);
    it.field("localRotation", &BoneGroupInfo::localRotation);
    it.field("localScale", &BoneGroupInfo::localScale);
    it.field("path", &BoneGroupInfo::path);
    it.field("name", &BoneGroupInfo::name);
}
DORVO_CLASS(BoneGroupInfo);

void SkinnedMeshData::describe(ClassOf<SkinnedMeshData>& it) {
    it.extends<Asset>();
    it.module("Tolvane");
    it.constructor<>();
    it.operation(
        "CloneWithMeshMapping", +[](SkinnedMeshData& self, Mesh& other, std::optional<Ref<Mesh>> source) {
            // Without a source, the name and skin come from the part's own mesh, which must then
            // be there.
            return self.CloneWithMeshMapping(other, source.value_or(nullptr));
        });
    it.field("bonePaths", &SkinnedMeshData::bonePaths);
    it.field("materials", &SkinnedMeshData::materials);
    it.field("mesh", &SkinnedMeshData::mesh);
    it.field("attributes", &SkinnedMeshData::attributes);
    it.field("additionalBoneGroups", &SkinnedMeshData::additionalBoneGroups);
    it.field("skinQuality", &SkinnedMeshData::skinQuality);
}
DORVO_CLASS(SkinnedMeshData);

}  // namespace dorvo
