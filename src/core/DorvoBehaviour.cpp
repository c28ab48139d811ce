/*
 * Gives framework behaviours their events, timers, script calls, visibility, place in the tree and
 * end. Own events go through a dispatcher fetched on demand; app-wide ones go through the game
 * object's dispatcher, with a private record so that they can be taken back. show() and hide()
 * store a wish in _forceShow, which the render queue applies later through
 * checkVisbileFromQueue(). Dispose() and the engine's onDestroyed() both pass through endOnce(),
 * which runs onEnd() and then drops app listeners, timers and tweens a single time.
 */
#include "core/DorvoBehaviour.h"

#include "app/DorvoGame.h"
#include "base/DorvoMathUtils.h"
#include "config/DorvoCore.h"
#include "core/DorvoBehaviourCache.h"
#include "core/DorvoDyBehaviour.h"
#include "core/EventDispatcher.h"
#include "core/SharedOperations.h"
#include "core/TimeManager.h"
#include "effects/tweens/DorvoTweenBase.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/renderers/SpriteMeshInstance.h"
#include "engine/drawing/renderers/SpriteRenderer.h"
#include "engine/scene/World.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "net/socket/DorvoSocketManager.h"
#include "resources/DorvoGameCache.h"
#include "resources/ResLoadScene.h"
#include "resources/ResTempData.h"
#include "script/DorvoCallLuaTool.h"
#include "ui/DorvoCompRenderQueue.h"
#include "ui/DorvoPanel.h"
#include "ui/DorvoUIRoot.h"
#include "ui/DorvoUITools.h"
#include "ui/SpriteMeshMask.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {

// The parts form a linked list from firstPart_ through next_; the base class releases before they
// do.
void DorvoBehaviour::releaseHeld() {
    Component::releaseHeld();
    for (WidgetPartBase* part = firstPart_; part; part = part->next_) part->letGo();
}

// 0 means that no id has been given out yet. With behTotal at 7 the first call stores and returns
// 8, and later calls return 8 again without touching the counter.
std::int32_t DorvoBehaviour::behCacheId() {
    if (behCacheId_ == 0) behCacheId_ = ++DorvoDyBehaviour::behTotal;
    return behCacheId_;
}

const Ref<DorvoUIRoot>& DorvoBehaviour::uiroot() { return DorvoCore::uiRoot; }
const Ref<Camera>& DorvoBehaviour::uiCamera() { return DorvoCore::uiCamera; }

// Looks the panel up on first use and keeps it. A miss isn't remembered, so the next call searches
// again; without a scene object there is no search and the stored value, perhaps null, is
// returned.
const Ref<DorvoPanel>& DorvoBehaviour::panel() {
    if (!panel_ && owner()) panel_ = sceneObject().get<DorvoPanel>();
    return panel_;
}

// Cached like panel(), and possibly null. The anchor, size and offset methods in the header
// dereference the result without a check.
const Ref<RectTransform>& DorvoBehaviour::rectTransform() {
    if (!rectTransform_ && owner()) rectTransform_ = sceneObject().rectTransform();
    return rectTransform_;
}

// The resource it came from -------------------------------------------------------------------------------------------

std::string DorvoBehaviour::getScene() const { return resData ? resData->scene : ""; }
void DorvoBehaviour::addResRef() {
    if (Ref<ResLoadBundle> entry = ResLoadScene::getResLoad(resData)) entry->addResRef(resData);
}

Ref<DorvoAssetLoader> DorvoBehaviour::createFromRes(const Ref<ResTempData>& request) {
    if (!request->scene.empty()) return DorvoGameCache::createFromRes(request);
    LogError("not have scene", request->resId());
    return nullptr;
}

// Events --------------------------------------------------------------------------------------------------------------

EventDispatcher& DorvoBehaviour::dispatcher() {
    // Fetched only when a listener is added or the app's dispatcher is asked for. The other
    // methods test eventDis themselves, so that merely removing or sending doesn't create a
    // dispatcher.
    if (!eventDis) eventDis = EventDispatcherCache::getEvt();
    return *eventDis;
}

// Only reports: the callers go on to add or remove the listener even when forceSign is set and the
// sign is missing.
void DorvoBehaviour::checkSign(const std::string& name, const std::string& sign) const {
    if (forceSign && sign.empty()) LogError("must have sign,", name);
}

