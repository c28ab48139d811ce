/*
 * Connects loaders with the registry's entries and runs the countdowns that release them. A
 * request enters through loader, which passes it to the ResLoadScene of its scene's name; the
 * loader later reports through loaderComplete2, loaderComplete, assetloaderComplete or
 * loaderError, and each looks the entry up again, since it may have gone in the meantime. Entries
 * are let go by scene, by type or by request, at once or by way of resAssets, the list that
 * resUpdate walks. Registered scene names are kept in a set of their own, apart from the
 * ResLoadScene objects, so a scene can have one without the other.
 */
#include "resources/ResManager.h"

#include <algorithm>
#include <set>

#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "core/DorvoDebug.h"
#include "core/DorvoTimeUtils.h"
#include "engine/assets/AssetPackage.h"
#include "engine/object/Text.h"
#include "resources/DorvoSceneEnum.h"
#include "resources/IDorvoLoader.h"
#include "resources/ResLoadScene.h"
#include "resources/ResTempData.h"
#include "resources/loading/Kept.h"
#include "resources/queues/ResLoadQueue.h"
#include "scene/SceneEnum.h"
#include "update/VersionControl.h"

namespace dorvo {
namespace {

// In the order of their first request.
auto& sceneDict() { return kept<std::vector<Ref<ResLoadScene>>, ResManager>(); }

// Creates the object on the first request for a name, so a name occurs once in the list. The list
// only grows here, and a linear search is enough for a handful of scenes.
Ref<ResLoadScene> sceneNamed(const std::string& name) {
    for (const Ref<ResLoadScene>& scene : sceneDict())
        if (scene->scene == name) return scene;
    Ref<ResLoadScene> scene = create<ResLoadScene>();
    scene->scene = name;
    return sceneDict().emplace_back(scene);
}

auto& shownScenes() { return kept<std::set<std::string>, ResManager>(); }

/// For what a loader reports. `label` is logged when its resource is gone.
Ref<ResLoadBundle> entryOrWarning(const Ref<ResTempData>& request, const char* label) {
    // The request must not be null, as the warning reads its id.
    Ref<ResLoadBundle> entry = ResLoadScene::getResLoad(request);
    if (!entry) DorvoDebug::LogWarning(label, request->resId());
    return entry;
}

}  // namespace

Ref<AssetPackage> ResManager::resoucesab;
// constinit makes the compiler refuse an initialiser that would have to run at startup, so the
// wrapper is ready before other static objects are built. The lambda makes the dictionary itself.
constinit FirstUse<Dictionary> ResManager::resouce_lists{+[] { return create<Dictionary>(); }};
std::vector<Ref<IlaterDispose>> ResManager::resAssets;
std::vector<std::string> ResManager::tmp_scs;

void ResManager::init() {
    using Own = DorvoSceneEnum;
    for (const char* scene : {Own::scene50, Own::scene60, Own::scene70, Own::scene80, Own::scene90, Own::scene100,
                              Own::scene1, SceneEnum::scene0, "PlotScene"})
        registerScene(scene);
}

// An empty name is ignored. insert reports true only for a new name, so registering a scene twice
// logs once and changes nothing.
void ResManager::registerScene(const std::string& scene, bool) {
    if (!scene.empty() && shownScenes().insert(scene).second) DorvoDebug::loadLog("registerScene,", scene);
}

/// Only a scene that wasn't registered for good could leave, and all are: a pop-up that opens again counts on it.
void ResManager::unRegsterScene(const std::string&) {}

bool ResManager::sceneIsShow(const std::string& scene) { return shownScenes().contains(scene); }

// Lists each file of the package under a short name: "assets/gui/resources/ui/icon.png" becomes
// "ui/icon". The cut is at the first dot, so "ui/a.b.png" becomes "ui/a". When two files share a
// short name, as "ui/icon.png" and "ui/icon.jpg" do, the first keeps it and the second is only
// logged. ResTempData::getValue2 searches in lower case, so a short name with capitals wouldn't be
// found.
void ResManager::setResoucesAB(const Ref<AssetPackage>& package) {
    resoucesab = package;
    for (const std::string& name : package->names()) {
        std::string shortName = text::replace(name, "assets/gui/resources/", "");
        shortName = shortName.substr(0, shortName.find('.'));
        if (resouce_lists->find(shortName))
            DorvoDebug::LogWarning(">>", name);
        else
            resouce_lists->set(shortName, name);
    }
}

bool ResManager::checkResHaveUpdate(const Ref<ResTempData>& request) {
    // The cleaned url is written back, so the request changes even when the answer is false.
    request->url = StringUtils::remove2Line(request->url);
    if (StringUtils::isHTTP(request->url) || !request->checkURLBool) return false;
    bool found = false;
    // A release build asks for each url that gets this far. Other builds skip the question when
    // the request wants the local resources, and the answer is then false.
    if (ToolUtils::isRelease() || !request->userResourcesLoad)
        VersionControl::checkNewUIFile(request->url, nullptr, found);
    return found;
}

Ref<ResLoadBundle> ResManager::getResLoad(const Ref<ResTempData>& request) { return ResLoadScene::getResLoad(request); }
Ref<ResLoadBundle> ResManager::getResLoad(const std::string& id) { return ResLoadScene::getResLoad(id); }

Ref<ResData> ResManager::getRes(const Ref<ResTempData>& request) {
    Ref<ResLoadBundle> entry = getResLoad(request);
    return entry ? entry->assetData : nullptr;
}

Ref<AssetPackage> ResManager::getBundle(const Ref<ResTempData>& request) {
    Ref<ResData> record = getRes(request);
    return record ? record->getAsset() : nullptr;
}

bool ResManager::checkLoadComplete(const Ref<ResTempData>& request, bool isAsset) {
    Ref<ResLoadBundle> entry = getResLoad(request);
    return entry && entry->serves(*request, isAsset);
}

// For loaders ---------------------------------------------------------------------------------------------------------

void ResManager::loader(const Ref<ResTempData>& request, bool isAsset) {
    // Without a scene there is no holder to note, so the request gets no entry and nothing is
    // called back.
    if (request->scene.empty())
        DorvoDebug::LogWarning("ResManager scene is null", request->resId());
    else
        sceneNamed(request->scene)->loader(request, isAsset);
}

// False tells the loader that its entry went while it was loading; nothing is stored then.
bool ResManager::loaderComplete2(const Ref<ResTempData>& request) {
    Ref<ResLoadBundle> entry = entryOrWarning(request, "loaderComplete error222,");
    if (!entry) return false;
    DorvoDebug::loadLog("ResManager , res loader complete2222,", request->resId(), request->asset != nullptr);
    entry->loaderComplete2(request);
    return true;
}

// When the entry is gone, the comma expression still runs `answer` before it returns false, so the
// loader's own listeners aren't left waiting. Otherwise the entry receives `answer` and decides
// when it runs. `answer` must hold a function, since calling an empty std::function throws.
bool ResManager::loaderComplete(const Ref<ResTempData>& request, const std::function<void()>& answer) {
    Ref<ResLoadBundle> entry = entryOrWarning(request, "loaderComplete error,");
    if (!entry) return answer(), false;
    DorvoDebug::loadLog("ResManager , res loader complete,", request->resId(), request->asset != nullptr);
    entry->loaderComplete(request, answer);
    return true;
}

bool ResManager::assetloaderComplete(const Ref<ResTempData>& request, const Ref<Object>& object,
                                     const std::function<void()>& answer) {
    if (!object) DorvoDebug::LogWarning2("asset res not find", request->resId());
    Ref<ResLoadBundle> entry = getResLoad(request);
    // A missing object and a missing entry end the same way: the listeners are told and the caller
    // gets false. Only the missing object is warned about; the entry isn't told of it here.
    if (!object || !entry) return answer(), false;
    DorvoDebug::loadLog("ResManager , res assetloader complete,", request->resId(), true);
    entry->assetloaderComplete(request, object, answer);
    return true;
}

void ResManager::loaderError(const Ref<ResTempData>& request, bool isAsset) {
    if (Ref<ResLoadBundle> entry = getResLoad(request)) entry->loaderError(request, isAsset);
}

// Passes on the request's scene and not the entry's, because a shared entry keeps the name of the
// scene that created it, which may not be the one letting go.
void ResManager::loaderUnload(const Ref<ResTempData>& request, const Ref<IResManage>& loader) {
    if (request) loaderUnload(getResLoad(request), request->scene, loader);
}

void ResManager::loaderUnload(const Ref<ResLoadBundle>& entry, const std::string& scene,
                              const Ref<IResManage>& loader) {
    if (!entry || !loader || !loaderUnload_enabled) return;
    // leave has to come first, as it takes the loader off the entry even when the load has
    // finished. Only if it answers true and neither completion flag is set does the scene let go
    // below; a finished resource stays until its scene releases it.
    if (!entry->leave(loader) || entry->isCompleted() || entry->isCompleted2()) return;
    DorvoDebug::loadLog("loaderUnload", entry->resIdNoScene, scene);
    entry->laterDispose(scene);
}

void ResManager::loaderStartNextUnload(const Ref<ResTempData>& request, const Ref<IResManage>& loader, bool) {
    // Here leave is called only for its effect and its answer is dropped. loaderUnload_enabled has
    // no say in this path.
    if (Ref<ResLoadBundle> entry = getResLoad(request); entry && loader) entry->leave(loader);
}

// Releases nothing: it logs and tells whether the resource is still listed.
bool ResManager::assetloaderUnload(const Ref<ResTempData>& request) {
    if (!getResLoad(request)) return false;
    DorvoDebug::loadLog("ResManager , assetloaderUnload,", request->resId());
    return true;
}

// Letting go ----------------------------------------------------------------------------------------------------------

void ResManager::removeByScene(const std::string& scene) {
    ResLoadScene::removeByScene(scene);
    ResLoadQueue::stop(scene);
    unRegsterScene(scene);
}

void ResManager::removeByType(std::int32_t type) {
    // Walks a copy, because a release could lead to a request for a new scene, and sceneNamed
    // would then grow the list under the loop.
    for (const Ref<ResLoadScene>& scene : std::vector(sceneDict())) scene->removeByType(type);
}

// May remove two entries, since a url with a query and the same url without it can have different
// keys. For "ui/a.png?v=2", getURL cuts the query and returns "ui/a.png", so the first key is
// "ui/a.png/". Once the query is erased from the url, getURL also takes off the image ending, and
// the second key is "ui/a/".
void ResManager::removeFromCache(const Ref<ResTempData>& request, bool immediately) {
    if (!request) return;
    Ref<ResTempData> looked = request->createCopyData();  // a look shortens the url
    ResLoadScene::removeRes(looked, immediately);
    const std::size_t query = looked->url.find('?');
    if (query == std::string::npos) return;
    const Ref<ResLoadBundle> first = getResLoad(looked);
    looked->url.erase(query);
    // For "ui/a.prefab?v=2" both keys are "ui/a.prefab/", and the comparison keeps the same entry
    // from being released twice. It also covers the case where neither key has an entry.
    if (getResLoad(looked) != first) ResLoadScene::removeRes(looked, immediately);
}

// Null and repeated items are refused, so an item is checked once a frame however often it is
// added.
void ResManager::addResAssets(const Ref<IlaterDispose>& item) {
    if (item && std::ranges::find(resAssets, item) == resAssets.end()) resAssets.push_back(item);
}

void ResManager::removeResAssets(const Ref<IlaterDispose>& item) { std::erase(resAssets, item); }

void ResManager::resUpdate() {
    // Cleared ahead of the early return, so that names from the last frame don't linger when
    // nothing counts down.
    tmp_scs.clear();
    if (resAssets.empty()) return;
    const std::int32_t frame = DorvoTimeUtils::frameCount();
    // Being static, it must not be refilled during a walk: resUpdate may not be called from within
    // checkAdd or checkDispose.
    static std::vector<Ref<IlaterDispose>> pending;  // a release changes the list; this keeps its room
    pending.assign(resAssets.begin(), resAssets.end());
    // Every item gets checkAdd before the first checkDispose, so no release depends on where an
    // item stands in the list. Items added during the walk wait for the next frame.
    for (const Ref<IlaterDispose>& item : pending)
        if (item) item->checkAdd(frame);
    // A true answer from checkDispose means that the item is done and leaves the list. An empty
    // slot goes too.
    for (const Ref<IlaterDispose>& item : pending)
        if (!item || item->checkDispose(frame)) removeResAssets(item);
    // Drops the references now, or released items would live on until the next frame.
    pending.clear();
}

void ResManager::disposeNow() {
    const std::int32_t frame = DorvoTimeUtils::frameCount();
    auto goes = [frame](const Ref<IlaterDispose>& item) { return item && item->disposeNow(frame); };
    // any_of stops at the first item that goes, and the next round starts from a fresh copy,
    // because one release may free or remove others. The loop ends after a round in which none
    // goes. An item that has answered true must therefore leave the list or answer false from then
    // on, or the loop never ends.
    while (std::ranges::any_of(std::vector(resAssets), goes)) {
    }
}

// Starts with the number of items that count down, followed by the scenes in the order of their
// first request.
std::vector<std::string> ResManager::log() {
    std::vector<std::string> lines{"wait dispose," + std::to_string(resAssets.size())};
    for (const Ref<ResLoadScene>& scene : sceneDict())
        for (std::string& line : scene->log()) lines.push_back(std::move(line));
    return lines;
}

void ResManager::describe(ClassOf<ResManager>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("init", &ResManager::init);
    it.function("setResoucesAB", &ResManager::setResoucesAB);
    it.function("loader", &ResManager::loader);
    it.function("loaderStartNextUnload", &ResManager::loaderStartNextUnload);
    // Scripts pass no listener, so an empty lambda stands in: loaderComplete calls `answer`
    // without testing it.
    it.function("loaderComplete", +[](Ref<ResTempData> request) { return loaderComplete(request, [] {}); });
    it.function("loaderComplete2", &ResManager::loaderComplete2);
    it.function("loaderError", &ResManager::loaderError);
    it.function(
        "assetloaderComplete",
        +[](Ref<ResTempData> request, Ref<Object> object) { return assetloaderComplete(request, object, [] {}); });
    it.function("assetloaderUnload", &ResManager::assetloaderUnload);
    it.function("checkLoadComplete", &ResManager::checkLoadComplete);
    it.function("getRes", &ResManager::getRes);
    it.function("getBundle", &ResManager::getBundle);
    it.function("removeByScene", &ResManager::removeByScene);
    it.function("removeByType", &ResManager::removeByType);
    it.function("removeFromCache", &ResManager::removeFromCache);
    it.function("log", &ResManager::log);
    it.function("addResAssets", &ResManager::addResAssets);
    it.function("removeResAssets", &ResManager::removeResAssets);
    it.function("resUpdate", &ResManager::resUpdate);
    it.function("disposeNow", &ResManager::disposeNow);
    it.function("registerScene", &ResManager::registerScene);
    it.function("unRegsterScene", &ResManager::unRegsterScene);
    it.function("sceneIsShow", &ResManager::sceneIsShow);
    it.function("checkResHaveUpdate", &ResManager::checkResHaveUpdate);
    it.function("getResLoad", +[](Ref<ResTempData> request) { return getResLoad(request); });
    it.function("getResLoad", +[](std::string id) { return getResLoad(id); });
    it.function(
        "loaderUnload", +[](Ref<ResTempData> request, Ref<IResManage> loader) { loaderUnload(request, loader); });
    // Scripts still call these two, which have never had an effect.
    it.function("loader2", +[](Ref<ResTempData>, Ref<ResLoadQueueItem>, bool) {});
    it.function("disposeAllResAssets", +[] {});
    it.variable("resoucesab", &ResManager::resoucesab);
    it.variable("resouce_lists", &ResManager::resouce_lists);
    it.variable("loaderUnload_enabled", &ResManager::loaderUnload_enabled);
    it.variable("resAssets", &ResManager::resAssets);
    it.variable("tmp_scs", &ResManager::tmp_scs);
    it.variable("laterDisposeResBool", &ResManager::laterDisposeResBool);
}
DORVO_CLASS(ResManager);

}  // namespace dorvo
