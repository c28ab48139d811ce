#include "scene/roles/SkinnedMeshCombiner.h"

#include <unordered_map>

#include "engine/log/Log.h"
#include "engine/scene/GetOrAdd.h"
#include "scene/LayerEnum.h"
#include "scene/roles/FollowTransform.h"
#include "scene/roles/SkinnedMeshData.h"
#include "scene/roles/SkinnedMeshManifest.h"

namespace dorvo {
namespace {

using Parts = SkinnedMeshCombiner::Parts;
using Mode = SkinnedMeshCombineMode;

void check(const Ref<SkinnedMeshData>& part) {
    if (!part || !part->mesh) throw ArgumentError("a part or its mesh is missing");
    if (part->materials.size() < part->mesh->subMeshes().size())
        throw ArgumentError("the part " + part->name() + " needs a material for each sub-mesh");
    if (part->bonePaths.size() != part->mesh->skin().bindPoses.size())
        throw ArgumentError("the part " + part->name() + " needs a bone path for each bind pose");
    for (const Ref<BoneGroupInfo>& group : part->additionalBoneGroups)
        if (!group || !group->templateRoot) throw ArgumentError("a bone group of " + part->name() + " has no template");
}

std::int32_t trianglesOf(const Mesh& mesh) { return static_cast<std::int32_t>(mesh.geometry().indices.size() / 3); }

/// One mesh of all parts.
struct Merged {
    Ref<Mesh> mesh;
    std::vector<std::string> bonePaths;
    std::vector<Ref<Material>> materials;
};

/// Parts share a sub-mesh where they share a material, and a bone where they name the same path.
class Merging {
public:
    void add(const SkinnedMeshData& part) {
        const std::uint32_t base = vertices_.append(part.mesh->geometry());
        addWeights(part);
        for (std::size_t i = 0; i < part.mesh->subMeshes().size(); ++i) {
            const SubMesh& from = part.mesh->subMeshes()[i];
            SubMesh& into = subMeshFor(part.materials[i], base);
            for (std::uint32_t index : from.indices)
                into.indices.push_back(base - into.baseVertex + from.baseVertex + index);
        }
    }

    Merged finish(MeshAttributes attributes) {
        auto has = [&](MeshAttributes one) { return (int(attributes) & int(one)) != 0; };
        if (!has(MeshAttributes::Normal)) vertices_.normals.clear();
        if (!has(MeshAttributes::Tangent)) vertices_.tangents.clear();
        if (!has(MeshAttributes::Color))
            for (Vertex& vertex : vertices_.vertices) vertex.color = {};
        merged_.mesh = create<Mesh>();
        merged_.mesh->setGeometry(std::move(vertices_), std::move(subMeshes_));
        merged_.mesh->setSkin(std::move(skin_));
        return std::move(merged_);
    }

private:
    /// A bone keeps the bind pose of the first part that names it.
    void addWeights(const SkinnedMeshData& part) {
        std::vector<std::uint32_t> bones;
        for (std::size_t i = 0; i < part.bonePaths.size(); ++i) {
            auto [known, isNew] = bones_.try_emplace(part.bonePaths[i], static_cast<std::uint32_t>(bones_.size()));
            bones.push_back(known->second);
            if (!isNew) continue;
            merged_.bonePaths.push_back(part.bonePaths[i]);
            skin_.bindPoses.push_back(part.mesh->skin().bindPoses[i]);
        }
        for (BoneWeight weight : part.mesh->skin().weights) {
            for (int n = 0; n < 4; ++n) {
                if (weight.bones[n] < bones.size())
                    weight.bones[n] = bones[weight.bones[n]];
                else
                    weight.weights[n] = 0;
            }
            skin_.weights.push_back(weight);
        }
        skin_.weights.resize(vertices_.vertices.size());
    }

    SubMesh& subMeshFor(const Ref<Material>& material, std::uint32_t base) {
        const std::size_t slot = std::ranges::find(merged_.materials, material) - merged_.materials.begin();
        if (slot == subMeshes_.size()) merged_.materials.push_back(material), subMeshes_.push_back({{}, base});
        return subMeshes_[slot];
    }

    Merged merged_;
    VertexList vertices_;
    std::vector<SubMesh> subMeshes_;
    Skin skin_;
    std::unordered_map<std::string, std::uint32_t> bones_;
};

std::optional<Merged> mergeByMaterial(const Parts& parts) {
    Merging merging;
    for (const Ref<SkinnedMeshData>& part : parts) {
        if (part->attributes != parts.front()->attributes) {
            log::error("Skinned meshes to be combined must have same attribute");
            return std::nullopt;
        }
        if (part->mesh->geometry().indices.size() > INT32_MAX) {
            log::error("Index count exceeded " + std::to_string(INT32_MAX));
            return std::nullopt;
        }
        merging.add(*part);
    }
    return merging.finish(parts.front()->attributes);
}

Merged mergeInTurn(const Parts& parts) {
    Merged merged;
    std::vector<Mesh::Instance> instances;
    for (const Ref<SkinnedMeshData>& part : parts)
        for (std::size_t i = 0; i < part->mesh->subMeshes().size(); ++i) {
            instances.push_back({part->mesh, i});
            merged.materials.push_back(part->materials[i]);
            merged.bonePaths.insert(merged.bonePaths.end(), part->bonePaths.begin(), part->bonePaths.end());
        }
    merged.mesh = Mesh::combine(instances);
    return merged;
}

/// Puts renderers and bone groups below a character's root, and notes them in its manifest.
class Dressing {
public:
    explicit Dressing(SceneObject& target)
        : manifest(getOrAdd<SkinnedMeshManifest>(target)), root_(&target.transform()) {}