void DorvoBehaviour::addEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                      const std::string& sign) {
    checkSign(name, sign);
    dispatcher().addEventListener(name, callback, sign);
}
void DorvoBehaviour::addEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign) {
    checkSign(name, sign);
    dispatcher().addEventListener(name, proxyId, sign);
}
void DorvoBehaviour::removeEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                         const std::string& sign) {
    if (!eventDis || isDispose) return;
    checkSign(name, sign);
    eventDis->removeEventListener(name, callback, sign);
}
void DorvoBehaviour::removeEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign) {
    if (!eventDis) return;
    checkSign(name, sign);
    eventDis->removeEventListener(name, proxyId, sign);
}
void DorvoBehaviour::removeEventListener(const std::string& name) {
    if (eventDis) eventDis->removeEventListener(name);
}
void DorvoBehaviour::removeAllAppEventByDomain(const std::string& domain) {
    if (eventDis) eventDis->removeAllAppEventByDomain(domain);
}
void DorvoBehaviour::removeAllLua() {
    if (eventDis) eventDis->removeAllLua();
}
void DorvoBehaviour::removeAllEventListener(const std::string& name) {
    if (!eventDis) return;
    eventDis->removeAllEventListener(name);
    // Only the clearing of every name offers the dispatcher back to the cache. If delEvt returns
    // true the reference is dropped, and the next addEventListener() fetches one again.
    if (name.empty() && EventDispatcherCache::delEvt(eventDis)) eventDis = nullptr;
}
bool DorvoBehaviour::haveEventListener(const std::string& name) const {
    return eventDis && eventDis->haveEventListener(name);
}
std::int32_t DorvoBehaviour::getEventListenerTotal(const std::string& name) const {
    return eventDis ? eventDis->getEventListenerTotal(name) : 0;
}

// The two flags close the way for events, not ended_. They are set after endOnce(), so onEnd() can
// still announce the end; afterwards this returns false.
bool DorvoBehaviour::dispatchEvent(const Ref<DorvoEvent>& event) {
    return eventDis && !isDispose && !destroyFromSys && eventDis->dispatchEvent(event);
}
// Looks for a listener before it builds the event, which saves an object when nobody listens.
void DorvoBehaviour::dispatchEvent(const std::string& name) {
    if (eventDis && eventDis->haveEventListener(name)) dispatchEvent(create<DorvoEvent>(name));
}

void DorvoBehaviour::sendAppEvent(const Ref<DorvoEvent>& event) {
    if (event && DorvoCore::game) DorvoCore::game->dispatchEvent(event);
}
void DorvoBehaviour::sendAppEvent(const std::string& name) {
    if (DorvoCore::game) DorvoCore::game->dispatchEvent(name);
}

Ref<EventDispatcher> DorvoBehaviour::appEvents() {
    // The local reference keeps the game object alive while its dispatcher is fetched.
    // dispatcher() creates one if needed, so the result is null only when the game is absent or
    // disposed, not because nobody has listened yet.
    Ref<DorvoBehaviour> game = DorvoCore::game;
    return game && !game->isDispose ? Ref<EventDispatcher>(&game->dispatcher()) : nullptr;
}

void DorvoBehaviour::listenerAppEvent(const std::string& name, const DorvoEvent::EventCallback& callback,
                                      const std::string& sign) {
    Ref<EventDispatcher> app = appEvents();
    // endOnce() takes the recorded app listeners back a single time, so one that an ended object
    // added after that would stay on the game object.
    if (!app || ended_) return;
    std::vector<DorvoEvent::EventCallback>& own = listenerAppCache_[name];
    if (std::find(own.begin(), own.end(), callback) == own.end()) own.push_back(callback);
    app->addEventListener(name, callback, sign);
}

void DorvoBehaviour::removeAppEvent(const std::string& name, const DorvoEvent::EventCallback& callback,
                                    const std::string& sign) {
    // The private record is cleaned even when the game is already gone, and a name without
    // callbacks leaves the map. A callback that isn't recorded is still passed on to the app's
    // dispatcher.
    if (auto own = listenerAppCache_.find(name); own != listenerAppCache_.end()) {
        std::erase(own->second, callback);
        if (own->second.empty()) listenerAppCache_.erase(own);
    }
    if (Ref<EventDispatcher> app = appEvents()) app->removeEventListener(name, callback, sign);
}

