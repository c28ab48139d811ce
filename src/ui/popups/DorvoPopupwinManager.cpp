/*
 * Opens pop-up windows on request, follows them from loading to closing, and decides their order
 * and masks. openPopupwin lists a request as pending and starts its loader; the answer reaches
 * createResEnd, which prepares and stacks the window, moves it to the open list and tells the
 * opener. _closePopupwin goes the other way and releases what belongs to the window's class once
 * neither list names that class. Callbacks, events and scripts may open or close windows in
 * between, so loops that can set this off run over copies of the lists.
 */
#include "ui/popups/DorvoPopupwinManager.h"

#include <algorithm>

#include "config/DorvoCore.h"
#include "core/DorvoEventEnum.h"
#include "core/DorvoTimeUtils.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "resources/DorvoGameCache.h"
#include "resources/DorvoSceneEnum.h"
#include "resources/ResManager.h"
#include "resources/loading/LoadPaths.h"
#include "script/DorvoCallLuaTool.h"
#include "script/LuaScriptMgr.h"
#include "ui/DorvoInputManager.h"
#include "ui/DorvoUIRoot.h"
#include "ui/DorvoUITools.h"
#include "ui/atlases/GuiStatistics.h"
#include "ui/popups/DorvoConfirmWin.h"
#include "ui/popups/DorvoConfirmWinData.h"
#include "ui/popups/DorvoPopupwin.h"
#include "ui/popups/DorvoPopwinSort.h"
#include "ui/popups/PopupLoader.h"

