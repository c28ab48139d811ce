/*
 * Gives the scripts short calls that load templates, materials and sounds through a new
 * DorvoAssetLoader each time, and calls that release what was loaded under the name of a pop-up or
 * scene. The larger removals also clear the timers, containers or app listeners kept under that
 * name. Two guards set flags of the resource registry for the length of such a call and set them
 * back when it ends, also when an exception passes through.
 */
#include "resources/DorvoGameCache.h"

#include "app/DorvoGame.h"
#include "config/DorvoCore.h"
#include "core/TimeManager.h"
#include "engine/assets/Resources.h"
#include "resources/DorvoSceneEnum.h"
#include "resources/EngObjectEnum.h"
#include "resources/ResLoadScene.h"
#include "resources/ResManager.h"
#include "scene/SceneEnum.h"
#include "services/DorvoLuaIO.h"
#include "ui/DorvoUITools.h"
#include "ui/widgets/lists/DorvoContainerCompItem.h"

namespace dorvo {
namespace {

// Overwrites the type in the caller's own request, and must do so before load makes its copy. A
// request that load refuses still yields a loader, but one that has begun nothing and will raise
// no event.
Ref<DorvoAssetLoader> loadAs(std::int32_t type, const Ref<ResTempData>& request) {
    request->type = type;
    Ref<DorvoAssetLoader> loader = create<DorvoAssetLoader>();
    loader->load(request);
    return loader;
}

/// While it lives, and if asked to, the registry releases without a countdown.
struct ReleasingAtOnce {
    explicit ReleasingAtOnce(bool isAsked) : isAsked(isAsked) {
        if (isAsked) DorvoLuaIO::setLaterDisposeResBool(false);
    }
    // Writes true and not the former value, so these guards don't nest: an inner one would switch
    // the countdown on again while the outer one still lives.
    ~ReleasingAtOnce() {
        if (isAsked) DorvoLuaIO::setLaterDisposeResBool(true);
    }
    const bool isAsked;
};

/// While it lives, no loader takes over from one that ends: the others of its scene are about to end too.
struct NoTakingOver {
    NoTakingOver() { ResManager::loaderUnload_enabled = false; }
    ~NoTakingOver() { ResManager::loaderUnload_enabled = true; }
};

}  // namespace

Ref<DorvoAssetLoader> DorvoGameCache::createFromRes(const Ref<ResTempData>& request) {
    return loadAs(EngObjectEnum::Sceneobject_t, request);
}
Ref<DorvoAssetLoader> DorvoGameCache::createMaterial(const Ref<ResTempData>& request) {
    return loadAs(EngObjectEnum::Material_t, request);
}
Ref<DorvoAssetLoader> DorvoGameCache::createAudio(const Ref<ResTempData>& request) {
    return loadAs(EngObjectEnum::AudioClip_t, request);
}

// A load that throws and a template that isn't there end in the same handler, since the missing
// one is thrown as an Error too. Only assetId names the template; the url plays no part.
Ref<SceneObject> DorvoGameCache::immediateCreateFromRes(const Ref<ResTempData>& request) {
    try {
        const Ref<SceneObject> original = Resources::load<SceneObject>(request->assetId);
        if (!original) throw Error("there is no such template");
        Ref<SceneObject> copy = original->copy();
        if (request->parent) DorvoUITools::addChild(copy, request->parent, true);
        return copy;
    } catch (const Error& error) {
        LogError("createFromRes null,", request->resId(), error.what());
        return nullptr;
    }
}

void DorvoGameCache::removeByPopup(const std::string& popupName, bool immediate) {
    if (popupName.empty()) return;
    // Made before the other guard, so it ends after it. The log line below then shows the flag
    // that is in force for this removal.
    const ReleasingAtOnce atOnce(immediate);
    DorvoDebug::loadLog("removeByPopup Dispose,", popupName, ResManager::laterDisposeResBool);
    const NoTakingOver alone;
    ResManager::removeByScene(popupName);
    DorvoContainerCompItem::removeAll(popupName);
    TimeManager::Instance()->removeAllTimeByDomain(popupName);
}

void DorvoGameCache::removeByScene(const std::string& previousScene, const std::string& currentScene, bool immediate) {
    const ReleasingAtOnce atOnce(immediate);
    DorvoDebug::loadLog("removeByScene Dispose,", previousScene, currentScene, ResManager::laterDisposeResBool);
    // These two scenes are released at each change, whichever scene is left. It happens before
    // NoTakingOver exists, so a loader of another scene may still take over a load that ends here.
    ResManager::removeByScene(DorvoSceneEnum::scene70);
    ResManager::removeByScene(DorvoSceneEnum::scene80);
    // Texts go by their type, not by their scene, and only on the way into scene3.
    if (currentScene == SceneEnum::scene3) ResManager::removeByType(EngObjectEnum::TextAsset_t);
    // The app listeners of scene2 stay when it is left. The game may not exist yet, so it is
    // tested before use.
    if (previousScene != SceneEnum::scene2 && DorvoCore::game)
        DorvoCore::game->removeAllAppEventByDomain(previousScene);
    // From here on the loaders that end belong to the scene being left, so none of them should
    // pass its load to the next.
    const NoTakingOver alone;
    ResManager::removeByScene(previousScene);
    TimeManager::Instance()->removeAllTimeByDomain(previousScene);
}

// Uses neither guard: the release follows the countdown flag as it stands, and another loader may
// take over a load that ends. Timers and listeners under this name remain.
void DorvoGameCache::removeDomain(const std::string& scene) {
    DorvoDebug::loadLog("removeDomain Dispose,", scene);
    ResManager::removeByScene(scene);
}

void DorvoGameCache::removeFromCache(const Ref<ResTempData>& request, bool immediate) {
    ResManager::removeFromCache(request, immediate);
}

std::int32_t DorvoGameCache::getTotalInScene(const std::string& scene) { return ResLoadScene::getTotalInScene(scene); }

void DorvoGameCache::describe(ClassOf<DorvoGameCache>& it) {
    it.extends<DorvoDyBehaviour>();
    it.constructor();
    it.function("createFromRes", &DorvoGameCache::createFromRes);
    it.function("createMaterial", &DorvoGameCache::createMaterial);
    it.function("createAudio", &DorvoGameCache::createAudio);
    it.function("immediateCreateFromRes", &DorvoGameCache::immediateCreateFromRes);
    it.function("removeByPopup", &DorvoGameCache::removeByPopup);
    it.function("removeByScene", &DorvoGameCache::removeByScene);
    it.function("removeDomain", &DorvoGameCache::removeDomain);
    it.function("removeFromCache", &DorvoGameCache::removeFromCache);
    it.function("getTotalInScene", &DorvoGameCache::getTotalInScene);
    it.function("isTemplate", &DorvoGameCache::isTemplate);
}

void DorvoGameCacheData::describe(ClassOf<DorvoGameCacheData>& it) {
    it.extends<ResTempData>();
    it.constructor();
}
DORVO_CLASS(DorvoGameCache);
DORVO_CLASS(DorvoGameCacheData);

}  // namespace dorvo