void DorvoBehaviour::removeAppEvent(const std::string& name) {
    listenerAppCache_.erase(name);
    if (DorvoCore::game) DorvoCore::game->removeEventListener(name);
}

void DorvoBehaviour::removeAllAppEvt() {
    // std::exchange empties the member before the loop, because removeAppEvent() erases from
    // listenerAppCache_ and would otherwise invalidate the iteration. Its lookup then finds
    // nothing, and only the removal from the app's dispatcher takes effect.
    for (auto& [name, callbacks] : std::exchange(listenerAppCache_, {}))
        for (const DorvoEvent::EventCallback& callback : callbacks) removeAppEvent(name, callback);
}

// Timers --------------------------------------------------------------------------------------------------------------

std::int32_t DorvoBehaviour::addFrameListener(const setFunction& callback, const std::string& sign,
                                              const Arguments& args) {
    // Has to test the caller's own sign, since timerSign() below replaces an empty one with the
    // class name. The listener is added either way.
    if (forceSign && sign.empty()) LogError("must have sign,");
    return TimeManager::Instance()->addFrameListener(callback, timerSign(sign), args);
}
std::int32_t DorvoBehaviour::setInterval(const setFunction& callback, float seconds, const std::string& sign,
                                         const Arguments& args) {
    return TimeManager::Instance()->setInterval(callback, seconds, timerSign(sign), args);
}
std::int32_t DorvoBehaviour::setTimeout(const setFunction& callback, float seconds, const std::string& sign,
                                        const Arguments& args) {
    return TimeManager::Instance()->setTimeout(callback, seconds, timerSign(sign), args);
}
void DorvoBehaviour::removeFrameListener(std::int32_t id) { TimeManager::Instance()->removeFrameListener(id); }
void DorvoBehaviour::clearSetTimeout(std::int32_t id) { TimeManager::Instance()->clearSetTimeout(id); }
void DorvoBehaviour::clearInterval(std::int32_t id) { TimeManager::Instance()->clearInterval(id); }

// The scripts' side of it ---------------------------------------------------------------------------------------------

void DorvoBehaviour::callBindLuaFun(const std::string& function) {
    if (isBoundToScene()) DorvoCallLuaTool::callLua("LuaDataProxy.callBindLua", *bindluaName, function);
}
void DorvoBehaviour::callBindLuaFun(const std::string& function, const Value& a, const Value& b) {
    if (isBoundToScene()) DorvoCallLuaTool::callLua("LuaDataProxy.callBindLua", *bindluaName, function, a, b);
}
// Two underscores separate three parts: "Win_Badge_Main" passes, while "Win_Badge" has only one
// and doesn't. An unset name gives false. Only the underscores are counted, so "a__" passes as
// well, with empty parts.
bool DorvoBehaviour::isBoundToScene() const {
    return bindluaName && std::count(bindluaName->begin(), bindluaName->end(), '_') >= 2;
}

void DorvoBehaviour::setBindPop(const std::string& popSign) {
    bindPop = popSign;
    if (popSign.empty()) LogError("bindPop is null", DorvoUITools::GetSceneObjectPath(getTransform()));
}

// Other behaviours ----------------------------------------------------------------------------------------------------

Ref<DorvoBehaviour> DorvoBehaviour::registerBehaviour(const ClassInfo& info, const Ref<SceneObject>& object,
                                                      const Arguments& args) {
    // The cast is unchecked, so info has to describe a DorvoBehaviour. The overload by name tests
    // that with isA(), and the templates in the header pass the class of their T.
    Ref<DorvoBehaviour> made(static_cast<DorvoBehaviour*>(object->add(info).behind()));
    // Both are set before registered() runs, so that hook can already rely on them. The new object
    // gets the same scene reference as this one, not this one itself.
    made->scene = scene;
    made->isPopwin = isPopwin;
    made->registered(args);
    return made;
}

Ref<DorvoBehaviour> DorvoBehaviour::registerBehaviour(const std::string& className, const Ref<SceneObject>& object,
                                                      const Arguments& args) {
    const ClassInfo* info = ClassRegistry::find(className);
    if (info && info->isA(classOf<DorvoBehaviour>())) return registerBehaviour(*info, object, args);
    LogError("there is no behaviour class", className);
    return nullptr;
}

