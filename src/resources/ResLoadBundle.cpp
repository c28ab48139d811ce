/*
 * Keeps one resource's load shared among all who ask for it, then decides when what it brought may
 * go. A request enters through admit(), which answers it from assetData, makes its loader the
 * master of its step, lets it load beside the master, or queues it in waiting_. Results and
 * failures come back through the loader calls, which clear the master's load number before the
 * queue is admitted again. Scene holds and a frame countdown decide on release; while results are
 * being handed out, telling_ puts off the final clean-up.
 */
#include "resources/ResLoadBundle.h"

#include <algorithm>

#include "core/DorvoDebug.h"
#include "core/GC.h"
#include "engine/assets/AssetPackage.h"
#include "engine/object/Text.h"
#include "engine/scene/World.h"
#include "resources/ResLoadScene.h"
#include "resources/ResManager.h"
#include "resources/ResTempData.h"
#include "ui/atlases/GuiStatistics.h"

namespace dorvo {
namespace {

/// Of one resource: what is no template may well be a picture, and a package that lacks one asset may have the next.
bool wantsTheSame(const ResTempData& a, const ResTempData& b, bool isAsset) {
    // The second request is the one that waits, and for files the order matters. If "?v=1" fails,
    // a waiter for "?v=2" shares the failure unless it has noCache set, for then only its own
    // query will do. Asset names are compared without regard to case, so "Card" and "card" are
    // one.
    return a.type == b.type &&
           (isAsset ? text::toLower(a.assetId) == text::toLower(b.assetId) : a.query == b.query || !b.noCache);
}

// The list is filled by checkAdd() of the entries that are still in use or counting down.
bool isProtected(const std::string& scene) { return std::ranges::count(ResManager::tmp_scs, scene) > 0; }

}  // namespace

bool ResLoadBundle::isCompleted() const { return mainAssets() != nullptr; }
bool ResLoadBundle::isCompleted2() const { return assetData && assetData->isComplete(); }
bool ResLoadBundle::isCompleted3() const { return assetData && assetData->loaderStep1_end; }
Ref<Object> ResLoadBundle::mainAssets() const { return assetData ? assetData->engObj : nullptr; }

bool ResLoadBundle::serves(const ResTempData& request, bool isAsset) const {
    // A package that is open doesn't answer an asset request by itself: the asset must have been
    // shared already.
    return assetData && (isAsset ? assetData->shared(request) != nullptr : assetData->serves(request));
}

// Who loads and who waits ---------------------------------------------------------------------------------------------

bool ResLoadBundle::isAtWork(bool isAsset) const {
    // A master that is set need not be at work. If it was noted with load 7 and its loader is now
    // at load 8, the old load is over and the next request may take its place. The number 0 stands
    // for no load.
    const Ref<IResManage>& loader = isAsset ? masterAssetLoad : masterLoad;
    return loader && mastersLoad_[isAsset] != 0 && loader->openLoad() == mastersLoad_[isAsset];
}

// A request whose target is no loader is turned away before its scene gets a hold.
bool ResLoadBundle::admit(const Ref<ResTempData>& request, bool isAsset) {
    Ref<IResManage> loader = as<IResManage>(request->target);
    if (!loader) return false;
    // The hold is taken in every case, even when the answer is ready, since a resource without
    // holds may be released.
    addResRef(request);
    if (serves(*request, isAsset)) {
        loader->loadBundleComplete(this);
    } else if (!isAtWork(isAsset)) {
        if (master(isAsset)) DorvoDebug::loadLog("load change master", resIdNoScene);
        master(isAsset) = loader;
        // Noted before startLoad(), because a load that ends within that call clears this number
        // again. Set afterwards, it would overwrite the cleared one.
        mastersLoad_[isAsset] = loader->openLoad();
        loader->startLoad(false);
    } else if (isAsset && !request->assetId.empty() && !wantsTheSame(*request, *masterAssetLoad->resData(), true)) {
        // Only a request with a name of its own goes this way; one without a name is content with
        // any asset and waits. The loader is listed before it starts, so that isBeingLoaded()
        // counts it from the beginning.
        alone_.push_back({loader, loader->openLoad()});
        loader->startLoad(false);  // another asset of the package
    } else {
        addBindTarget(loader);
        return true;
    }
    return false;
}

bool ResLoadBundle::isBeingLoaded() const {
    return isAtWork(false) || isAtWork(true) || std::ranges::any_of(alone_, &Waiter::isOpen);
}

// Splits the queue by step and keeps the order in both parts. With file loader A, asset loader B
// and file loader C waiting, a call for files returns A and C and leaves B. Those whose load has
// closed meanwhile are dropped from both.
std::vector<ResLoadBundle::Waiter> ResLoadBundle::takeWaiting(bool isAsset) {
    std::vector<Waiter> taken, others;
    for (Waiter& waiter : waiting_)
        if (waiter.isOpen()) (waiter.loader->isAssetLoader() == isAsset ? taken : others).push_back(std::move(waiter));
    waiting_ = std::move(others);
    return taken;
}

/// Each comes in as if it asked now: it is answered, takes over, or waits on. An answer may end any of the others.
void ResLoadBundle::answerAll(const std::vector<Waiter>& waiting, bool isAsset) {
    for (const Waiter& waiter : waiting) {
        // Asked again for each one, as an answer given earlier in this loop may have closed the
        // load.
        if (!waiter.isOpen()) continue;
        World::guard("resource", waiter.loader.object(), [&] {
            // A released entry still answers from what it has until end() runs. What it can't
            // serve goes back to ResManager instead of starting a load on an entry that is on its
            // way out.
            Ref<ResTempData> request = waiter.loader->resData();
            if (isDispose && !serves(*request, isAsset))
                ResManager::loader(request, isAsset);
            else
                admit(request, isAsset);
        });
    }
    std::erase_if(alone_, [](const Waiter& one) { return !one.isOpen(); });
}

// Nobody is answered here and the master stays at work; this makes the package available and turns
// isCompleted3() true before the result comes.
void ResLoadBundle::loaderComplete2(const Ref<ResTempData>& request) {
    Ref<AssetPackage> package = as<AssetPackage>(request->asset);
    if (!assetData || !package) return;
    assetData->setAsset(package);
    assetData->loaderStep1_end = true;
}

// The results are stored first, so that the waiters find them when admit() asks serves(). An entry
// that has no record left only passes the answer on.
void ResLoadBundle::loaderComplete(const Ref<ResTempData>& request, const Answer& answer) {
    if (!assetData) return answer();
    DorvoDebug::loadLog("res loaderComplete1", resIdNoScene, request->assetTexure != nullptr);
    const Ref<ResData> record = assetData;
    const bool isKept = request->isCache;
    record->take(*request);
    // Without this, a waiter that the result doesn't serve would find the master still at work and
    // queue again behind a load that is over.
    if (request->target.object() == masterLoad.object()) mastersLoad_[false] = 0;
    // Taken out before anybody is answered, because release() stops all who are still in waiting_.
    const std::vector<Waiter> waiting = takeWaiting(false);
    tell([&] {
        // A result that is kept goes to its own loader first. One that isn't kept goes to the
        // waiters first, while the record can still serve them; then it is forgotten, so that a
        // request made from within the last answer loads anew.
        if (isKept) answer();
        answerAll(waiting, false);
        if (isKept) return;
        record->forgetResults();  // those who waited have them
        answer();
    });
}

void ResLoadBundle::assetloaderComplete(const Ref<ResTempData>& request, const Ref<Object>& object,
                                        const Answer& answer) {
    if (!assetData) return answer();
    assetData->share(request->assetId, object);
    // A loader that worked beside the master leaves the master's number alone. If it brings "b"
    // while the master loads "a", a waiter for "a" is taken out, isn't served and queues again,
    // whereas a waiter without a name can be answered with "b".
    if (request->target.object() == masterAssetLoad.object()) mastersLoad_[true] = 0;
    const std::vector<Waiter> waiting = takeWaiting(true);
    tell([&] {
        answer();
        answerAll(waiting, true);
    });
}

/// Any of them may release this entry. What it has ends when all have heard.
void ResLoadBundle::tell(const Answer& everybody) {
    // A counter and not a flag, since an answer may lead to another round on the same entry. If
    // the inner round releases it, the count falls from 2 to 1 and nothing ends; the outer round
    // brings it to 0 and calls end().
    ++telling_;
    World::guard("resource", this, everybody);
    if (--telling_ == 0 && isDispose) end();
}

void ResLoadBundle::loaderError(const Ref<ResTempData>& request, bool isAsset) {
    std::vector<Waiter> failed;
    std::erase_if(alone_, [&](const Waiter& one) { return one.loader.object() == request->target.object(); });
    // Waiters of this step that want something else return to the queue, behind those of the other
    // step, and are tried again below.
    for (Waiter& waiter : takeWaiting(isAsset))
        (wantsTheSame(*request, *waiter.loader->resData(), isAsset) ? failed : waiting_).push_back(std::move(waiter));
    if (request->target.object() == master(isAsset).object()) mastersLoad_[isAsset] = 0;

    // Released before anybody hears of it, so that who tries again at once begins afresh.
    const bool isOfUse = isCompleted() || isCompleted2() || isBeingLoaded() || !waiting_.empty();
    // The failed loaders are out of waiting_ by now, so release() doesn't stop them before they
    // hear of the error. Clearing the masters and the target keeps end() and the record from
    // ending the loader that has just failed.
    if (!isOfUse && !isDispose) {
        masterLoad = masterAssetLoad = nullptr;
        if (assetData) assetData->target = nullptr;
        release(true);
    }
    for (const Waiter& waiter : failed)
        if (waiter.isOpen()) waiter.loader->loadBundleError(this);
    // The first of the rest that can't be answered becomes the new master, and the others are
    // admitted after it.
    if (!isAtWork(isAsset)) answerAll(takeWaiting(isAsset), isAsset);
}

bool ResLoadBundle::leave(const Ref<IResManage>& loader) {
    removeBindTarget(loader);
    const bool wasAlone = std::erase_if(alone_, [&](const Waiter& one) { return one.loader == loader; }) > 0;
    const bool isAsset = loader->isAssetLoader();
    // The number is cleared only when the loader is the master, as the first test cuts off the
    // second. A master whose load was over already counts as one that wasn't at work.
    if (master(isAsset) != loader || std::exchange(mastersLoad_[isAsset], 0) == 0)
        return wasAlone && !isBeingLoaded() && waiting_.empty();
    master(isAsset) = nullptr;
    // Must be read before takeWaiting() empties the queue. It looks at both steps.
    const bool isAwaited = std::ranges::any_of(waiting_, &Waiter::isOpen);
    answerAll(takeWaiting(isAsset), isAsset);
    return !isAwaited;
}

// Cuts the three references through which end() and the record's unload() would reach the loader.
void ResLoadBundle::spare(const Ref<IResManage>& loader) {
    if (masterLoad == loader) masterLoad = nullptr;
    if (masterAssetLoad == loader) masterAssetLoad = nullptr;
    if (assetData && assetData->target.object() == loader.object()) assetData->target = nullptr;
}

std::vector<Ref<IResManage>> ResLoadBundle::get_bindTarget_a() const {
    std::vector<Ref<IResManage>> loaders;
    for (const Waiter& waiter : waiting_) loaders.push_back(waiter.loader);
    return loaders;
}

// A loader stands in the queue once. If it asks again it keeps its place but gets its new load
// number; with the old one takeWaiting() would drop it as closed.
void ResLoadBundle::addBindTarget(const Ref<IResManage>& loader) {
    const std::int64_t load = loader->openLoad();
    auto there = std::ranges::find(waiting_, loader, &Waiter::loader);
    if (there == waiting_.end())
        waiting_.push_back({loader, load});
    else
        there->load = load;
}

void ResLoadBundle::removeBindTarget(const Ref<IResManage>& loader) {
    std::erase_if(waiting_, [&](const Waiter& waiter) { return waiter.loader == loader; });
}

void ResLoadBundle::removeBindTargetAt(std::int32_t index) {
    if (index >= 0 && index < getBindTargetTotal()) waiting_.erase(waiting_.begin() + index);
}

Ref<IResManage> ResLoadBundle::getFirst() {
    Ref<IResManage> first = waiting_.empty() ? nullptr : waiting_.front().loader;
    // Does nothing on an empty queue, since the index is checked there.
    removeBindTargetAt(0);
    return first;
}

// The scenes ----------------------------------------------------------------------------------------------------------

void ResLoadBundle::addResRef(const Ref<ResTempData>& request) {
    // A request without a scene is logged, yet its hold is entered under the empty name all the
    // same.
    if (request->scene.empty()) DorvoDebug::LogError("res error", request->getURL());
    auto hold = std::ranges::find(refScene_ls, request->scene, &Hold::scene);
    if (hold == refScene_ls.end())
        refScene_ls.push_back({request->scene, true});
    else
        hold->isHeld = true;
}

bool ResLoadBundle::removeResRef(const std::string& scene) {
    auto hold = std::ranges::find(refScene_ls, scene, &Hold::scene);
    if (hold == refScene_ls.end()) return false;
    // The scene stays in the list as one that has let go. isInScene() and the check against
    // protected scenes still see it, while getRefTotal() no longer counts it.
    hold->isHeld = false;
    return true;
}

bool ResLoadBundle::isInScene(const std::string& scene) const {
    return std::ranges::count(refScene_ls, scene, &Hold::scene) > 0;
}

std::int32_t ResLoadBundle::getRefTotal() const {
    return static_cast<std::int32_t>(std::ranges::count_if(refScene_ls, &Hold::isHeld));
}

// Its release ---------------------------------------------------------------------------------------------------------

bool ResLoadBundle::isFromPackage() const { return assetData && assetData->loadFromAB; }

bool ResLoadBundle::checkDelTmp_sc() const {
    // Scenes that have let go count here too. A file known to "ui" and "map" stays while another
    // entry keeps "map" in the list, even if neither scene holds this file any more.
    return isFromPackage() || std::ranges::none_of(refScene_ls, isProtected, &Hold::scene);
}

/// All windows draw with the common atlases, and none of them loads one for itself.
bool ResLoadBundle::isForGood() const {
    return isCompleted2() && !assetData->atlas.empty() && GuiStatistics::isKept(assetData->atlas);
}

bool ResLoadBundle::Dispose(const std::string& scene, bool removeFromList) {
    // The hold is dropped even when the release is then refused. An empty name drops none.
    if (!scene.empty()) removeResRef(scene);
    if (getRefTotal() > 0 || !checkDelTmp_sc() || isForGood()) return false;
    release(removeFromList);
    return true;
}

/// It leaves the dictionary first: the loaders that end here must not find it, and may ask for its successor.
void ResLoadBundle::release(bool removeFromList) {
    if (removeFromList) ResManager::removeResAssets(this);
    // A second call may still take the entry out of the registry, but goes no further.
    if (std::exchange(isDispose, true)) return;
    ResLoadScene::unlist(*this);
    dispose_n = -1;
    startLoadTime = 0;
    clearResRef();
    // The queue is moved out before the walk, so that a loader that leaves this entry while it
    // stops can't change the list under the loop.
    for (const Waiter& waiter : std::exchange(waiting_, {}))
        if (waiter.isOpen()) waiter.loader->stopLoad();
    if (telling_ == 0) return end();
    for (bool isAsset : {false, true})  // one that has heard already may be at work for the entry that comes next
        if (const Ref<IResManage> loader = master(isAsset); loader && !isAtWork(isAsset)) spare(loader);
}

/// Ends what it has, and those who have brought it.
void ResLoadBundle::end() {
    // All three are taken out of the entry before anything ends, so whatever calls back into it
    // finds it empty. The record is unloaded first; after that each master is asked whether it may
    // be ended.
    const Ref<ResData> record = std::exchange(assetData, nullptr);
    const Ref<IResManage> masters[] = {std::exchange(masterLoad, nullptr), std::exchange(masterAssetLoad, nullptr)};
    if (record) record->unload(this);
    for (const Ref<IResManage>& loader : masters)
        if (loader && loader->checkCanDispose(record)) loader->Dispose();
}

bool ResLoadBundle::laterDispose(const std::string& scene) {
    if (isDispose) return true;
    if (!scene.empty()) removeResRef(scene);
    // A call during a countdown starts it again from 0.
    dispose_n = 0;
    dispose_total = isFromPackage() ? drawCountdown() : shortestCountdown();
    ResManager::addResAssets(this);
    return true;
}

void ResLoadBundle::checkAdd(std::int32_t) {
    // With dispose_total at 3, the calls that find dispose_n at 0 to 3 protect the entry's scenes.
    // The fourth call raises it to 4, the first value at which checkDispose() may release. The
    // test for isProtected() keeps a scene from being listed twice.
    const bool isCounting = dispose_n != -1 && dispose_n <= dispose_total && assetData;
    if (!isFromPackage() && (isCounting || getRefTotal() > 0))
        for (const Hold& hold : refScene_ls)
            if (!isProtected(hold.scene)) ResManager::tmp_scs.push_back(hold.scene);
    if (dispose_n != -1) ++dispose_n;
}

bool ResLoadBundle::checkDispose(std::int32_t) {
    // No hold is dropped here, and release() is told not to touch the registry; the result tells
    // the caller that the entry is done. One that was released earlier gives true as well.
    return isDispose || (dispose_n != -1 && GC::gc_enabled && dispose_total < dispose_n && Dispose("", false));
}

bool ResLoadBundle::disposeNow(std::int32_t now) {
    // If the shortest countdown were 30 frames, a load begun in frame 100 would be fresh up to and
    // including frame 130. A frame of 0 skips this test.
    const bool isFresh = now > 0 && startLoadTime > 0 && now - startLoadTime <= shortestCountdown();
    // The list of scenes must be empty: one that has merely let go still prevents the release
    // until clearResRef() is called.
    return dispose_n != -1 && !isFresh && refScene_ls.empty() && Dispose("", true);
}

std::string ResLoadBundle::log() const {
    std::string line = resIdNoScene + "/completed:" + Value(isCompleted()).toText();
    if (assetData) line += "/ab:" + Value(assetData->getAsset() != nullptr).toText();
    line += "/";
    // A scene that holds the entry appears as "ui/1,", one that has let go as "ui/0,".
    for (const Hold& hold : refScene_ls) line += hold.scene + (hold.isHeld ? "/1," : "/0,");
    return line;
}

void ResLoadBundle::releaseHeld() {
    Object::releaseHeld();
    // Both lists keep references to loaders, and describe() names neither of them as a property.
    waiting_.clear();
    alone_.clear();
}

void ResLoadBundle::describe(ClassOf<ResLoadBundle>& it) {
    it.extends<Object>();
    it.constructor();
    it.operation("loaderComplete2", &ResLoadBundle::loaderComplete2);
    // Scripts give no answer of their own: the empty one stands in for it, and those who wait are
    // still seen to. The same holds for assetloaderComplete.
    it.operation(
        "loaderComplete", +[](ResLoadBundle& self, Ref<ResTempData> request) { self.loaderComplete(request, [] {}); });
    it.operation("loaderError", &ResLoadBundle::loaderError);
    it.operation(
        "assetloaderComplete", +[](ResLoadBundle& self, Ref<ResTempData> request, Ref<Object> object) {
            self.assetloaderComplete(request, object, [] {});
        });
    it.operation("getFirst", &ResLoadBundle::getFirst);
    it.operation("removeBindTargetAt", &ResLoadBundle::removeBindTargetAt);
    it.operation("removeBindTarget", &ResLoadBundle::removeBindTarget);
    it.operation("getBindTargetTotal", &ResLoadBundle::getBindTargetTotal);
    it.operation("addBindTarget", &ResLoadBundle::addBindTarget);
    it.operation("get_bindTarget_a", &ResLoadBundle::get_bindTarget_a);
    it.operation("addResRef", &ResLoadBundle::addResRef);
    it.operation("isInScene", &ResLoadBundle::isInScene);
    it.operation("clearResRef", &ResLoadBundle::clearResRef);
    it.operation("Dispose", &ResLoadBundle::Dispose);
    it.operation("laterDispose", &ResLoadBundle::laterDispose);
    it.operation("checkAdd", &ResLoadBundle::checkAdd);
    it.operation("checkDispose", &ResLoadBundle::checkDispose);
    it.operation("disposeNow", &ResLoadBundle::disposeNow);
    it.operation("log", &ResLoadBundle::log);
    it.property("assetData", &ResLoadBundle::assetData);
    it.property("masterLoad", &ResLoadBundle::masterLoad);
    it.property("masterAssetLoad", &ResLoadBundle::masterAssetLoad);
    it.property("scene", &ResLoadBundle::scene);
    it.property("resIdNoScene", &ResLoadBundle::resIdNoScene);
    it.property("frame", &ResLoadBundle::frame);
    it.property("startLoadTime", &ResLoadBundle::startLoadTime);
    it.property("initLoadTime", &ResLoadBundle::initLoadTime);
    it.property("isDispose", &ResLoadBundle::isDispose);
    it.property("dispose_total", &ResLoadBundle::dispose_total);
    it.property("isCompleted", &ResLoadBundle::isCompleted);
    it.property("isCompleted2", &ResLoadBundle::isCompleted2);
    it.property("isCompleted3", &ResLoadBundle::isCompleted3);
    it.property("mainAssets", &ResLoadBundle::mainAssets);
}
DORVO_CLASS(ResLoadBundle);
DORVO_CLASS(IResManage);

}  // namespace dorvo