namespace dorvo {
namespace {

void tellApp(const char* name, const Value& data = {}, const Value& data2 = {}) {
    DorvoBehaviour::sendAppEvent(create<DorvoEvent>(name, data, data2));
}

// Loading ahead and removing from the cache both start from this request, so that they name the
// same asset and scene.
Ref<ResTempData> preloadOf(const std::string& popSign) {
    Ref<ResTempData> wanted = DorvoUITools::createResData();
    wanted->assetId = paths::orShared(popSign);
    wanted->scene = DorvoSceneEnum::scene1;
    return wanted;
}

}  // namespace

constinit Ref<DorvoPopupwinManager> DorvoPopupwinManager::sinstance;

const Ref<DorvoPopupwinManager>& DorvoPopupwinManager::Instance() {
    if (!sinstance) {
        sinstance = create<DorvoPopupwinManager>();
        // Runs after sinstance is set, so that a call of Instance() while the containers are built
        // finds this manager instead of making another.
        sinstance->initCont();
    }
    return sinstance;
}

void DorvoPopupwinManager::initCont() {
    if (const Ref<DorvoUIRoot>& root = DorvoCore::uiRoot ? DorvoCore::uiRoot : DorvoUIRoot::Instance())
        layers_.build(root->getTransform());
}

void DorvoPopupwinManager::addToToolContainer(const Ref<SceneObject>& object) {
    DorvoUITools::addChild(object, getTopContainerComp()->getTransform(), true);
}

void DorvoPopupwinManager::onUpdate() {
    // A loader that finishes in watch() changes pending_ through createResEnd. The copy keeps the
    // loop valid, and its reference keeps the loader alive through its own answer.
    for (const Pending& pending : std::vector(pending_)) pending.loader->watch();
    watchDisabledWindows();
    cells_.disposePopUpdate();
}

Ref<DorvoBehaviour> DorvoPopupwinManager::registerBehaviour(const Ref<SceneObject>& object,
                                                            const std::string& className) {
    return as<DorvoBehaviour>(DorvoUITools::addSceneObjectComponent(object, className));
}

// Opening -------------------------------------------------------------------------------------------------------------

void DorvoPopupwinManager::openPopupwin(const Ref<DorvoPopupwinData>& request) {
    DorvoDebug::Log("---create---", request->popSign());
    // A request whose key is open or pending is dropped: the window isn't brought to the front,
    // and no callback is called.
    if (getPopupwin(request->popSignTot())) return;
    if (isPending(request->popSignTot())) return DorvoDebug::LogWarning("pop is in pend", request->popSignTot());
    if (request->isConfirm) {
        DorvoInputManager::Instance()->enabled = true;
        tellApp(DorvoEventEnum::hideFullModelEvent);
    }
    request->popId = ++popId;
    // Gives each dialog a key of its own: as the seventh window its sign gets "#7", so several
    // dialogs of one template can be open together. The checks above came before this, with the
    // bare sign for a new request; one that is used again while its dialog is open still has its
    // number and is dropped.
    if (request->isConfirm) request->popTot = popId;
    PopupLoader::Answer answer(this, &DorvoPopupwinManager::createResEnd);
    Ref<PopupLoader> loader = create<PopupLoader>(request, answer);
    // Taken only now, because the key contains the number set above.
    Names names{request->popSignTot(), request->popSign(), request->popCls, popId};
    // Listed before start(), so that an answer that comes at once finds its entry; createResEnd
    // ignores a loader that isn't listed.
    pending_.push_back({names, request->isConfirm, loader});
    ResManager::registerScene(request->popCls, false);
    loader->start();
}

void DorvoPopupwinManager::createResEnd(PopupLoader& loader, const Ref<SceneObject>& object,
                                        const Ref<ResTempData>& loaded) {
    auto isIt = [&](const Pending& one) { return one.loader.get() == &loader; };
    // Matched by the loader itself, not by the key, so an answer can't end another request.
    const auto pending = std::ranges::find_if(pending_, isIt);
    if (pending == pending_.end()) return;  // the manager has ended
    // A copy, since the entry is erased further down while the names are still needed.
    const Names names = *pending;
    Ref<DorvoPopupwin> window(object ? object->get<DorvoPopupwin>() : nullptr);
    Ref<Transform> container = layers_.containerOf(*loader.request());
    if (!object || !container) return giveUp(names, object, "the window can't be loaded");
    if (!window) return giveUp(names, object, "not add DorvoPopupwin");
    // A template that is marked as a dialog is accepted only under a key with "confirmWin" in it,
    // such as "gui/global/confirmWin#7".
    if (window->isConfirm && names.key.find("confirmWin") == std::string::npos)
        return giveUp(names, object, "confirmWin error1");

    if (object->transform().parent() != container) DorvoUITools::addChild(object, container, true);
    // onPreloaded leaves a template that was loaded ahead inactive, so it is switched on here.
    object->setActive(true);
    prepare(*window, loader.request(), names.key);  // still pending: the windows that it closes leave its class alone
    stack(*window);
    // The loader may go with this entry; nothing below uses it.
    std::erase_if(pending_, isIt);
    // Listed before the opener is told, so that a callback can already find the window and close
    // it.
    open_.push_back({names, window});
    announceOpening(window, *loaded);
}

void DorvoPopupwinManager::giveUp(const Names& names, const Ref<SceneObject>& object, const std::string& why) {
    // The entry has to go first: while it is pending its class counts as in use, and releaseClass
    // would do nothing.
    std::erase_if(pending_, [&](const Pending& pending) { return pending.id == names.id; });
    if (object) object->destroy();
    releasePreload(names.popSign);
    releaseClass(names.popCls);
    DorvoDebug::LogError(why, names.key);
}

void DorvoPopupwinManager::prepare(DorvoPopupwin& window, const Ref<DorvoPopupwinData>& request,
                                   const std::string& key) {
    // A dialog is modal whatever its template says, unless it owns the 3D scene, which takes that
    // away again below.
    if (window.isConfirm) {
        window.isModel = true;
        if (getNoConfirmPopTotal() == 0) window.hideUI = false;
    }
    if (window.have3DScene) {
        if (!have3DScenePopSign.empty()) DorvoDebug::LogWarning("have 3dscene in now");
        // Set before the others are closed. _closePopupwin clears the sign only when it is that of
        // the closing window, so closing the former owner leaves the new one in place.
        have3DScenePopSign = key;
        // This window isn't in the open list yet and so isn't closed with the others; dialogs stay
        // as well.
        closeAllPopWins();
        window.isModel = false;
    }
    window._forceShow = true;
    window.popData = request;
    request->startTime = static_cast<std::int32_t>(Clock::frame());
}

/// Numbers it and puts it on top, with its mask.
void DorvoPopupwinManager::stack(DorvoPopupwin& window) {
    if (window.isConfirm)
        DorvoPopwinSort::sortConfirm(window);
    else
        DorvoPopwinSort::sort(window);
    // An order from 1 on in the request replaces the one that sort gave; 0 or less keeps it. A
    // dialog keeps what sortConfirm gave it.
    if (!window.isConfirm && window.popData->sortOrder() >= 1) window.sortingOrder = window.popData->sortOrder();

    // Three cases follow. A modal window that opens while a dialog shows only raises its mask, and
    // the dialog above that. A window that isn't modal hides the mask of its layer if no modal
    // window is open. Any other modal window gets its mask directly below it, at the end.
    const bool isBelowDialog = window.isModel && isDialogInView();
    if (isBelowDialog) {  // the dialogs' mask covers everything already
        layers_.maskOf(window)->bringToTop();
        swapConfirmToTop();
    } else if (!window.isModel && !getModelPopWin()) {
        layers_.maskOf(window)->forceHide();
    }
    window.bringToTop();
    // The mask is placed by the window, so the window must have reached the top before.
    if (window.isModel && !isBelowDialog) layers_.putMaskBelow(window);
}

void DorvoPopupwinManager::announceOpening(const Ref<DorvoPopupwin>& window, ResTempData& loaded) {
    // Held here, because a callback may dispose of the window while the request is still needed.
    const Ref<DorvoPopupwinData> request = window->popData;
    DorvoDebug::Log("create pop , ", request->popSignTot(), request->popCls, request->showNPC, window->have3DScene,
                    window->isModel, getPendingTotal());
    if (Ref<DorvoConfirmWinData> question = as<DorvoConfirmWinData>(request))
        DorvoDebug::Log("DorvoConfirmWinData", question->info);
    // stack has put the window above everything, an open dialog included; this puts the dialog
    // back on top.
    if (!request->isConfirm) swapConfirmToTop();

    Ref<DorvoConfirmWin> dialog;
    World::guard("popupwin callback", window.get(), [&] {
        // Only one of them runs the window: dataCallback2 goes before the proxy id, and
        // DorvoConfirmWin takes over a dialog for which neither is given.
        if (loaded.dataCallback2)
            loaded.dataCallback2(window, loaded);
        else if (loaded.dataProxyId > 0)
            DorvoCallLuaTool::callLua("LuaDataProxy.callFunc_loadPop", loaded.dataProxyId, window,
                                      Ref<ResTempData>(&loaded));
        else if (window->isConfirm)
            dialog = window->sceneObject().add<DorvoConfirmWin>();
    });
    // Whoever is told may close it.
    if (!window->hasEnded()) tellApp(DorvoEventEnum::popupwinShowEvent, window);
    // Asked again before each step, since the listeners of the event before can close the window
    // too.
    if (!window->hasEnded() && window->isConfirm) tellApp(DorvoEventEnum::showConfirmEvent, window);
    if (!window->hasEnded() && dialog) dialog->forceInit();  // its start would come after a frame with an empty dialog
}

void DorvoPopupwinManager::cachePopwin(const Ref<DorvoPopupwinData>& request) {
    Ref<ResTempData> wanted = preloadOf(request->popSign());
    // onPreloaded reads the sign from this request to find the entry it belongs to.
    wanted->data = request;
    wanted->parent = layers_.windows.container->getTransform();
    wanted->userResourcesLoad = true;
    wanted->dataCallback = {this, &DorvoPopupwinManager::onPreloaded};
    Ref<DorvoAssetLoader> loader = DorvoGameCache::createFromRes(wanted);
    // Finds or makes the entry, so an object that onPreloaded stored during the call above is
    // kept.
    preloads_[request->popSign()].loader = loader;
}

void DorvoPopupwinManager::onPreloaded(const Ref<Object>& object, ResTempData& loaded) {
    if (Ref<SceneObject> made = as<SceneObject>(object)) {
        made->setActive(false);
        Ref<SceneObject>& kept = preloads_[loaded.data.as<DorvoPopupwinData>()->popSign()].object;
        // When one template was asked for twice, the first object stays and the later one is
        // destroyed.
        if (kept)
            made->destroy();
        else
            kept = made;
    }
    // The scripts are told even when nothing could be loaded, so one that waits for this can go
    // on.
    DorvoCallLuaTool::callLua("BackCachePopLua.loadPopEnd");
}

Ref<SceneObject> DorvoPopupwinManager::takePreloaded(const std::string& popSign) {
    auto found = preloads_.find(popSign);
    // Hands the object over and leaves null in the entry, so it is given out once. The entry
    // itself stays with its loader, and releasePreload needs it to take the template out of the
    // cache.
    return found == preloads_.end() ? nullptr : std::exchange(found->second.object, nullptr);
}

// Closing -------------------------------------------------------------------------------------------------------------

void DorvoPopupwinManager::_closePopupwin(const Ref<DorvoPopupwin>& closing, bool announce) {
    if (!closing) return;
    // `closing` may refer to the reference in the list that is erased below; this one keeps the
    // window alive to the end.
    const Ref<DorvoPopupwin> window = closing;
    float began = DorvoTimeUtils::getRealTime();
    Names names;
    if (auto entry = std::ranges::find(open_, window, &Open::window); entry != open_.end()) {
        names = *entry;
        // Off the list before anything else, so that the masks, counts and searches below no
        // longer see it, and the window's own onEnd doesn't close it again.
        open_.erase(entry);
    } else {
        // A window that isn't listed is closed all the same, and its request tells what to
        // release.
        if (const auto& request = window->popData) names = {request->popSignTot(), request->popSign(), request->popCls};
        DorvoDebug::LogError("close pop not find", names.key);
    }
    if (have3DScenePopSign == names.key) have3DScenePopSign.clear();
    if (Ref<DorvoPopupwin> modal = getModelPopWin()) DorvoDebug::Log("close model popwin ", modal->toText());
    // First what was covered comes back, then the dialog goes above it, and the masks follow what
    // is in view after that.
    uncoverNewest();
    swapConfirmToTop();
    settleMasks();

    window->enabled_hide = false;
    window->hide();
    // Cells are shared by class, so they stay while another window of it is open or pending. They
    // are moved away before the window is disposed of.
    if (!isClassInUse(names.popCls)) cells_.disposePopwin(names.popCls);
    if (!window->hasEnded()) window->Dispose();
    // Only after the window is gone, as it uses these resources until then.
    releasePreload(names.popSign);
    releaseClass(names.popCls);

    // closeAllPopWins passes false and sends one event for the whole lot.
    if (!announce) return;
    DorvoDebug::Log("close poupwin:", names.key, getShowPopupTotal(), window->isModel,
                    DorvoTimeUtils::getRealTime() - began);
    tellApp(DorvoEventEnum::popupwinHideEvent, window, getShowPopupTotal());
    // Sent when the last dialog has closed, not for one that leaves another behind.
    if (window->isConfirm && !getMaxConfirmPopId()) tellApp(DorvoEventEnum::hideConfirmEvent);
}

void DorvoPopupwinManager::closeAllPopWins(const std::vector<std::string>& except) {
    bool closedAny = false;
    for (const Open& open : std::vector(open_)) {
        // The exceptions are signs, not keys: "gui/a" spares both "gui/a#0" and "gui/a#1". isOpen
        // is asked because closing one window may have closed a later one of the copy.
        if (open.window->isConfirm || std::ranges::count(except, open.popSign) || !isOpen(*open.window)) continue;
        _closePopupwin(open.window, false);
        closedAny = true;
    }
    if (closedAny) tellApp(DorvoEventEnum::popupwinHideEvent, {}, getShowPopupTotal());
}

/// Brings back what was deactivated while it was covered.
void DorvoPopupwinManager::uncoverNewest() {
    // The newest modal window goes before a newer one that isn't modal.
    Ref<DorvoPopupwin> next = getNewestOpenModelPopwin();
    if (next)
        DorvoDebug::Log("getNewestPop", next->popData->popCls);
    else
        next = getNewestOpenPopwin();
    if (!next) return;
    // Undoes hideAllFullscreenPop for the window that is now the newest.
    if (next->isFullscreen) next->sceneObject().setActive(true);
    // A window that shows a 3D scene needs no other behind it; for the rest the newest one with
    // such a scene is activated too.
    if (next->have3DScene || next->commHave3DScene) return;
    if (Ref<DorvoPopupwin> scene = getNewestOpenHave3DPopwin()) scene->sceneObject().setActive(true);
}

/// Lets go of a template that was loaded ahead, unless it waits for another opening or is on its way there.
void DorvoPopupwinManager::releasePreload(const std::string& popSign) {
    auto found = preloads_.find(popSign);
    if (found == preloads_.end()) return;
    if (const auto& [loader, object] = found->second; object || (loader && loader->openLoad() != 0)) return;
    preloads_.erase(found);
    ResManager::removeFromCache(preloadOf(popSign), false);
}

// Pending windows count as well, or closing one window would take away the resources that the next
// of its class is loading.
bool DorvoPopupwinManager::isClassInUse(const std::string& popCls) const {
    return std::ranges::count(open_, popCls, &Open::popCls) || std::ranges::count(pending_, popCls, &Pending::popCls);
}

void DorvoPopupwinManager::releaseClass(const std::string& popCls) {
    // The class is empty when a window without a request was closed.
    if (popCls.empty() || isClassInUse(popCls)) return;
    ResManager::removeByScene(popCls);
    GuiStatistics::disposeAtlasByScene(popCls);
    // The script manager may not be there, and then there is nothing of its own to dispose of.
    if (LuaScriptMgr::Instance) LuaScriptMgr::Instance->disposeByDomain(popCls);
}

// What shows ----------------------------------------------------------------------------------------------------------

void DorvoPopupwinManager::settleMasks() {
    for (const Ref<DorvoPanel>& mask : {layers_.windows.mask, layers_.dialogs.mask}) {
        if (!mask || mask->isDying()) continue;
        // Searched from the end, so the window opened last decides. With modal A, then B that
        // isn't modal, then modal C out of view, the mask goes below A. Each layer's mask is
        // settled by itself.
        auto modal = std::find_if(open_.rbegin(), open_.rend(), [&](const Open& open) {
            return open.window->isModel && open.window->isInView() && layers_.maskOf(*open.window) == mask;
        });
        if (modal == open_.rend())
            mask->forceHide();
        else
            layers_.putMaskBelow(*modal->window);
    }
}

/// The engine doesn't tell a window that isn't enabled when its object comes and goes, so that can't ask for the masks.
void DorvoPopupwinManager::watchDisabledWindows() {
    bool hasChanged = false;
    for (Open& open : open_) {
        const bool isInView = open.window->isInView();
        // The exchange comes first so that it runs for each window, or an old state would count as
        // a change in a later frame. Enabled windows ask for the masks themselves, in onEnabled
        // and onDisabled.
        if (std::exchange(open.wasInView, isInView) != isInView && !open.window->isEnabled()) hasChanged = true;
    }
    if (hasChanged) settleMasks();
}

// Without `above` each fullscreen window is deactivated; otherwise only those of a lower order, so
// one at 300 hides one at 200 but not another at 300. uncoverNewest activates them again.
void DorvoPopupwinManager::hideAllFullscreenPop(const Ref<DorvoPopupwin>& above) {
    for (const Open& open : std::vector(open_))
        if (open.window->isFullscreen && (!above || open.window->sortingOrder < above->sortingOrder))
            open.window->sceneObject().setActive(false);
}

void DorvoPopupwinManager::removeWaitingOpenPopwin(const Ref<DorvoPopupwin>& window) {
    if (window->have3DScene) layers_.windows.mask->forceHide();
}

void DorvoPopupwinManager::swapConfirmToTop() {
    if (Ref<DorvoPopupwin> dialog = getMaxConfirmPopId()) dialog->bringToTop();
}

void DorvoPopupwinManager::describe(ClassOf<DorvoPopupwinManager>& it) {
    using Manager = DorvoPopupwinManager;
    it.extends<DorvoManaBase>();
    it.variable("sinstance", &sinstance);
    it.variable("have3DScenePopSign", &have3DScenePopSign);
    it.function("Instance", &Instance);
    it.operation(
        "closeAllPopWins", +[](Manager& self, std::optional<std::vector<std::string>> except) {
            // A script that gives no list closes every window but the dialogs.
            self.closeAllPopWins(except.value_or(std::vector<std::string>()));
        });
    it.operation("openPopupwin", &Manager::openPopupwin);
    it.operation("cachePopwin", &Manager::cachePopwin);
    it.operation("closePopupwin", &Manager::closePopupwin);
    it.operation("closePopwinByPopId", &Manager::closePopwinByPopId);
    it.operation("addToToolContainer", &Manager::addToToolContainer);
    it.operation("movePopwinFront", &Manager::movePopwinFront);
    it.operation("getPopupwin", &Manager::getPopupwin);
    it.operation("checkOpenPopwin", &Manager::checkOpenPopwin);
    it.operation("getPopTotal", &Manager::getPopTotal);
    it.operation("getShowPopupTotal", &Manager::getShowPopupTotal);
    it.holds(&Manager::layers_, &Manager::open_, &Manager::pending_, &Manager::preloads_, &Manager::cells_);
}
DORVO_CLASS(DorvoPopupwinManager);

}  // namespace dorvo
