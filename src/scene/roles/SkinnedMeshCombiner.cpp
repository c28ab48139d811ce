/*
 * Dresses a character: checks the parts, merges their meshes where the mode asks for one mesh, and
 * puts the result on skinned renderers below the character's root. `Combine` does all that can be
 * refused first, and then hands over to a `Dressing`, which changes the scene. The manifest on the
 * root is the state that lasts between calls: it names the renderers to use again and the bone
 * groups to remove. Within a `Dressing` the order is fixed: renderers are matched to names, bone
 * groups are renewed, and after that bones are looked up by path, as a path may lead into a new
 * group.
 */
#include "scene/roles/SkinnedMeshCombiner.h"

#include "engine/log/Log.h"
#include "engine/scene/GetOrAdd.h"
#include "scene/LayerEnum.h"
#include "scene/roles/CombinerContext.h"
#include "scene/roles/FollowTransform.h"
#include "scene/roles/SkinnedMeshData.h"
#include "scene/roles/SkinnedMeshManifest.h"

namespace dorvo {
namespace {

using Parts = SkinnedMeshCombiner::Parts;
using Mode = SkinnedMeshCombineMode;

// The merging and dressing below index and dereference without looking again, so whatever they
// rely on has to be refused here.
void check(const Ref<SkinnedMeshData>& part) {
    if (!part || !part->mesh) throw ArgumentError("a part or its mesh is missing");
    // More materials than sub-meshes pass. Fewer would let `mergeInTurn` read past the end of the
    // list.
    if (part->materials.size() < part->mesh->subMeshes().size())
        throw ArgumentError("the part " + part->name() + " needs a material for each sub-mesh");
    // Joint i of the mesh is moved by the bone at path i, so the two lists must have the same
    // length.
    const std::size_t paths = part->bonePaths.size(), joints = part->mesh->skin().bindPoses.size();
    if (paths != joints)
        throw ArgumentError("the part " + part->name() + " has " + std::to_string(paths) +
                            " bone paths, but its mesh " + std::to_string(joints) + " joints");
    for (const Ref<BoneGroupInfo>& group : part->additionalBoneGroups)
        if (!group || !group->templateRoot) throw ArgumentError("a bone group of " + part->name() + " has no template");
}

// Three indices make a triangle: 3000 indices count as 1000.
std::int32_t trianglesOf(const Mesh& mesh) { return static_cast<std::int32_t>(mesh.geometry().indices.size() / 3); }

// Each sub-mesh becomes an instance of its own and brings the whole bone list of its part again. A
// part with 2 sub-meshes and 30 bones adds 2 instances, 2 materials and 60 paths. The three lists
// must grow in the same turn, or materials and bones would go to the wrong sub-meshes.
CombinedMesh mergeInTurn(const Parts& parts) {
    CombinedMesh merged;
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
    // A character dressed before has its manifest already, and with it the renderers and groups of
    // the last call.
    explicit Dressing(SceneObject& target)
        : manifest(getOrAdd<SkinnedMeshManifest>(target)), root_(&target.transform()) {}

    // `keepRenderers` leaves exactly one renderer here, so `MeshRenderer()` can't be none.
    void ApplyCombinedMesh(const CombinedMesh& merged, const Parts& parts) {
        keepRenderers({"CombinedMesh"});
        renewBoneGroups(parts);
        SkinnedMeshRenderer& renderer = *manifest->MeshRenderer();
        wear(renderer, merged.mesh, merged.bonePaths, merged.materials);
        // Bones and paths have the same order, so the index of a missing bone also gives its path.
        for (std::size_t i = 0; i < renderer.bones.size(); ++i)
            if (!renderer.bones[i]) log::error("Can not find bone " + merged.bonePaths[i]);
    }

    // Renderer i belongs to part i. The match is by position and not by name, so two parts may
    // share a name.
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
        // Those destroyed since the last call must go first, or they would be counted as usable
        // and given a new mesh.
        std::vector<Ref<SkinnedMeshRenderer>>& renderers = manifest->MeshRenderers;
        std::erase_if(renderers, [](auto& one) { return !one || one->isDying() || one->sceneObject().isDying(); });
        // Surplus ones are taken from the back: with 5 renderers and 3 names the first three stay.
        for (; renderers.size() > names.size(); renderers.pop_back()) {
            renderers.back()->setEnabled(false);  // or this frame would show both
            renderers.back()->sceneObject().destroy();
        }
        while (renderers.size() < names.size()) renderers.push_back(CreateSkinnedMeshRendererInChildren());
        for (std::size_t i = 0; i < names.size(); ++i) renderers[i]->sceneObject().setName(names[i]);
        // `wear` adds to both counts for each renderer, so they have to start from zero on each
        // call.
        manifest->VertexCount = manifest->TriangleCount = 0;
    }

    // The new object has no name of its own yet; `keepRenderers` names it together with those that
    // stayed.
    Ref<SkinnedMeshRenderer> CreateSkinnedMeshRendererInChildren() const {
        Ref<SceneObject> object = SceneObject::make();
        object->transform().setParent(root_);
        object->setLayer(LayerEnum::guide);
        return object->add<SkinnedMeshRenderer>();
    }