Ref<SceneObject> DorvoBehaviour::newChild() {
    Ref<SceneObject> child = SceneObject::make();
    addChild(child);
    return child;
}
Ref<DorvoBehaviour> DorvoBehaviour::registerBehaviourByNewSceneObject(const std::string& className,
                                                                      const Arguments& args) {
    return registerBehaviour(className, newChild(), args);
}
Ref<DorvoBehaviour> DorvoBehaviour::luaRegisterBehaviour(const Ref<SceneObject>& object, const std::string& className,
                                                         const Value& argument) {
    return registerBehaviour(className, object, Arguments{argument});
}

// Windows and the server ----------------------------------------------------------------------------------------------

void DorvoBehaviour::openPopupwin(const Ref<DorvoPopupwinData>& request) {
    DorvoPopupwinManager::Instance()->openPopupwin(request);
}
void DorvoBehaviour::closePopupwin(const std::string& popSign) {
    DorvoPopupwinManager::Instance()->closePopupwin(popSign, true);
}

void DorvoBehaviour::openConfirm(const Ref<DorvoConfirmWinData>& request) {
    constexpr std::string_view hook = "DorvoLuaHooks.openConfirm";
    if (DorvoCallLuaTool::cacheFun(hook))
        DorvoCallLuaTool::callLua(hook, request);
    else
        DorvoPopupwinManager::Instance()->openPopupwin(request);
}

Ref<DorvoSocketSendDataProxy> DorvoBehaviour::getSocketSendDataProxy(std::int16_t messageId, std::int16_t back) {
    return DorvoSocketManager::getSocketSendData(messageId, back);
}
bool DorvoBehaviour::sendDataProxy(const Ref<DorvoSocketSendDataProxy>& message,
                                   const Ref<DorvoSocketManager>& manager) {
    return DorvoDyBehaviour::sendDataProxy(message, manager);
}

// Whether it shows ----------------------------------------------------------------------------------------------------

void DorvoBehaviour::show(bool) {
    if (isDispose || destroyFromSys) return;
    // The wish is stored even when nothing needs queueing. If hide() has queued an active object,
    // a show() before the queue runs finds it still active and adds nothing; the earlier entry
    // then applies _forceShow, which is true again.
    _forceShow = true;
    Ref<SceneObject> object = owner();
    if (object && !object->isActive()) DorvoCompRenderQueue::add(Ref<DorvoBehaviour>(this));
}

void DorvoBehaviour::hide() {
    // With enabled_hide off, both hide() and forceHide() are ignored, and the wish stays as it
    // was.
    if (isDispose || destroyFromSys || !enabled_hide) return;
    _forceShow = false;
    Ref<SceneObject> object = owner();
    if (object && object->isActive()) DorvoCompRenderQueue::add(Ref<DorvoBehaviour>(this));
}

bool DorvoBehaviour::isShow() const {
    // A wish to show counts at once, before the queue has acted. After hide() the answer stays
    // true until the object really is inactive, because without that wish the object's own state
    // decides.
    if (_forceShow) return true;
    Ref<SceneObject> object = owner();
    return !isDispose && object && object->isActive();
}

// The queue and the two force methods all end here. The state is tested again, because the object
// may have been disposed between being queued and being reached.
void DorvoBehaviour::checkVisbileFromQueue() {
    Ref<SceneObject> object = owner();
    if (!isDispose && !destroyFromSys && object) object->setActive(_forceShow);
}

void DorvoBehaviour::forceShow() {
    if (isDispose || destroyFromSys) return;
    _forceShow = true;
    checkVisbileFromQueue();
}
void DorvoBehaviour::forceHide() {
    if (isDispose || destroyFromSys || !enabled_hide) return;
    _forceShow = false;
    checkVisbileFromQueue();
}

void DorvoBehaviour::reflashByVisible() {
    Ref<SceneObject> object = owner();
    if (isDispose || destroyFromSys || !object) return;
    // Switching off and on makes whatever reacts to activation react again. The wish becomes true
    // as well, so that an entry still waiting in the queue can't hide the object afterwards.
    object->setActive(false);
    object->setActive(true);
    _forceShow = true;
}

// Its end -------------------------------------------------------------------------------------------------------------

