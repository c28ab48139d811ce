/*
 * Keeps the registry `dict`, which leads from a key to a loaded atlas. `putAtlas` registers the
 * first atlas for a key, has it parsed and passes it to `GuiStatistics`; a later one for the same
 * key can change only the record there. `getAtlas` therefore asks the record first and turns to
 * `dict`, under several spellings, when that has no atlas. Removal takes the entry out of `dict`
 * and then leaves it to the record whether the resources may go.
 */
#include "ui/atlases/DorvoThemeManager.h"

#include <algorithm>

#include "config/DorvoVer.h"
#include "core/DorvoDebug.h"
#include "engine/object/Collections.h"
#include "engine/object/Text.h"
#include "engine/scene/SceneObject.h"
#include "resources/ResLoadBundle.h"
#include "resources/ResManager.h"
#include "resources/ResTempData.h"
#include "script/DorvoCallLuaTool.h"
#include "ui/atlases/GuiStatistics.h"

namespace dorvo {
namespace {

// Null stands both for an object of another type and for a scene object without an atlas; callers
// report the two alike.
Ref<UIAtlas> atlasOn(const Ref<Object>& object) {
    Ref<SceneObject> holder = as<SceneObject>(object);
    return holder ? Ref<UIAtlas>(holder->get<UIAtlas>()) : nullptr;
}

}  // namespace

constinit FirstUse<Dictionary> DorvoThemeManager::dict{+[] { return create<Dictionary>(); }};
constinit std::vector<std::string> DorvoThemeManager::sharedAtlas;
constinit std::vector<std::string> DorvoThemeManager::keepCacheAtlas_a;

// As a static inside the function, the list is built at the first call, so `describe` can take its
// address in whatever order the statics of the program are set up.
std::vector<std::string>& DorvoThemeManager::commonAtlas_a() {
    static std::vector<std::string> names{"commonatlas", "common2atlas", "maskimgatlas_h", "korvaskatlas"};
    return names;
}

// `std::exchange` sets the flag and returns its old value, so only the first call fills the list.
// Calling `initSharedAtlas` directly fills it again if it has been emptied.
void DorvoThemeManager::init() {
    if (!std::exchange(inited_, true)) initSharedAtlas();
}

// The region prefix is read when the list is filled: a later change of `res_v` doesn't alter paths
// that are already there.
void DorvoThemeManager::initSharedAtlas() {
    if (!sharedAtlas.empty()) return;
    for (const char* path : {"atlas2/common/commonatlas", "atlas2/common2/common2atlas",
                             "atlas2/maskImg/maskimgatlas_h", "atlas2/korvask/korvaskatlas"})
        sharedAtlas.push_back(DorvoVer::res_v + path);
}

void DorvoThemeManager::putAtlas(const Ref<ResTempData>& request, const Ref<Object>& object) {
    const std::string& key = request->atlas();
    if (!object) return DorvoDebug::LogWarning("DorvoThemeManager error,", key);
    // One that was destroyed behind the registry's back holds no place: its key could never be loaded again.
    if (Ref<UIAtlas> first = dict->get(key).as<UIAtlas>()) return putAgain(*request, first, object);
    Ref<UIAtlas> atlas = atlasOn(object);
    if (!atlas) return DorvoDebug::LogError("theme is null,", key);
    DorvoDebug::Log("===putAtlas===", key, request->scene, atlas->getLowAtlasName());
    dict->set(key, atlas);
    // Comes before `addAtlas`, which looks at the atlas's first sprite to give a new record its
    // texture.
    take(*atlas, *request);
    GuiStatistics::addAtlas(atlas, request);
    DorvoDebug::themeLog(key, atlas);
}

/// Only the record changes: `dict` keeps the first.
void DorvoThemeManager::putAgain(ResTempData& request, const Ref<UIAtlas>& first, const Ref<Object>& object) {
    // `addAtlas` makes no record for a common atlas, so there may be nothing to update.
    Ref<GuiStatisticsItem2> record = GuiStatistics::getAtlas(first->getLowAtlasName());
    if (!record) return;
    record->add_scene(request.scene);
    // A record that has an atlas normally gains just the scene. Its atlas is replaced only if the
    // requested one is both from a downloaded package and common. A record without an atlas, such
    // as one made by `addAtlasTotal`, goes straight on and receives this one.
    if (record->atlas) {
        if (!GuiStatistics::inCacheAtlas(request.atlas()) || !GuiStatistics::isCommonAtlas(request.atlas())) return;
        DorvoDebug::loadLog("theme putAltas agian", request.atlas());
    }
    Ref<UIAtlas> atlas = atlasOn(object);
    if (!atlas) return DorvoDebug::LogError("theme is null,", request.atlas());
    // From here on `getAtlas` returns the newer atlas for this name, since it prefers the record
    // to `dict`.
    record->atlas = atlas;
    take(*atlas, request);
}

// Without a URL the atlas keeps the `resourceId` it has. An empty one tells `hold` that there is
// no resource to count references on.
void DorvoThemeManager::take(UIAtlas& atlas, ResTempData& request) {
    if (!request.url.empty()) atlas.resourceId = request.resIdNoScene();
    atlas.parser();
}

// The key should be in lower case, because the lookups search that way. The clash is tested before
// anything is stored, so a throw leaves `dict` as it was.
void DorvoThemeManager::putAtlas2(const std::string& key, const Ref<Object>& object) {
    Ref<UIAtlas> atlas = atlasOn(object);
    if (!atlas) return DorvoDebug::LogError("theme is null,", key);
    if (dict->find(key)) throw ArgumentError("there is an atlas \"" + key + "\" already");
    dict->set(key, atlas);
    atlas->parser();
}

// Unlike `getAtlas`, this tries just the one key, without adding or cutting "atlas" or the region.
bool DorvoThemeManager::containerAtlas(const std::string& key) {
    return !key.empty() && dict->find(text::toLower(key));
}

// An atlas without a `resourceId` counts as held, though no reference is added. Otherwise the
// resource must still have its entry in `ResManager`, which then takes the reference for the
// request.
bool DorvoThemeManager::hold(const Ref<UIAtlas>& atlas, const Ref<ResTempData>& request) {
    if (!atlas || atlas->resourceId.empty()) return atlas != nullptr;
    const Ref<ResLoadBundle> entry = ResManager::getResLoad(atlas->resourceId);
    if (entry) entry->addResRef(request);
    return entry != nullptr;
}

// The entry in `dict` goes in any case, but `Dispose` may refuse, and then the record stays in
// `GuiStatistics`. The empty scene takes no user away, as `add_scene` never stores an empty name.
// The local `record` keeps the object alive while it removes itself from the statistics.
void DorvoThemeManager::removeAtlas(const std::string& key) {
    if (key.empty()) return;
    dict->remove(text::toLower(key));
    if (Ref<GuiStatisticsItem2> record = GuiStatistics::getAtlas(key)) {
        record->clearResRef();
        record->Dispose("");
    }
}

void DorvoThemeManager::disposeAllAtlas() {
    DorvoDebug::Log("DorvoThemeManager.disposeAllAtlas");
    // `logs` returns a copy of the keys, so `removeAtlas` can change `dict` during the loop.
    for (const std::string& key : logs()) {
        auto isLacking = [&](const std::string& fragment) { return key.find(fragment) == key.npos; };
        // A key stays only if it contains every fragment: with "common" and "mask" in the list,
        // "commonatlas" is removed. With an empty list `any_of` is false and nothing is removed.
        if (std::ranges::any_of(keepCacheAtlas_a, isLacking)) removeAtlas(key);
    }
}

Ref<UIAtlas> DorvoThemeManager::getAtlas(const std::string& key) {
    // "atlas2/common/commonatlas" becomes "commonatlas". Without a slash `rfind` gives `npos`,
    // which plus 1 is 0, so the whole key remains.
    std::string name = key.substr(key.rfind('/') + 1);
    if (Ref<GuiStatisticsItem2> record = GuiStatistics::getAtlas(name); record && record->atlas) return record->atlas;
    Ref<UIAtlas> atlas = _getAtlas(name);
    // The second search puts the region in front. It is left out when there is no region, as it
    // would only repeat the first.
    return atlas || DorvoVer::res_v.empty() ? atlas : _getAtlas(DorvoVer::res_v + name);
}

// Tries the name as given and then its counterpart: "CommonAtlas" is sought as "commonatlas" and
// then as "common", while "common" is followed by "commonatlas".
Ref<UIAtlas> DorvoThemeManager::_getAtlas(const std::string& key) {
    constexpr std::string_view ending = "atlas";
    std::string name = text::toLower(key);
    if (Ref<UIAtlas> atlas = dict->get(name).as<UIAtlas>()) return atlas;
    if (name.ends_with(ending))
        name.resize(name.size() - ending.size());
    else
        name += ending;
    return dict->get(name).as<UIAtlas>();
}

std::vector<std::string> DorvoThemeManager::logs() {
    std::vector<std::string> keys;
    for (const auto& [key, atlas] : dict->entries) keys.push_back(key.toText());
    return keys;
}

// The panel has to be a scene object or a component that has an owner, since its transform is read
// at once. For a panel without a parent the message ends with the comma.
void DorvoThemeManager::openErrorConfirmWin(const Ref<Object>& panel) {
    Ref<Component> component = as<Component>(panel);
    Ref<SceneObject> object = component ? component->owner() : as<SceneObject>(panel);
    Ref<Transform> parent = object->transform().parent();
    std::string message = "error altas," + object->name() + "," + (parent ? parent->sceneObject().name() : "");
    DorvoDebug::LogWarning(message);
    DorvoCallLuaTool::callLua("DorvoLuaHooks.themeShowError", message);
}

// `hold` isn't registered here, so it serves the C++ side only.
void DorvoThemeManager::describe(ClassOf<DorvoThemeManager>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("init", &init);
    it.function("initSharedAtlas", &initSharedAtlas);
    it.function("putAtlas", &putAtlas);
    it.function("putAtlas2", &putAtlas2);
    it.function("containerAtlas", &containerAtlas);
    it.function("removeAtlas", &removeAtlas);
    it.function("disposeAllAtlas", &disposeAllAtlas);
    it.function("getAtlas", &getAtlas);
    it.function("logs", &logs);
    it.function("openErrorConfirmWin", &openErrorConfirmWin);
    it.variable("dict", &dict);
    it.variable("sharedAtlas", &sharedAtlas);
    it.variable("commonAtlas_a", &commonAtlas_a());
    it.variable("keepCacheAtlas_a", &keepCacheAtlas_a);
}
DORVO_CLASS(DorvoThemeManager);

}  // namespace dorvo
