/*
 * Keeps a record for each atlas name, with the scenes that use the atlas and the objects that
 * belong to it. Uses come in through the `add` functions, where `recordOf` makes a record that is
 * lacking, while `getAtlas` only looks. A record asks `isKept` before it lets go of its resources,
 * and then takes itself out through `removeAtlas`. Two lists of names stand beside the records:
 * common atlases, which are exempt from release, and those from downloaded packages, whose sprites
 * `setImageSprite` can exchange.
 */
#include "ui/atlases/GuiStatistics.h"

#include <algorithm>

#include "core/DorvoDebug.h"
#include "engine/object/Collections.h"
#include "engine/object/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "resources/ResTempData.h"
#include "scene/SceneEnum.h"
#include "ui/atlases/DorvoThemeManager.h"

namespace dorvo {
namespace {

// Compares exactly, so where case shouldn't matter the caller has to lower the name first.
bool isAmong(const std::vector<std::string>& names, const std::string& name) {
    return std::ranges::find(names, name) != names.end();
}

}  // namespace

constinit FirstUse<Dictionary> GuiStatistics::atlasCache{+[] { return create<Dictionary>(); }};
constinit std::vector<std::string> GuiStatistics::commonAtlas;
constinit std::vector<std::string> GuiStatistics::haveCacheAtlass;

// Uses ----------------------------------------------------------------------------------------------------------------

void GuiStatistics::addAtlas(const Ref<UIAtlas>& atlas, const Ref<ResTempData>& request) {
    if (!atlas) return;
    // The record goes under the atlas's own name, not the request's key.
    // `DorvoThemeManager::putAgain` looks it up by the same name.
    std::string name = atlas->getLowAtlasName();
    if (name.empty()) return DorvoDebug::LogError("atlas name is null", atlas->sceneObject().name(), request->atlas());
    if (isCommonAtlas(name)) return;
    // Has to be asked before `recordOf`, which creates the record and would make every atlas look
    // known.
    bool isNew = !checkatlasCache(name);
    Ref<GuiStatisticsItem2> record = recordOf(name);
    record->atlas = atlas;
    record->add_scene(request->scene);
    // A record that was there already takes the newer atlas and the scene, but keeps its request
    // data and texture.
    if (!isNew) return;
    // The record gets a request object of its own, filled by `copy3`, instead of holding on to the
    // caller's.
    record->resData = create<ResTempData>();
    request->copy3(*record->resData);
    // The first sprite's texture stands for the whole atlas. With no sprites, or a null first one,
    // the record's texture stays unset.
    if (!atlas->sprites().empty() && atlas->sprites().front()) record->texture = atlas->sprites().front()->texture();
}

// An empty scene still makes a record, but `add_scene` adds no user to it.
void GuiStatistics::addAtlasTotal(const Ref<ResTempData>& request) {
    if (request && !isCommonAtlas(request->atlas())) recordOf(request->atlas())->add_scene(request->scene);
}

// The texture's name, in lower case, serves as the atlas name. A record made here has a texture
// but no atlas, so `DorvoThemeManager::getAtlas` passes over it and searches `dict`.
void GuiStatistics::addAtlasTotal(const Ref<Texture>& texture, const std::string& scene) {
    if (!texture || scene.empty()) return;
    std::string name = text::toLower(texture->name());
    if (isCommonAtlas(name)) return;
    Ref<GuiStatisticsItem2> record = recordOf(name);
    record->texture = texture;
    record->add_scene(scene);
}

// Makes no record: for an unknown name, or one with capitals, nothing happens.
void GuiStatistics::addAtlasByScene(const std::string& name, const std::string& scene) {
    if (Ref<GuiStatisticsItem2> record = atlasCache->get(name).as<GuiStatisticsItem2>()) record->add_scene(scene);
}

// Only lowers the count; nothing is released until `Dispose` is called on the record. Zero and
// anything below it mean that there is no extra hold.
void GuiStatistics::removeAtlasTotal(const std::string& name) {
    if (Ref<GuiStatisticsItem2> record = getAtlas(name)) --record->ref_total;
}

// Records -------------------------------------------------------------------------------------------------------------

Ref<GuiStatisticsItem2> GuiStatistics::recordOf(const std::string& name) {
    Ref<GuiStatisticsItem2> record = atlasCache->get(name).as<GuiStatisticsItem2>();
    if (record) return record;
    record = create<GuiStatisticsItem2>();
    // `setName` lowers the name, but the dictionary key stays as given. Both must be equal,
    // because `Dispose` removes the record by its own name; hence callers pass lower case.
    record->setName(name);
    atlasCache->set(name, record);
    return record;
}

Ref<GuiStatisticsItem2> GuiStatistics::getAtlas(const std::string& name) {
    return name.empty() ? nullptr : atlasCache->get(text::toLower(name)).as<GuiStatisticsItem2>();
}

// Drops just the entry in the dictionary. The record lives on while someone else holds a
// reference, and its resources aren't touched.
void GuiStatistics::removeAtlas(const std::string& name) {
    if (!name.empty()) atlasCache->remove(name);
}

std::vector<std::string> GuiStatistics::logs() {
    std::vector<std::string> names;
    for (const auto& [name, record] : atlasCache->entries) names.push_back(name.text());
    return names;
}

// Common atlases ------------------------------------------------------------------------------------------------------

bool GuiStatistics::isCommonAtlas(const std::string& name) { return isAmong(commonAtlas, name); }

// Only the lookup of the record ignores case; the other comparisons need the name in lower case,
// as records pass it. One extra hold is enough to keep an atlas that no scene uses.
bool GuiStatistics::isKept(const std::string& name) {
    const Ref<GuiStatisticsItem2> record = getAtlas(name);
    return (record && record->ref_total > 0) || isCommonAtlas(name) ||
           isAmong(DorvoThemeManager::commonAtlas_a(), name) || name == "loginatlas" || name == "clickatlas";
}

// Marks the name alone: no atlas is registered and no record made. From then on `addAtlas` and
// `addAtlasTotal` ignore it.
void GuiStatistics::addCommonAtlas(const std::string& name) {
    if (isCommonAtlas(name)) return;
    commonAtlas.push_back(name);
    DorvoDebug::themeLog("add common atlas", name);
}

void GuiStatistics::addCommonAtlas(const Ref<UIAtlas>& atlas, const std::string&) {
    // A record under the scene object's name means that the atlas is known, and the call ends
    // quietly. A clash under the atlas's own name, tested next, is an error.
    if (!atlas || checkatlasCache(atlas->sceneObject().name())) return;
    std::string name = atlas->getLowAtlasName();
    // Both dictionaries are checked before either changes, so a throw leaves no half-registered
    // atlas behind.
    if (atlasCache->find(name) || DorvoThemeManager::dict->find(name))
        throw ArgumentError("there is an atlas \"" + name + "\" already");
    atlas->parser();
    Ref<GuiStatisticsItem2> record = recordOf(name);
    record->atlas = atlas;
    record->add_scene(SceneEnum::scene0);
    // The name may be in the list already, through the overload that takes only a name.
    if (!isCommonAtlas(name)) commonAtlas.push_back(name);
    DorvoThemeManager::dict->set(name, atlas);
    DorvoDebug::loadLog("add common atlas/" + name);
}

// Atlases out of downloaded packages ----------------------------------------------------------------------------------

bool GuiStatistics::inCacheAtlas(const std::string& name) { return isAmong(haveCacheAtlass, text::toLower(name)); }

// Stored in lower case and at most once, so that `inCacheAtlas` finds it in any case and a single
// removal is enough.
void GuiStatistics::addCacheAtlas(const std::string& name) {
    if (!name.empty() && !inCacheAtlas(name)) haveCacheAtlass.push_back(text::toLower(name));
}

void GuiStatistics::removeCacheAtlas(const std::string& name) { std::erase(haveCacheAtlass, text::toLower(name)); }

void GuiStatistics::setImageSprite(const Ref<Image>& image) {
    if (!toggle_1 || !image || !image->sprite() || !image->sprite()->texture()) return;
    // The name of the sprite's texture is taken as the name of its atlas. If that isn't from a
    // downloaded package, or isn't loaded, the image keeps its sprite.
    const std::string& name = image->sprite()->texture()->name();
    Ref<UIAtlas> atlas = inCacheAtlas(name) ? DorvoThemeManager::getAtlas(name) : nullptr;
    if (atlas) image->setSprite(atlas->getSprite(image->sprite()->name()));
}

void GuiStatistics::describe(ClassOf<GuiStatistics>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("addAtlas", &addAtlas);
    // Overloads share one script name; each lambda settles which of them is meant by its argument
    // types.
    it.function("addAtlasTotal", +[](Ref<ResTempData> request) { addAtlasTotal(request); });
    it.function("addAtlasTotal", +[](Ref<Texture> texture, std::string scene) { addAtlasTotal(texture, scene); });
    it.function("addAtlasByScene", &addAtlasByScene);
    it.function("removeAtlasTotal", &removeAtlasTotal);
    it.function("getAtlas", &getAtlas);
    it.function("checkatlasCache", &checkatlasCache);
    it.function("removeAtlas", &removeAtlas);
    it.function("logs", &logs);
    it.function("addCommonAtlas", +[](std::string name) { addCommonAtlas(name); });
    it.function("addCommonAtlas", +[](Ref<UIAtlas> atlas, std::string path) { addCommonAtlas(atlas, path); });
    it.function("isCommonAtlas", &isCommonAtlas);
    it.function("addCacheAtlas", &addCacheAtlas);
    it.function("removeCacheAtlas", &removeCacheAtlas);
    it.function("inCacheAtlas", &inCacheAtlas);
    it.function("setImageSprite", &setImageSprite);
    it.function("Update", &Update);
    it.function("disposeAtlasByScene", &disposeAtlasByScene);
    it.variable("toggle_1", &toggle_1);
    it.variable("atlasCache", &atlasCache);
}
DORVO_CLASS(GuiStatistics);

}  // namespace dorvo