void DorvoBehaviour::endOnce() {
    // The flag is set before onEnd() runs, so neither a Dispose() from inside onEnd() nor a later
    // onDestroyed() repeats the end. From here on forceInit() and listenerAppEvent() refuse too.
    if (std::exchange(ended_, true)) return;
    World::guard("onEnd", this, [this] { onEnd(); });
    // The clearing follows onEnd(), so that timers which onEnd() itself started with operations of
    // this object go as well.
    removeAllAppEvt();
    EventDispatcher::removeAllOf(*this);
    TimeManager::removeAllOf(*this);
    // The list is moved out first: a tween that calls removeTween() from its Dispose() then
    // changes the emptied member and not the list being walked.
    for (const Ref<DorvoTweenBase>& tween : std::exchange(tweens_, {}))
        World::guard("Dispose", tween.behind(), [&] { tween->Dispose(); });
}

void DorvoBehaviour::onDestroyed() {
    // Has to come before destroyFromSys is set, as that flag silences dispatchEvent() and onEnd()
    // may still send events.
    endOnce();
    // Adds the object to the cache at most once: a second visit finds destroyFromSys already set,
    // and an object that is disposed, or a game that is quitting, needs no later disposal.
    if (std::exchange(destroyFromSys, true) || isDispose || DorvoGame::quited) return;
    DorvoBehaviourCache::Add(Ref<DorvoBehaviour>(this));
}

/// The engine always comes by here, also for what never woke.
void DorvoBehaviour::dropListeners() {
    // Harmless when onDestroyed() has already run, since the exchanges in it and in endOnce() stop
    // a repeat. For an object that got no such call, this is where its end happens.
    onDestroyed();
    releaseHeldSoon();
}

void DorvoBehaviour::Dispose() {
    // While the game quits this does nothing, and the end is left to onDestroyed(), which still
    // runs endOnce().
    if (DorvoGame::quited || isDispose) return;
    endOnce();
    // Both flags go up before the scene object is destroyed, so the onDestroyed() that follows
    // doesn't put this object into the cache.
    isDispose = destroyFromSys = true;
    eventDis = nullptr;
    bindluaName.reset();
    // With a scene object, the release follows from its destruction through dropListeners().
    // Without one there is no such call to wait for, so it is requested here.
    if (Ref<SceneObject> object = owner())
        object->destroy();
    else
        releaseHeldSoon();
}

void DorvoBehaviour::DisposeFromLua() {
    // The binding goes first, so callBindLuaFun() from onEnd() no longer reaches the script class.
    // After a plain Dispose() it still can, because the name is reset there only after endOnce().
    bindluaName.reset();
    Dispose();
}

bool DorvoBehaviour::checkIsDisping() const {
    Ref<SceneObject> object = owner();
    return object && object->name() == destroyName;
}

// Placement -----------------------------------------------------------------------------------------------------------

void DorvoBehaviour::setPosition(Vector3 position) { transform().setPosition(position); }
// The text becomes a vector and goes to the overload above. That one is virtual, so a derived
// class that overrides it changes the text form too.
void DorvoBehaviour::setPosition(const std::string& position) { setPosition(DorvoMathUtils::strtoVector3(position)); }
void DorvoBehaviour::setRotation(Vector3 degrees) { transform().setEulerAngles(degrees); }
void DorvoBehaviour::setRotation(const std::string& degrees) { setRotation(DorvoMathUtils::strtoVector3(degrees)); }
void DorvoBehaviour::setRotation(Quaternion rotation) { transform().setRotation(rotation); }
void DorvoBehaviour::setLocalPosition(Vector3 position) { transform().setLocalPosition(position); }
void DorvoBehaviour::setLocalPosition(const std::string& position) {
    setLocalPosition(DorvoMathUtils::strtoVector3(position));
}
void DorvoBehaviour::setLocalRotation(const std::string& degrees) {
    transform().setLocalEulerAngles(DorvoMathUtils::strtoVector3(degrees));
}
void DorvoBehaviour::setScale(Vector3 scale) { transform().setLocalScale(scale); }
Vector3 DorvoBehaviour::getPosition() const { return transform().position(); }
Vector3 DorvoBehaviour::getLocalPosition() const { return transform().localPosition(); }
Vector3 DorvoBehaviour::getRotation() const { return transform().eulerAngles(); }
Vector3 DorvoBehaviour::getLocalRotation() const { return transform().localEulerAngles(); }
Vector3 DorvoBehaviour::getScale() const { return transform().localScale(); }

