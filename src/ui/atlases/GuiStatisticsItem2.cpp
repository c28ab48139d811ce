/*
 * Implements the record of one atlas: who uses it, what belongs to it and when that may go. Scenes
 * are added by `add_scene` and taken away by `Dispose`. Once no scene, extra hold or rule of
 * `GuiStatistics` keeps the atlas, `Dispose` removes the record from the statistics, unloads the
 * assets and clears the references.
 */
#include "ui/atlases/GuiStatisticsItem2.h"

#include <algorithm>

#include "base/ToolUtils.h"
#include "core/DorvoDebug.h"
#include "engine/assets/AssetSource.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Texture.h"
#include "engine/object/Text.h"
#include "ui/atlases/GuiStatistics.h"

namespace dorvo {

void GuiStatisticsItem2::setName(const std::string& name) { name_ = text::toLower(name); }

// A scene counts once however often it asks: after two calls with the same scene, one `Dispose`
// for it takes it away entirely.
void GuiStatisticsItem2::add_scene(const std::string& scene) {
    if (scene.empty() || std::ranges::count(scenes_, scene) > 0) return;
    scenes_.push_back(scene);
    add_ed = true;
}

// At -1 the counter is off and stays so; from any other value it rises by one with each call.
void GuiStatisticsItem2::checkAdd() {
    if (dispose_n != -1) ++dispose_n;
}

bool GuiStatisticsItem2::isKept() const { return !scenes_.empty() || ref_total > 0 || GuiStatistics::isKept(name_); }

bool GuiStatisticsItem2::Dispose(const std::string& scene) {
    std::erase(scenes_, scene);
    if (isKept()) return false;
    GuiStatistics::removeCacheAtlas(name_);
    // This drops the reference that the statistics hold, so the caller must have its own: the
    // lines below still use the record.
    GuiStatistics::removeAtlas(name_);
    ref_total = 0;
    dispose_n = -1;
    // Must precede the clearing of the fields, as it releases what `material` and `texture` refer
    // to.
    unload(scene);
    material = nullptr;
    texture = nullptr;
    atlas = nullptr;
    resData = nullptr;
    return true;
}

/// Developers keep their pictures.
void GuiStatisticsItem2::unload(const std::string& scene) {
    // Only a release build that isn't on a PC gets past this to release the assets. Elsewhere the
    // call just logs, and `Dispose` still clears the references.
    if (!ToolUtils::isRelease() || ToolUtils::isPC()) {
        const char* nothing = texture || atlas ? "" : "1";
        return DorvoDebug::loadLog("11111release texture", name_, bool(texture), bool(atlas), add_ed, nothing, scene);
    }
    DorvoDebug::loadLog("release texture", name_, bool(material), bool(texture), scene);
    if (material) AssetSource::release(material);
    if (texture) AssetSource::release(texture);
}

void GuiStatisticsItem2::describe(ClassOf<GuiStatisticsItem2>& it) {
    it.extends<Object>();
    it.constructor();
    it.operation("getScenes", &GuiStatisticsItem2::getScenes);
    it.operation("clearResRef", &GuiStatisticsItem2::clearResRef);
    it.operation("checkAdd", &GuiStatisticsItem2::checkAdd);
    // Scripts may leave the scene out. It then becomes an empty name, which takes no scene away
    // and only tests whether the record can go.
    it.operation(
        "Dispose",
        +[](GuiStatisticsItem2& self, std::optional<std::string> scene) { return self.Dispose(scene.value_or("")); });
    it.property("name", &GuiStatisticsItem2::name, &GuiStatisticsItem2::setName);
    it.property("material", &GuiStatisticsItem2::material);
    it.property("texture", &GuiStatisticsItem2::texture);
    it.property("atlas", &GuiStatisticsItem2::atlas);
    it.property("resData", &GuiStatisticsItem2::resData);
    it.property("ref_total", &GuiStatisticsItem2::ref_total);
}
DORVO_CLASS(GuiStatisticsItem2);

}  // namespace dorvo
