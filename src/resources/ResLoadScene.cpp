/*
 * Keeps the dictionary of resource entries, shared by all scenes and keyed by an id that leaves
 * the scene out. A request comes in through loader2, which finds its entry or has addEntry make
 * one, and then asks the entry's admit whether the queue may go on. A ResLoadScene object itself
 * holds only a name, so letting go for one scene means passing that name to the shared entries.
 * The releases that cover many entries walk the copy from getCache, because disposing of an entry
 * may change the dictionary.
 */
#include "resources/ResLoadScene.h"

#include <map>

#include "base/StringConcat.h"
#include "core/DorvoDebug.h"
#include "core/DorvoTimeUtils.h"
#include "resources/ResManager.h"
#include "resources/ResTempData.h"
#include "resources/loading/BundleGroupLoaderTask.h"
#include "resources/loading/Kept.h"
#include "resources/queues/ResLoadQueue.h"

namespace dorvo {
namespace {

// Ordered, so that a seeded run draws the same countdowns for the same entries.
auto& dict() { return kept<std::map<std::string, Ref<ResLoadBundle>>, ResLoadScene>(); }

// Lookup, insertion and erasure all build their key here. With flag1 set, "UI/Icon/" and
// "ui/icon/" are one entry. The flag must not change while entries are listed: one stored as
// "UI/Icon/" would no longer be found once lookups ask for "ui/icon/".
std::string keyOf(const std::string& id) { return ResTempData::flag1 ? StringConcat::ToLower(id) : id; }

// A mismatch is only logged; the request goes on with the mode of the load that is already there.
void checkAsync(const ResTempData& request, bool other) {
    if (request.async != other) DorvoDebug::LogError("load asyc must same", request.assetId);
}

// When Dispose answers false and references remain, nothing more happens here, since another
// holder still needs the entry.
void letGo(ResLoadBundle& entry, const std::string& scene, const char* logLabel) {
    if (entry.isDispose) return;  // with one before it
    if (ResManager::laterDisposeResBool)
        entry.laterDispose(scene);
    else if (entry.Dispose(scene, true))
        DorvoDebug::loadLog(logLabel, entry.resIdNoScene);
    else if (entry.getRefTotal() == 0)
        entry.laterDispose(scene);  // it waits for the rest of its scene, not for ever
}

}  // namespace

// The mode is compared only for an entry that was there before, as a new one takes its mode from
// this very request.
void ResLoadScene::loader2(const Ref<ResTempData>& request, const Ref<ResLoadQueueItem>& queue, bool isAsset) {
    Ref<ResLoadBundle> entry = getResLoad(request);
    if (!entry)
        entry = addEntry(request);
    else if (entry->assetData)
        checkAsync(*request, entry->assetData->async);
    // admit has to stand first: loader passes no queue, and the entry must still take in the
    // request then.
    if (entry->admit(request, isAsset) && queue) queue->loadComplete(request);
}

// Expects that no entry is listed under this key, since the last line would replace it; loader2
// looks first.
Ref<ResLoadBundle> ResLoadScene::addEntry(const Ref<ResTempData>& request) {
    if (Ref<BundleGroupLoader> earlier = BundleGroupLoaderTask::getLoader(request); earlier && earlier->resData())
        checkAsync(*request, earlier->resData()->async);
    Ref<ResLoadBundle> entry = create<ResLoadBundle>();
    entry->resIdNoScene = request->resIdNoScene();
    entry->frame = DorvoTimeUtils::frameCount();
    entry->scene = request->scene;
    entry->assetData = create<ResData>();
    entry->assetData->loadScene = this;
    // The id was read above, and getURL has by then cleaned the url, so "ui/a.png" reaches the
    // record as "ui/a".
    request->copy2(*entry->assetData);
    entry->addResRef(request);
    return dict()[keyOf(entry->resIdNoScene)] = entry;
}

Ref<ResLoadBundle> ResLoadScene::getResLoad(const Ref<ResTempData>& request) {
    return request ? getResLoad(request->resIdNoScene()) : nullptr;
}

Ref<ResLoadBundle> ResLoadScene::getResLoad(const std::string& id) {
    auto found = dict().find(keyOf(id));
    return found == dict().end() ? nullptr : found->second;
}

// The copied references keep each entry alive while a caller disposes of others, and erasing from
// the map can't upset the caller's loop.
std::vector<Ref<ResLoadBundle>> ResLoadScene::getCache() {
    std::vector<Ref<ResLoadBundle>> entries;
    for (const auto& [key, entry] : dict()) entries.push_back(entry);
    return entries;
}

// An entry without a record is left out, whatever the sign.
std::vector<Ref<ResLoadBundle>> ResLoadScene::getCacheByPoolSign(const std::string& sign) {
    std::vector<Ref<ResLoadBundle>> entries = getCache();
    std::erase_if(entries, [&](const auto& entry) { return !entry->assetData || entry->assetData->poolSign != sign; });
    return entries;
}

std::int32_t ResLoadScene::getTotalInScene(const std::string& scene) {
    std::int32_t total = 0;
    for (const auto& [key, entry] : dict()) total += entry->isInScene(scene);
    return total;
}

// The request must not be null, because the log line reads its id when no entry is found.
void ResLoadScene::addResRef(const Ref<ResTempData>& request) {
    if (Ref<ResLoadBundle> entry = getResLoad(request))
        entry->addResRef(request);
    else
        DorvoDebug::loadLog("addResRef null", request->resIdNoScene());
}

void ResLoadScene::recordStartTime(const Ref<ResTempData>& request) {
    if (Ref<ResLoadBundle> entry = getResLoad(request)) entry->startLoadTime = DorvoTimeUtils::frameCount();
}

bool ResLoadScene::removeRes(const Ref<ResTempData>& request, bool immediately) {
    Ref<ResLoadBundle> entry = getResLoad(request);
    if (!entry) return false;
    if (!immediately) return entry->laterDispose(request->scene);
    // Dropping the references of every scene first is what makes this release ignore other
    // holders.
    entry->clearResRef();
    return entry->Dispose(request->scene, true);
}

void ResLoadScene::removeRes(const std::string& id) {
    if (dict().erase(keyOf(id))) DorvoDebug::loadLog("removeRes", id);
}

// Compares the object and not just the id: an old entry that ends late must not take out a newer
// one listed under the same key.
void ResLoadScene::unlist(const ResLoadBundle& entry) {
    if (getResLoad(entry.resIdNoScene) == &entry) removeRes(entry.resIdNoScene);
}

void ResLoadScene::removeByScene(const std::string& scene) {
    for (const Ref<ResLoadBundle>& entry : getCache()) letGo(*entry, scene, "removeRes2");
}

// entry->scene is the scene whose request created the entry, so one created for "A" and later
// shared with "B" is passed over when "B" calls this. An entry without a record matches every
// type.
void ResLoadScene::removeByType(std::int32_t type) {
    for (const Ref<ResLoadBundle>& entry : getCache())
        if (entry->scene == scene && (!entry->assetData || entry->assetData->type == type))
            letGo(*entry, scene, "removeRes1");
}

void ResLoadScene::removeNoUsed() {
    for (const Ref<ResLoadBundle>& entry : getCache()) {
        if (entry->getRefTotal() > 0) continue;
        entry->clearResRef();
        entry->Dispose("", true);
    }
}

// Lists an entry only under the scene that created it, so a shared one appears once in
// ResManager::log.
std::vector<std::string> ResLoadScene::log() const {
    std::vector<std::string> lines{"------" + scene + "-------------"};
    for (const auto& [key, entry] : dict())
        if (entry->scene == scene) lines.push_back(entry->log());
    return lines;
}

void ResLoadScene::describe(ClassOf<ResLoadScene>& it) {
    it.extends<Object>();
    it.constructor();
    it.operation("loader", &ResLoadScene::loader);
    it.operation("loader2", &ResLoadScene::loader2);
    it.operation("removeByType", &ResLoadScene::removeByType);
    it.operation("log", &ResLoadScene::log);
    // The lambdas here pick one overload each, which the bare name of an overloaded method can't
    // do.
    it.function("getResLoad", +[](Ref<ResTempData> request) { return getResLoad(request); });
    it.function("getResLoad", +[](std::string id) { return getResLoad(id); });
    it.function(
        "removeRes", +[](Ref<ResTempData> request, bool immediately) { return removeRes(request, immediately); });
    it.function("removeRes", +[](std::string id) { removeRes(id); });
    it.function("addResRef", &ResLoadScene::addResRef);
    it.function("recordStartTime", &ResLoadScene::recordStartTime);
    it.function("getTotalInScene", &ResLoadScene::getTotalInScene);
    it.function("removeByScene", &ResLoadScene::removeByScene);
    it.function("getCache", &ResLoadScene::getCache);
    it.function("getCacheByPoolSign", &ResLoadScene::getCacheByPoolSign);
    it.function("removeNoUsed", &ResLoadScene::removeNoUsed);
    it.property("scene", &ResLoadScene::scene);
}
DORVO_CLASS(ResLoadScene);

}  // namespace dorvo