Vector3 DorvoBehaviour::getWorldScreenPos() const {
    Vector3 point = transform().toWorld(transform().localPosition());
    return DorvoCore::uiCamera->worldToScreen(point);
}

// Its place in the tree -----------------------------------------------------------------------------------------------

void DorvoBehaviour::addChild(const Ref<SceneObject>& child, const Ref<Transform>& parent, bool inited) {
    DorvoUITools::addChild(child, parent, inited);
}
void DorvoBehaviour::addChild(const Ref<SceneObject>& child) { addChild(child, Ref<Transform>(&transform()), true); }
void DorvoBehaviour::addChildInRoot(const Ref<SceneObject>& child) {
    addChild(child, Ref<Transform>(&DorvoCore::uiRoot->transform()), true);
}
void DorvoBehaviour::removeChild(const Ref<SceneObject>& child) { child->transform().setParent(nullptr, true); }

void DorvoBehaviour::removeAllChilds() {
    // The count is read once and the index only rises, which depends on destroy() leaving the
    // child list as it is until the loop has ended.
    for (std::int32_t i = 0, count = getChildCount(); i < count; ++i) transform().child(i)->sceneObject().destroy();
}
void DorvoBehaviour::setAllChildVisible(bool visible) {
    for (std::int32_t i = 0, count = getChildCount(); i < count; ++i)
        transform().child(i)->sceneObject().setActive(visible);
}
void DorvoBehaviour::moveDepthToTop(const Ref<SceneObject>& object) {
    DorvoUITools::BringForward(object ? object : owner());
}

Ref<DorvoBehaviour> DorvoBehaviour::findDorvoChild(const std::string& className, const std::string& path) const {
    Ref<Transform> child = transform().find(path);
    const ClassInfo* info = ClassRegistry::find(className);
    return child && info ? as<DorvoBehaviour>(child->sceneObject().get(*info)) : nullptr;
}

// How everything below it is drawn ------------------------------------------------------------------------------------

void DorvoBehaviour::layer_resetCompLayerByLayer(std::int32_t base) {
    // Groups the components by their present order. With base 10, the orders 0, 5, 5 and 20 become
    // 11, 12, 12 and 13: std::map walks its keys upward, equal orders stay equal, and gaps close.
    std::map<std::int32_t, std::vector<std::function<void(std::int32_t)>>> byOrder;
    // The closure captures the reference by value, because the loop variable is gone by the time
    // the setter runs.
    auto collect = [&](const auto& members) {
        for (const auto& one : members)
            byOrder[one->sortingOrder()].push_back([one](std::int32_t order) { one->setSortingOrder(order); });
    };
    collect(sceneObject().getBelow<Canvas>(true));
    collect(sceneObject().getBelow<SpriteMeshInstance>(true));
    collect(sceneObject().getBelow<SpriteRenderer>(true));
    // Writes only after all three kinds are collected; renumbering while collecting would mix new
    // orders with old ones and break the grouping.
    for (auto& [order, members] : byOrder) {
        ++base;
        for (auto& setOrder : members) setOrder(base);
    }
}

/// Whoever else has such a material sees the change too.
void DorvoBehaviour::setMaterialKey(const std::string& keyword, bool on) {
    auto set = [&](const Ref<Material>& material) {
        if (material) on ? material->enableKeyword(keyword) : material->disableKeyword(keyword);
    };
    for (const Ref<Image>& image : sceneObject().getBelow<Image>(true)) set(image->material());
    for (const Ref<SpriteMeshInstance>& mesh : sceneObject().getBelow<SpriteMeshInstance>(true))
        set(mesh->sharedMaterial());
    for (const Ref<SpriteRenderer>& sprite : sceneObject().getBelow<SpriteRenderer>(true))
        set(sprite->sharedMaterial());
}

void DorvoBehaviour::setChildrenSpriteMeshMask(const Ref<RectTransform>& mask) {
    for (const Ref<SpriteMeshMask>& one : sceneObject().getBelow<SpriteMeshMask>(true)) one->setMaskTransform(mask);
}

