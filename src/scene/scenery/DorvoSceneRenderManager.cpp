/*
 * Sorts the materials of a scene into families by shader name, and then switches whole families at
 * once: to the shaders of another render level, or to a light map that is faded in. For the fade,
 * `setFuncTexLightMap` lends "_FuncTex" to the light map, `setFuncLerpValue` moves it along, and
 * `resetNormalMap` ends it. What the materials had at first is recorded when they are sorted in,
 * by the same index as the material, and that record is what the fade returns to.
 */
#include "scene/scenery/DorvoSceneRenderManager.h"

#include "engine/drawing/Texture2D.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/models/SkinnedMeshRenderer.h"
#include "resources/ShaderManager.h"
#include "scene/RenderLevel.h"
#include "scene/scenery/SceneAssets.h"
#include "scene/scenery/TemplateLightmapData.h"

namespace dorvo {
namespace {

/// In the order of the kinds.
constexpr const char* familyNames[] = {"dorvo/DorvoSceneNormalShaderFirst",
                                       "dorvo/DorvoSceneNormalShader",
                                       "dorvo/DorvoSceneNormalShaderAlphaBlend",
                                       "dorvo/DorvoSceneShaderFirst",
                                       "dorvo/DorvoSceneShader",
                                       "dorvo/DorvoSceneShaderAlphaBlend",
                                       "dorvo/DorvoRoleShader"};
// The "_FunctionID" that a material has while its "_FuncTex" is lent to a light map.
constexpr float lightmapLerpFunction = 2;

}  // namespace

// The root must be there, while the light maps may be none; `setFuncTexLightMap` then does
// nothing.
DorvoSceneRenderManager::DorvoSceneRenderManager(const Ref<SceneAssets>& root,
                                                 const Ref<TemplateLightmapData>& lightmaps)
    : m_SceneAssets(root),
      m_TemplateLightmapData(lightmaps),
      m_meshRenders(root->sceneObject().getBelow<MeshRenderer>(true)),
      m_skinnedMeshRenders(root->sceneObject().getBelow<SkinnedMeshRenderer>(true)) {
    // A material on several renderers is sorted in once for each. That does no harm to the record,
    // as nothing is lent before the loop ends.
    for (const Ref<MeshRenderer>& renderer : m_meshRenders)
        if (Ref<Material> material = renderer->sharedMaterial(); material && material->shader()) sortIn(material);
}

void DorvoSceneRenderManager::sortIn(const Ref<Material>& material) {
    const std::string name = material->shader()->name();
    // These two get the shader that `ShaderManager` has under the same name. Neither name belongs
    // to a family, so they aren't switched later.
    if (name == "dorvo/DorvoQuzoRole" || name == "dorvo/DorvoQuzoRoleAlpha")
        if (Ref<Shader> shader = ShaderManager::Find(name)) material->setShader(shader);
    for (int kind = 0; kind < kinds; ++kind) {
        // A material outlives its scene: the last time, that may have been shown at another level.
        const std::string own = familyNames[kind];
        // The three names stand for one family: "dorvo/DorvoSceneShader_l" is sorted in with
        // "dorvo/DorvoSceneShader".
        if (name != own && name != own + "_m" && name != own + "_l") continue;
        Family& family = families_[kind];
        family.materials.push_back(material);
        family.functions.push_back(material->number("_FunctionID"));
        // Just the kinds before `first` record a normal map, so for the others this list stays
        // empty while the other two grow.
        if (kind < first) family.normalMaps.push_back(as<Texture2D>(material->texture("_FuncTex")));
    }
}

// The check of the index is what lets callers use this for any family, also for those without
// normal maps.
void DorvoSceneRenderManager::Family::giveNormalMapBack(std::size_t i) const {
    if (i < normalMaps.size()) materials[i]->set("_FuncTex", normalMaps[i]);
}

// Visits the kinds before `role`, so the characters' materials take no part in the fade. The index
// is passed on because it also finds the recorded values of that material.
template <class F>
void DorvoSceneRenderManager::forEachScenery(F visit) {
    for (int kind = 0; kind < role; ++kind)
        for (std::size_t i = 0; i < families_[kind].materials.size(); ++i)
            if (const Ref<Material>& material = families_[kind].materials[i]) visit(*material, families_[kind], i);
}

void DorvoSceneRenderManager::refreshRenderLevel() {
    if (!RenderLevel::isChosen()) return;
    // Here the `role` family is included: the level applies to characters as well as to scenery.
    for (int kind = 0; kind < kinds; ++kind)
        for (const Ref<Material>& material : families_[kind].materials)
            if (material) RenderLevel::setShader(*material, familyNames[kind]);
    // Comes after the shaders are switched, and gives each material its recorded normal map again
    // unless a light map has its place.
    forEachScenery([](Material& material, const Family& family, std::size_t i) {
        // In the middle of a fade the normal map would be shown as light.
        const bool isLent = material.number("_FunctionID") != family.functionOf(i);
        if (!isLent) family.giveNormalMapBack(i);
    });
}

// Sets 0 and 1 both take `lightmapTexs`, and 2 takes `lightmapTexs2`. Just the first texture of a
// list is used, and without it the materials stay as they are.
void DorvoSceneRenderManager::setFuncTexLightMap(std::int32_t set) {
    if (!m_TemplateLightmapData || set < 0 || set > 2) return;
    const auto& textures = set == 2 ? m_TemplateLightmapData->lightmapTexs2 : m_TemplateLightmapData->lightmapTexs;
    if (!textures || textures->empty() || !textures->front()) return;
    forEachScenery([&](Material& material, const Family& family, std::size_t i) {
        // Asks for the recorded number and not the present one, so a second call during a fade
        // picks the same materials. One recorded with 0 is passed over, one with 1 is lent the
        // light map.
        if (family.functionOf(i) <= 0.5f) return;
        material.set("_FuncTex", textures->front());
        material.set("_FunctionID", lightmapLerpFunction);
    });
}

void DorvoSceneRenderManager::setFuncLerpValue(float value) {
    forEachScenery([&](Material& material, const Family&, std::size_t) { material.set("_FuncLerpValue", value); });
}

// Texture and number go back together: a normal map under the fade's number would be taken for
// light. "_FuncLerpValue" keeps its last value.
void DorvoSceneRenderManager::resetNormalMap() {
    forEachScenery([](Material& material, const Family& family, std::size_t i) {
        family.giveNormalMapBack(i);
        material.set("_FunctionID", family.functionOf(i));
    });
}

// Kind and list are template arguments, since the two plain functions below can't capture them.
template <DorvoSceneRenderManager::Kind kind, auto list>
void DorvoSceneRenderManager::describeList(ClassOf<DorvoSceneRenderManager>& it, std::string_view name) {
    using Items = std::remove_cvref_t<decltype(Family().*list)>;
    // Reading gives a copy, so a changed list has to be assigned back as a whole. Lists of one
    // family belong together by index, and nothing here compares their lengths.
    it.property(
        name, +[](DorvoSceneRenderManager& self) { return self.families_[kind].*list; },
        +[](DorvoSceneRenderManager& self, Items items) { self.families_[kind].*list = std::move(items); });
}

void DorvoSceneRenderManager::describe(ClassOf<DorvoSceneRenderManager>& it) {
    using Self = DorvoSceneRenderManager;
    it.extends<Object>();
    it.constructor<Ref<SceneAssets>, Ref<TemplateLightmapData>>();
    it.operation("refreshRenderLevel", &Self::refreshRenderLevel);
    it.operation("setFuncTexLightMap", &Self::setFuncTexLightMap);
    it.operation("resetNormalMap", &Self::resetNormalMap);
    it.operation("setFuncLerpValue", &Self::setFuncLerpValue);
    it.property("m_SceneAssets", &Self::m_SceneAssets);
    it.property("m_TemplateLightmapData", &Self::m_TemplateLightmapData);
    it.property("m_meshRenders", &Self::m_meshRenders);
    it.property("m_skinnedMeshRenders", &Self::m_skinnedMeshRenders);
    // Scripts reach the families from `first` on; those before it, and the recorded normal maps,
    // have no property.
    describeList<first, &Family::materials>(it, "m_materialFirsts");
    describeList<plain, &Family::materials>(it, "m_materials");
    describeList<alphaBlend, &Family::materials>(it, "m_materialAlphaBlends");
    describeList<role, &Family::materials>(it, "m_materialRoles");
    describeList<first, &Family::functions>(it, "m_funIDFirsts");
    describeList<plain, &Family::functions>(it, "m_funIDs");
    describeList<alphaBlend, &Family::functions>(it, "m_funIDAlphaBlends");
    it.holds(&Self::families_);
}
DORVO_CLASS(DorvoSceneRenderManager);

}  // namespace dorvo
