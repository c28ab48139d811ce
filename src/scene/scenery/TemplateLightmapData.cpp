/*
 * Notes where renderers lie in the lightmaps, and puts one of two sets of textures into the
 * engine's global list. LoadLightmap writes the notes of SaveLightmap back to the renderers and
 * leaves the textures to renderLightMap. That one records the template and the set in two statics,
 * which all instances share and which let a repeated call return early. dispose releases the
 * textures; dropListeners clears the statics.
 */
#include "scene/scenery/TemplateLightmapData.h"

#include "base/ToolUtils.h"
#include "core/DorvoDebug.h"
#include "engine/assets/AssetSource.h"
#include "engine/drawing/renderers/Lightmaps.h"
#include "engine/drawing/renderers/Renderer.h"
#include "engine/log/Log.h"

namespace dorvo {
namespace {

// A set may be absent, or there with no textures in it; neither gives LoadLightmap anything to
// show.
bool hasTextures(const TemplateLightmapData::Set& set) { return set && !set->empty(); }

}  // namespace

bool TemplateLightmapData::isShown() const { return currShowLight == sceneObject().instanceId(); }

void TemplateLightmapData::SaveLightmap() {
    rendererList.clear();
    for (const Ref<Renderer>& renderer : sceneObject().getBelow<Renderer>(true)) {
        RendererInfo& record = *rendererList.emplace_back(dorvo::create<RendererInfo>());
        record.renderer = renderer;
        record.lightmapIndex = renderer->lightmapIndex;
        record.lightmapOffsetScale = renderer->lightmapScaleOffset;
        record.isStatic = renderer->sceneObject().isStatic();
    }
    // Fills the first set alone; lightmapTexs2 stays as it was.
    lightmapTexs = Lightmaps::textures;
}

void TemplateLightmapData::LoadLightmap(std::int32_t set) {
    // Both numbers name the first set, so they are made one before the comparison. Otherwise a 1
    // after a 0 would look like a change and do all the work again.
    if (set == 1) set = 0;
    if (isShown() && set == currShowDay) return;
    if (rendererList.empty()) return log::information(sceneObject().name() + " 的 光照信息为空");
    const std::vector<Ref<Renderer>> renderers = sceneObject().getBelow<Renderer>(true);
    // Pairs by position, not by record.renderer. If the counts differ, the shorter one decides:
    // with 5 renderers and 3 records the last 2 renderers keep what they have.
    for (std::size_t i = 0; i < std::min(renderers.size(), rendererList.size()); ++i) {
        const RendererInfo& record = *rendererList[i];
        renderers[i]->sceneObject().setStatic(record.isStatic);
        renderers[i]->lightmapIndex = record.lightmapIndex;
        renderers[i]->lightmapScaleOffset = record.lightmapOffsetScale;
    }
    if (hasTextures(lightmapTexs) || hasTextures(lightmapTexs2)) renderLightMap(set);
}

void TemplateLightmapData::renderLightMap(std::int32_t set) {
    if (set == 1) set = 0;
    if (isShown() && set == currShowDay) return;
    currShowDay = set;
    currShowLight = sceneObject().instanceId();
    DorvoDebug::Log("LoadLightmap---", static_cast<std::int32_t>(rendererList.size()), set, currShowLight);
    const Set& chosen = set <= 0 ? lightmapTexs : lightmapTexs2;
    // An absent set leaves the engine's textures alone, while one that is there but empty clears
    // them.
    if (set > 2 || !chosen) return;
    Lightmaps::mode = Lightmaps::Mode::nonDirectional;
    Lightmaps::textures = *chosen;
}

void TemplateLightmapData::dispose() {
    if (ToolUtils::isPC()) return;
    // The engine's list lets go of the textures before they are released. If another template
    // shows, its lightmaps stay.
    if (isShown()) Lightmaps::textures.clear();
    for (Set* set : {&lightmapTexs, &lightmapTexs2}) {
        if (!*set) continue;
        for (const Ref<Texture2D>& texture : **set)
            AssetSource::release(texture);  // only that: other copies of the template have the same ones
        // Makes the set absent, so a second call skips it and doesn't release the same textures
        // again.
        set->reset();
    }
}

// Scripts show the lightmaps of templates that never wake up, and those have no other last hook.
void TemplateLightmapData::dropListeners() {
    // The statics may belong to another template by now, and that one must still count as shown.
    if (isShown()) currShowLight = currShowDay = 0;
}

void RendererInfo::describe(ClassOf<RendererInfo>& it) {
    it.extends<Object>();
    it.field("renderer", &RendererInfo::renderer);
    it.field("lightmapIndex", &RendererInfo::lightmapIndex);
    it.field("lightmapOffsetScale", &RendererInfo::lightmapOffsetScale);
    it.field("isStatic", &RendererInfo::isStatic);
    it.field("pos", &RendererInfo::pos);
    it.field("rot", &RendererInfo::rot);
    it.field("scale", &RendererInfo::scale);
    it.field("name", &RendererInfo::name);
}
DORVO_CLASS(RendererInfo);

void TemplateLightmapData::describe(ClassOf<TemplateLightmapData>& it) {
    using Self = TemplateLightmapData;
    it.extends<Component>();
    it.operation("dispose", &Self::dispose);
    it.operation("SaveLightmap", &Self::SaveLightmap);
    it.operation("LoadLightmap", &Self::LoadLightmap);
    it.operation("renderLightMap", &Self::renderLightMap);
    it.variable("currShowDay", &Self::currShowDay);
    it.variable("currShowLight", &Self::currShowLight);
    it.field("lightmapTexs", &Self::lightmapTexs);
    it.field("lightmapTexs2", &Self::lightmapTexs2);
    it.field("rendererList", &Self::rendererList);
}
DORVO_CLASS(TemplateLightmapData);

void LightmapAssets::describe(ClassOf<LightmapAssets>& it) {
    it.extends<Component>();
    it.field("lightmapFar", &LightmapAssets::lightmapFar);
    it.field("lightmapNear", &LightmapAssets::lightmapNear);
}
DORVO_CLASS(LightmapAssets);

}  // namespace dorvo