// Publishes the class under the names given as strings. Scripts depend on those strings, so a C++
// method can be renamed without harm to them while its string can't.
void DorvoBehaviour::describe(ClassOf<DorvoBehaviour>& it) {
    it.extends<Component>();
    describeSharedOperations(it);
    it.operation("getBehName", &DorvoBehaviour::getBehName);
    it.operation("setBehName", &DorvoBehaviour::setBehName);
    it.operation("getScene", &DorvoBehaviour::getScene);
    it.operation("startBeh", &DorvoBehaviour::startBeh);

    // The method is overloaded, so a bare member pointer would be ambiguous. The lambda picks one
    // overload, and the plus sign turns it into a plain function pointer.
    it.operation(
        "removeEventListener", +[](DorvoBehaviour& self, std::string name) { self.removeEventListener(name); });
    // std::optional stands in for the C++ default argument, which a function pointer doesn't
    // carry. A missing name becomes the empty string and so clears every name.
    it.operation(
        "removeAllEventListener",
        +[](DorvoBehaviour& self, std::optional<std::string> name) { self.removeAllEventListener(name.value_or("")); });
    it.operation("removeAllAppEventByDomain", &DorvoBehaviour::removeAllAppEventByDomain);
    it.operation("removeAllLua", &DorvoBehaviour::removeAllLua);
    it.operation("doEventListener", &DorvoBehaviour::doEventListener);
    it.operation(
        "listenerAppEvent",
        +[](DorvoBehaviour& self, std::string name, DorvoEvent::EventCallback callback,
            std::optional<std::string> sign) { self.listenerAppEvent(name, callback, sign.value_or("")); });
    it.operation(
        "removeAppEvent",
        +[](DorvoBehaviour& self, std::string name, DorvoEvent::EventCallback callback,
            std::optional<std::string> sign) { self.removeAppEvent(name, callback, sign.value_or("")); });
    it.operation("removeAppEvent", +[](DorvoBehaviour& self, std::string name) { self.removeAppEvent(name); });

    it.operation("setBindLua", &DorvoBehaviour::setBindLua);
    it.operation("getBindLua", &DorvoBehaviour::getBindLua);
    it.operation("setBindPop", &DorvoBehaviour::setBindPop);
    it.operation("callBindLuaFun", +[](DorvoBehaviour& self, std::string function) { self.callBindLuaFun(function); });
    it.operation(
        "callBindLuaFun",
        +[](DorvoBehaviour& self, std::string function, Value a, Value b) { self.callBindLuaFun(function, a, b); });
    it.operation("registered", &DorvoBehaviour::registered);
    it.operation(
        "registerBehaviour", +[](DorvoBehaviour& self, std::string className, SceneObject& object, Arguments args) {
            return self.registerBehaviour(className, Ref<SceneObject>(&object), args);
        });
    it.operation(
        "registerBehaviourByNewSceneObject", +[](DorvoBehaviour& self, std::string className, Arguments args) {
            return self.registerBehaviourByNewSceneObject(className, args);
        });
    // A missing argument becomes an empty Value, so registered() receives one argument either way.
    it.operation(
        "luaRegisterBehaviour",
        +[](DorvoBehaviour& self, SceneObject& object, std::string className, std::optional<Value> argument) {
            return self.luaRegisterBehaviour(Ref<SceneObject>(&object), className, argument.value_or(Value()));
        });
    it.operation("openPopupwin", &DorvoBehaviour::openPopupwin);
    it.operation("closePopupwin", &DorvoBehaviour::closePopupwin);

    it.operation("forceShow", &DorvoBehaviour::forceShow);
    it.operation("forceHide", &DorvoBehaviour::forceHide);
    it.operation("reflashByVisible", &DorvoBehaviour::reflashByVisible);
    it.operation("checkVisbileFromQueue", &DorvoBehaviour::checkVisbileFromQueue);
    it.operation("addTween", &DorvoBehaviour::addTween);
    it.operation("checkIsDisping", &DorvoBehaviour::checkIsDisping);

    it.operation("getPosition", &DorvoBehaviour::getPosition);
    it.operation("getLocalPosition", &DorvoBehaviour::getLocalPosition);
    it.operation("getRotation", &DorvoBehaviour::getRotation);
    it.operation("getLocalRotation", &DorvoBehaviour::getLocalRotation);
    it.operation("getScale", &DorvoBehaviour::getScale);
    it.operation("getLocalEulerAngles", &DorvoBehaviour::getLocalEulerAngles);
    it.operation("setLocalEulerAngles", &DorvoBehaviour::setLocalEulerAngles);
    it.operation("getWorldScreenPos", &DorvoBehaviour::getWorldScreenPos);
    it.operation("setAnchoredPosition", &DorvoBehaviour::setAnchoredPosition);
    it.operation("getAnchoredPosition", &DorvoBehaviour::getAnchoredPosition);
    it.operation("setSizeDelta", &DorvoBehaviour::setSizeDelta);
    it.operation("getSizeDelta", &DorvoBehaviour::getSizeDelta);
    it.operation("setOffsetMax", &DorvoBehaviour::setOffsetMax);
    it.operation("setOffsetMin", &DorvoBehaviour::setOffsetMin);

    it.operation("addChild", +[](DorvoBehaviour& self, Ref<SceneObject> child) { self.addChild(child); });
    it.operation("getChild", &DorvoBehaviour::getChild);
    it.operation("getChildTotal", &DorvoBehaviour::getChildTotal);
    it.operation("getChildCount", &DorvoBehaviour::getChildCount);
    it.operation("removeChild", &DorvoBehaviour::removeChild);
    it.operation("removeAllChilds", &DorvoBehaviour::removeAllChilds);
    it.operation("setAllChildVisible", &DorvoBehaviour::setAllChildVisible);
    it.operation("setParent", &DorvoBehaviour::setParent);
    it.operation("setName", &DorvoBehaviour::setName);
    it.operation("bringToTop", &DorvoBehaviour::bringToTop);
    it.operation(
        "moveDepthToTop", +[](DorvoBehaviour& self, std::optional<Ref<SceneObject>> object) {
            self.moveDepthToTop(object.value_or(nullptr));
        });

    it.operation("layer_resetCompLayerByLayer", &DorvoBehaviour::layer_resetCompLayerByLayer);
    it.operation("setChildrenSpriteMeshMask", &DorvoBehaviour::setChildrenSpriteMeshMask);
    it.operation("setMaterialKeyEnable", &DorvoBehaviour::setMaterialKeyEnable);
    it.operation("setMaterialKeyDisable", &DorvoBehaviour::setMaterialKeyDisable);

    it.field("isUseLuaScript", &DorvoBehaviour::isUseLuaScript);
    it.property("scene", &DorvoBehaviour::scene);
    it.property("data", &DorvoBehaviour::data);
    it.property("resData", &DorvoBehaviour::resData);
    it.property("eventDis", &DorvoBehaviour::eventDis);
    it.property("bindluaName", &DorvoBehaviour::bindluaName);
    it.property("bindPop", &DorvoBehaviour::bindPop);
    it.property("isPopwin", &DorvoBehaviour::isPopwin);
    // Accessors instead of the member, so that overrides of the virtual getter and setter take
    // effect.
    it.property("isFromLua", &DorvoBehaviour::isFromLua, &DorvoBehaviour::setFromLua);
    it.property("disposeTime", &DorvoBehaviour::disposeTime);
    it.property("forceSign", &DorvoBehaviour::forceSign);
    it.property("started", &DorvoBehaviour::started);
    it.property("destroyFromSys", &DorvoBehaviour::destroyFromSys);
    it.property("_forceShow", &DorvoBehaviour::_forceShow);
    it.property("enabled_hide", &DorvoBehaviour::enabled_hide);
    it.property("visibleQueueIndex", &DorvoBehaviour::visibleQueueIndex);
    it.property("panel", &DorvoBehaviour::panel, &DorvoBehaviour::setPanel);
    it.property("rectTransform", &DorvoBehaviour::rectTransform, &DorvoBehaviour::setRectTransform);
    // These private members aren't published as fields, yet they hold references, so they are
    // named here to be let go of at the end together with the described ones.
    it.holds(&DorvoBehaviour::panel_, &DorvoBehaviour::rectTransform_, &DorvoBehaviour::listenerAppCache_,
             &DorvoBehaviour::tweens_);
    // These are statics, shared by all objects of the class. The last one exposes
    // DorvoBehaviourCache::monos under a different name.
    it.variable("flag5", &DorvoBehaviour::flag5);
    it.variable("destroyName", &DorvoBehaviour::destroyName);
    it.variable("disposing", &DorvoBehaviourCache::monos);
}
DORVO_CLASS(DorvoBehaviour);

}  // namespace dorvo
