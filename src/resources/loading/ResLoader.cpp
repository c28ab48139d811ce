/*
 * Keeps the state that a loader goes through for each request, from `begin` over `settle` to
 * `answer` or `close`. A number above zero marks the open load, and the key set by `settle` leads
 * to its entry in the registry. The request points back at its loader while it is served, and both
 * ways of ending undo that link. Waiting goes through a single task, which a new wait replaces.
 */
#include "resources/loading/ResLoader.h"

#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "core/DorvoEventEnum.h"
#include "core/Task.h"
#include "engine/assets/AssetPackage.h"
#include "engine/assets/Resources.h"
#include "resources/ResLoadScene.h"
#include "resources/ResManager.h"
#include "resources/loading/startAfter.h"
#include "resources/queues/ResLoadQueue.h"
#include "script/ClassUtils.h"
#include "ui/atlases/DorvoThemeManager.h"
#include "ui/atlases/GuiStatistics.h"

namespace dorvo {
namespace {

// Shared by all loaders and raised before use, so the first load gets 1 and 0 stays free to mean
// that none is open.
std::int64_t loadsBegun = 0;

}  // namespace

ResLoader::ResLoader() = default;
ResLoader::~ResLoader() = default;

bool ResLoader::checkCanDispose(const Ref<ResData>& record) { return resData() && record && record->isFor(*resData()); }

void ResLoader::onEnd() {
    // Set before `unload`, so that code run by it can already see that the loader is ending.
    child_Dispose_b = true;
    unload();
    DorvoDyComponent::onEnd();
}

void ResLoader::begin(const Ref<ResTempData>& request) {
    setResData(request);
    request->clearResults();
    request->target = this;
    request->resAdds = std::to_string(compid);
    openLoad_ = ++loadsBegun;
    // Until `settle` sets it anew, `entry` finds nothing, not even the resource of the previous
    // request.
    key_.clear();
}

/// The request lets go of its loader, or the two would keep each other for good.
void ResLoader::close() {
    openLoad_ = 0;
    // Another loader may have taken the request over by now; its link must stay.
    if (resData() && resData()->target.object() == this) resData()->target = nullptr;
}

void ResLoader::answer(const char* name, const Value& data) {
    // Held here because a handler of the event may give this loader another request.
    const Ref<ResTempData> request = resData();
    ResLoadQueue::loaderComplete(request);
    // Cleared before the event, so that a load begun by a handler can be recognised afterwards. If
    // load 7 is answered and a handler starts load 8 with the same request, the number is 8 and
    // the request keeps its target. With a different request, the old one is released.
    openLoad_ = 0;
    Ref<DorvoEvent> event = create<DorvoEvent>(name, data);
    event->target = this;
    dispatchEvent(event);
    const bool isInUseAgain = openLoad_ != 0 && resData() == request;
    if (!isInUseAgain && request->target.object() == this) request->target = nullptr;
}

Ref<ResLoadBundle> ResLoader::entry() const { return key_.empty() ? nullptr : ResLoadScene::getResLoad(key_); }

bool ResLoader::answersAtlas() {
    const Ref<ResTempData> request = resData();
    if (!request->isAtlas()) return false;
    if (DorvoThemeManager::hold(DorvoThemeManager::dict->get(request->atlas()).as<UIAtlas>(), request)) {
        DorvoDebug::loadLog("atlas aready have", request->resId());
    } else if (fromImage || ToolUtils::isRelease() || request->isCommonAtlas) {
        return false;
    }
    if (!isAssetLoader()) GuiStatistics::addAtlasTotal(request);
    answer(DorvoEventEnum::onCompleteEvent, request);
    return true;
}

void ResLoader::await(const Ref<PendingOperation>& operation, const Callback<void()>& then, bool skipPause) {
    // The earlier wait is stopped first, or its callback could still run beside the new one.
    stoploadTask();
    loadTask_ = startAfter(operation, then);
    loadTask_->setSkipPause(skipPause);
}

void ResLoader::stoploadTask() {
    if (Ref<Task> task = std::exchange(loadTask_, nullptr); task && task->Running()) task->Stop();
}

Ref<AssetSource> ResLoader::builtInSource() const {
    // The request's own `forceUserResouces` outweighs the global switch.
    if (DorvoCore::loadResoucesFromAB && !resData()->forceUserResouces) return ResManager::resoucesab;
    return Resources::source();
}

const ClassInfo& ResLoader::wantedClass() const { return ClassUtils::getEngObjType(resData()->type); }

void ResLoader::describe(ClassOf<ResLoader>& it) {
    it.extends<DorvoDyComponent>();
    it.operation("load", &ResLoader::load);
    it.operation("startLoad", &ResLoader::startLoad);
    it.operation("stopLoad", &ResLoader::stopLoad);
    it.operation("unload", &ResLoader::unload);
    it.operation("loadBundleComplete", &ResLoader::loadBundleComplete);
    it.operation("loadBundleError", &ResLoader::loadBundleError);
    it.operation("checkCanDispose", &ResLoader::checkCanDispose);
    it.operation("setVerFile", &ResLoader::setVerFile);
    it.operation("laterLoad", &ResLoader::laterLoad);
    it.operation("laterLoad2", &ResLoader::laterLoad2);
    it.operation("__load22", &ResLoader::__load22);
    it.operation("__load23", &ResLoader::__load23);
    it.operation("onLoadProgressByThread", &ResLoader::onLoadProgressByThread);
    it.operation("onLoadCompleteByThread", &ResLoader::onLoadCompleteByThread);
    it.operation("onLoadErrorByThread", &ResLoader::onLoadErrorByThread);
    it.property("isAssetLoader", &ResLoader::isAssetLoader, &ResLoader::setAssetLoader);
    it.property("url", &ResLoader::url);
    it.property("assetId", &ResLoader::assetId);
    it.property("resId", &ResLoader::resId);
    it.property("isLoading", &ResLoader::isLoading);
    it.property("newURL", &ResLoader::newURL);
    it.property("compid", &ResLoader::compid);
    it.property("fromImage", &ResLoader::fromImage);
    it.property("child_Dispose_b", &ResLoader::child_Dispose_b);
    it.holds(&ResLoader::loadTask_);
}
DORVO_CLASS(ResLoader);

}  // namespace dorvo