    void wearAsOne(const Merged& merged, const Parts& parts) {
        keepRenderers({"CombinedMesh"});
        renewBoneGroups(parts);
        SkinnedMeshRenderer& renderer = *manifest->MeshRenderer();
        wear(renderer, merged.mesh, merged.bonePaths, merged.materials);
        for (std::size_t i = 0; i < renderer.bones.size(); ++i)
            if (!renderer.bones[i]) log::error("Can not find bone " + merged.bonePaths[i]);
    }

    void wearEach(const Parts& parts) {
        std::vector<std::string> names;
        for (const Ref<SkinnedMeshData>& part : parts) names.push_back(part->name());
        keepRenderers(names);
        renewBoneGroups(parts);
        for (std::size_t i = 0; i < parts.size(); ++i) {
            SkinnedMeshRenderer& renderer = *manifest->MeshRenderers[i];
            wear(renderer, parts[i]->mesh, parts[i]->bonePaths, parts[i]->materials);
            renderer.quality = parts[i]->skinQuality;
        }
    }

    const Ref<SkinnedMeshManifest> manifest;

private:
    /// One for each name: those that are there first, with whatever else is on their objects.
    void keepRenderers(const std::vector<std::string>& names) {
        std::vector<Ref<SkinnedMeshRenderer>>& renderers = manifest->MeshRenderers;
        std::erase_if(renderers, [](auto& one) { return !one || one->isDying() || one->sceneObject().isDying(); });
        for (; renderers.size() > names.size(); renderers.pop_back()) {
            renderers.back()->setEnabled(false);  // or this frame would show both
            renderers.back()->sceneObject().destroy();
        }
        while (renderers.size() < names.size()) {
            Ref<SceneObject> object = SceneObject::make();
            object->transform().setParent(root_);
            object->setLayer(LayerEnum::guide);
            renderers.push_back(object->add<SkinnedMeshRenderer>());
        }
        for (std::size_t i = 0; i < names.size(); ++i) renderers[i]->sceneObject().setName(names[i]);
        manifest->VertexCount = manifest->TriangleCount = 0;
    }

    void renewBoneGroups(const Parts& parts) {
        // At once: the new ones have the same paths, and are looked up in this very call.
        for (const Ref<Transform>& old : std::exchange(manifest->AdditionalBoneGroups, {}))
            if (old) old->sceneObject().destroyNow();
        for (const Ref<SkinnedMeshData>& part : parts)
            for (const Ref<BoneGroupInfo>& group : part->additionalBoneGroups) addBoneGroup(*group);
    }

    void addBoneGroup(const BoneGroupInfo& group) {
        const Ref<Transform> parent = group.path.empty() ? root_ : root_->find(group.path);
        const Ref<SceneObject> made = group.templateRoot->sceneObject().copy(parent);
        made->setName(group.name);
        made->transform().setLocalPosition(group.localPosition);
        made->transform().setLocalRotation(group.localRotation);
        made->transform().setLocalScale(group.localScale);
        manifest->AdditionalBoneGroups.emplace_back(&made->transform());

        const std::size_t suffix = BoneGroupInfo::BONE_GROUP_SUFFIX.size();
        if (!parent || group.name.size() < suffix) return;
        const std::string leader = group.name.substr(0, group.name.size() - suffix);
        for (std::int32_t i = 0; i < parent->childCount(); ++i)
            if (parent->child(i)->sceneObject().name() == leader) {
                made->add<FollowTransform>()->target = parent->child(i);
                return;
            }
    }

    /// Also for a part that stays: its bones may have been in another part's group.
    void wear(SkinnedMeshRenderer& renderer, const Ref<Mesh>& mesh, const std::vector<std::string>& bonePaths,
              const std::vector<Ref<Material>>& materials) {
        renderer.updateWhenOffscreen = true;
        renderer.rootBone = root_;
        renderer.bones.clear();
        for (const std::string& path : bonePaths) renderer.bones.push_back(root_->find(path));
        renderer.sharedMesh = mesh;
        renderer.setSharedMaterials(materials);
        manifest->VertexCount += static_cast<std::int32_t>(mesh->vertexCount());
        manifest->TriangleCount += trianglesOf(*mesh);
    }

    const Ref<Transform> root_;
};

}  // namespace

bool SkinnedMeshCombiner::Combine(const Ref<SceneObject>& target, const Parts& parts, Mode mode,
                                  Ref<SkinnedMeshManifest>& manifest) {
    manifest = nullptr;
    if (!target) throw ArgumentError("the target is missing");
    if (parts.empty()) return false;
    if (mode < Mode::SingleRenderer || mode > Mode::SingleRendererEngineImpl)
        throw ArgumentError("Mode is not supported: " +
                            (mode == Mode::Invalid ? "Invalid" : std::to_string(int(mode))));
    std::ranges::for_each(parts, check);

    std::optional<Merged> merged;
    if (mode == Mode::SingleRendererEngineImpl) merged = mergeInTurn(parts);
    if (mode == Mode::SingleRenderer && !(merged = mergeByMaterial(parts))) return false;
    Dressing dressing(*target);
    merged ? dressing.wearAsOne(*merged, parts) : dressing.wearEach(parts);
    manifest = dressing.manifest;
    return true;
}

void SkinnedMeshCombiner::describe(ClassOf<SkinnedMeshCombiner>& it) {
    // Scripts get the manifest, or nil.
    it.function(
        "Combine", +[](Ref<SceneObject> target, Parts parts, std::optional<Mode> mode) {
            Ref<SkinnedMeshManifest> manifest;
            Combine(target, parts, mode.value_or(Mode::SingleRenderer), manifest);
            return manifest;
        });
}
DORVO_CLASS(SkinnedMeshCombiner);

}  // namespace dorvo