    void renewBoneGroups(const Parts& parts) {
        // At once: the new ones have the same paths, and are looked up in this very call.
        for (const Ref<Transform>& old : std::exchange(manifest->AdditionalBoneGroups, {}))
            if (old) old->sceneObject().destroyNow();
        // Must come after the loop above, which empties the manifest's list; the list then holds
        // just the groups of this call.
        CreateAdditionalBoneGroups(parts);
    }

    void CreateAdditionalBoneGroups(const Parts& parts) {
        // Groups are made in the order of the parts, and each looks up its parent when its turn
        // comes. A group can therefore hang below one made earlier, but not below a later one.
        for (const Ref<SkinnedMeshData>& part : parts)
            for (const Ref<BoneGroupInfo>& group : part->additionalBoneGroups) addBoneGroup(*group);
    }

    void addBoneGroup(const BoneGroupInfo& group) {
        const Ref<Transform> parent = group.path.empty() ? root_ : root_->find(group.path);
        const Ref<SceneObject> made = group.templateRoot->sceneObject().copy(parent);
        made->setName(group.name);
        // Position, rotation and scale are relative to the parent, and replace those which the
        // copy took from the template.
        made->transform().setLocalPosition(group.localPosition);
        made->transform().setLocalRotation(group.localRotation);
        made->transform().setLocalScale(group.localScale);
        manifest->AdditionalBoneGroups.emplace_back(&made->transform());

        // The leader's name is what remains without the suffix's 10 characters: "Bip001
        // Head_BoneGroup" gives "Bip001 Head". Without a parent, or with a shorter name, there is
        // no sibling to look for and the group follows nothing.
        const std::size_t suffix = BoneGroupInfo::BONE_GROUP_SUFFIX.size();
        if (!parent || group.name.size() < suffix) return;
        const std::string leader = group.name.substr(0, group.name.size() - suffix);
        for (std::int32_t i = 0; i < parent->childCount(); ++i)
            if (parent->child(i)->sceneObject().name() == leader) {
                // The first sibling of that name wins. If none has it, the group stays without a
                // `FollowTransform`.
                made->add<FollowTransform>()->target = parent->child(i);
                return;
            }
    }

    /// Also for a part that stays: its bones may have been in another part's group.
    void wear(SkinnedMeshRenderer& renderer, const Ref<Mesh>& mesh, const std::vector<std::string>& bonePaths,
              const std::vector<Ref<Material>>& materials) {
        renderer.updateWhenOffscreen = true;
        renderer.rootBone = root_;
        // Depends on the bone groups being renewed already, as some of these paths may lead into
        // them.
        renderer.bones = FindBoneTransforms(bonePaths);
        renderer.sharedMesh = mesh;
        renderer.setSharedMaterials(materials);
        manifest->VertexCount += static_cast<std::int32_t>(mesh->vertexCount());
        manifest->TriangleCount += trianglesOf(*mesh);
    }

    /// None for each that isn't there.
    std::vector<Ref<Transform>> FindBoneTransforms(const std::vector<std::string>& paths) const {
        // A missing bone keeps its place as none. Leaving it out would shift all later bones to
        // the wrong joints.
        std::vector<Ref<Transform>> bones;
        for (const std::string& path : paths) bones.push_back(root_->find(path));
        return bones;
    }

    const Ref<Transform> root_;
};

}  // namespace

bool SkinnedMeshCombiner::Combine(const Ref<SceneObject>& target, const Parts& parts, Mode mode,
                                  Ref<SkinnedMeshManifest>& manifest) {
    // Cleared before anything can fail, so that a caller never takes an old manifest for the
    // result.
    manifest = nullptr;
    if (!target) throw ArgumentError("the target is missing");
    if (parts.empty()) return false;
    // A number outside the enum can be passed too: 7 is reported as "7", and -1 as "Invalid".
    // Without parts the mode isn't looked at.
    if (mode < Mode::SingleRenderer || mode > Mode::SingleRendererEngineImpl)
        throw ArgumentError("Mode is not supported: " +
                            (mode == Mode::Invalid ? "Invalid" : std::to_string(int(mode))));
    std::ranges::for_each(parts, check);

    // Stays empty for `MultipleRenderers`, which is how the choice below tells the modes apart.
    std::optional<CombinedMesh> merged;
    if (mode == Mode::SingleRendererEngineImpl) merged = mergeInTurn(parts);
    if (mode == Mode::SingleRenderer) {
        const std::optional<CombinerContext> context = CombinerContext::CreateCombinerContext(parts);
        if (!context) return false;
        merged = context->combine();
    }
    // Not before this point: making a `Dressing` may already add a manifest to the target, and a
    // refused call must leave it unchanged.
    Dressing dressing(*target);
    merged ? dressing.ApplyCombinedMesh(*merged, parts) : dressing.wearEach(parts);
    manifest = dressing.manifest;
    return true;
}

void SkinnedMeshCombiner::describe(ClassOf<SkinnedMeshCombiner>& it) {
    // Scripts get the manifest, or nil.
    it.function(
        "Combine", +[](Ref<SceneObject> target, Parts parts, std::optional<Mode> mode) {
            // The returned bool can be dropped, since the manifest stays none whenever `Combine`
            // gives false.
            Ref<SkinnedMeshManifest> manifest;
            Combine(target, parts, mode.value_or(Mode::SingleRenderer), manifest);
            return manifest;
        });
}
DORVO_CLASS(SkinnedMeshCombiner);

}  // namespace dorvo
