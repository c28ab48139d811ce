/*
 * Gives a behaviour its ids, an event dispatcher of its own, timers, socket messages and control
 * over a scene object. Most methods check that their target exists and pass the call on to the
 * service that does the work. The dispatcher is fetched when the first listener is added, and the
 * other event methods accept that there is none. Dispose ends the life of the object: it runs
 * onEnd once, then drops listeners, timers and held resources. Describe registers the operations
 * that scripts may call.
 */
#include "core/DorvoDyBehaviour.h"

#include "app/DorvoGame.h"
#include "base/DorvoMathUtils.h"
#include "config/DorvoCore.h"
#include "core/EventDispatcher.h"
#include "core/SharedOperations.h"
#include "core/TimeManager.h"
#include "engine/scene/World.h"
#include "net/socket/DorvoSocketManager.h"
#include "resources/ResLoadScene.h"
#include "resources/ResTempData.h"
#include "ui/DorvoUIRoot.h"
#include "ui/DorvoUITools.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {

// The next id to hand out, so the first object that asks gets 1000.
std::int32_t DorvoDyBehaviour::instanceID_total = 1000;
// The last id handed out, unlike instanceID_total: it is raised before use, so the first
// behCacheId is 2 and 0 can stand for "none yet".
std::int32_t DorvoDyBehaviour::behTotal = 1;

std::int32_t DorvoDyBehaviour::GetInstanceID() {
    // A negative value means no id yet. Ids are given on first request, so they follow the order
    // of asking, not of creation.
    if (instanceId_ < 0) instanceId_ = instanceID_total++;
    return instanceId_;
}
std::int32_t DorvoDyBehaviour::behCacheId() {
    if (behCacheId_ == 0) behCacheId_ = ++behTotal;
    return behCacheId_;
}
const Ref<DorvoUIRoot>& DorvoDyBehaviour::uiroot() { return DorvoCore::uiRoot; }
const Ref<Camera>& DorvoDyBehaviour::uiCamera() { return DorvoCore::uiCamera; }

void DorvoDyBehaviour::addResRef() {
    // Without a load entry for resData_ no reference is counted, and the caller is not told.
    if (Ref<ResLoadBundle> entry = ResLoadScene::getResLoad(resData_)) entry->addResRef(resData_);
}

// Events --------------------------------------------------------------------------------------------------------------

EventDispatcher& DorvoDyBehaviour::dispatcher() {
    // Only adding a listener comes through here, so an object that never listens never takes a
    // dispatcher. After removeAllEventListener, the next add fetches another one.
    if (!eventDis) eventDis = EventDispatcherCache::getEvt();
    return *eventDis;
}
void DorvoDyBehaviour::addEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                        const std::string& sign) {
    dispatcher().addEventListener(name, callback, sign);
}
void DorvoDyBehaviour::addEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign) {
    dispatcher().addEventListener(name, proxyId, sign);
}
void DorvoDyBehaviour::removeEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                           const std::string& sign) {
    if (eventDis) eventDis->removeEventListener(name, callback, sign);
}
void DorvoDyBehaviour::removeEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign) {
    if (eventDis) eventDis->removeEventListener(name, proxyId, sign);
}
void DorvoDyBehaviour::removeAllEventListener() {
    // With removeAllEvtEnabled off, the listeners and the dispatcher stay, even when Dispose makes
    // the call.
    if (!eventDis || !removeAllEvtEnabled) return;
    // The member is cleared first, so code that runs during the removal finds no dispatcher here,
    // and a repeated call returns at once. The local reference keeps the dispatcher alive until
    // delEvt has it.
    Ref<EventDispatcher> dispatcher = std::exchange(eventDis, nullptr);
    dispatcher->removeAllEventListener();
    // Comes after the removal, so the cache receives a dispatcher that has been told to drop its
    // listeners.
    EventDispatcherCache::delEvt(dispatcher);
}
bool DorvoDyBehaviour::haveEventListener(const std::string& name) const {
    return eventDis && eventDis->haveEventListener(name);
}
std::int32_t DorvoDyBehaviour::getEventListenerTotal(const std::string& name) const {
    return eventDis ? eventDis->getEventListenerTotal(name) : 0;
}
void DorvoDyBehaviour::dispatchEvent(const Ref<DorvoEvent>& event) {
    // Without a dispatcher nobody has listened, so the event can be dropped.
    if (eventDis) eventDis->dispatchEvent(event);
}
void DorvoDyBehaviour::dispatchEvent(const std::string& name) {
    // Both conditions are tested before the event is created, so a name nobody can hear costs no
    // allocation.
    if (enabledEvent && eventDis) eventDis->dispatchEvent(create<DorvoEvent>(name));
}

void DorvoDyBehaviour::sendAppEvent(const Ref<DorvoEvent>& event) {
    // Goes to the listeners of the game object, not to this object's own. Before the game exists,
    // or with enabledEvent off, the event is dropped and not kept for later.
    if (enabledEvent && DorvoCore::game) DorvoCore::game->dispatchEvent(event);
}
void DorvoDyBehaviour::sendAppEvent(const std::string& name) {
    if (enabledEvent && DorvoCore::game) DorvoCore::game->dispatchEvent(name);
}
void DorvoDyBehaviour::listenerAppEvent(const std::string& name, const DorvoEvent::EventCallback& callback) {
    // The callback is added to the dispatcher from appEvents and not to eventDis, so
    // haveEventListener and getEventListenerTotal here do not count it. If there is no such
    // dispatcher yet, the request is lost.
    if (Ref<EventDispatcher> app = DorvoBehaviour::appEvents()) app->addEventListener(name, callback);
}

// Timers --------------------------------------------------------------------------------------------------------------

std::int32_t DorvoDyBehaviour::addFrameListener(const setFunction& callback, const std::string& sign,
                                                const Arguments& args) {
    // Each method that starts a timer passes its sign through timerSign first, so TimeManager does
    // not get the caller's text directly. The id returned is TimeManager's own, unchanged.
    return TimeManager::Instance()->addFrameListener(callback, timerSign(sign), args);
}
std::int32_t DorvoDyBehaviour::addFrameListener(std::int32_t proxyId, const std::string& sign, const Arguments& args) {
    return TimeManager::Instance()->addFrameListener(proxyId, timerSign(sign), args);
}
std::int32_t DorvoDyBehaviour::setInterval(const setFunction& callback, float seconds, const std::string& sign,
                                           const Arguments& args) {
    return TimeManager::Instance()->setInterval(callback, seconds, timerSign(sign), args);
}
std::int32_t DorvoDyBehaviour::setTimeout(const setFunction& callback, float seconds, const std::string& sign,
                                          const Arguments& args) {
    return TimeManager::Instance()->setTimeout(callback, seconds, timerSign(sign), args);
}
void DorvoDyBehaviour::removeFrameListener(std::int32_t id) { TimeManager::Instance()->removeFrameListener(id); }
void DorvoDyBehaviour::clearSetTimeout(std::int32_t id) { TimeManager::Instance()->clearSetTimeout(id); }
void DorvoDyBehaviour::clearInterval(std::int32_t id) { TimeManager::Instance()->clearInterval(id); }

// The server and the player -------------------------------------------------------------------------------------------

Ref<DorvoSocketSendDataProxy> DorvoDyBehaviour::getSocketSendDataProxy(std::int16_t messageId, std::int16_t back) {
    return DorvoSocketManager::getSocketSendData(messageId, back);
}
bool DorvoDyBehaviour::sendDataProxy(const Ref<DorvoSocketSendDataProxy>& message,
                                     const Ref<DorvoSocketManager>& manager) {
    // A null manager means the main connection. False comes back when neither exists, or when the
    // connection itself returns false.
    Ref<DorvoSocketManager> connection = manager ? manager : DorvoCore::mainSocketManager;
    return connection && connection->sendDataProxy(message);
}
bool DorvoDyBehaviour::sendChatDataProxy(const Ref<DorvoSocketSendDataProxy>& message) {
    // Has no fallback: without a chat connection the message is not sent over the main one.
    return DorvoCore::chatSocketManager && DorvoCore::chatSocketManager->sendDataProxy(message);
}
void DorvoDyBehaviour::openConfirm(const Ref<DorvoConfirmWinData>& request) {
    DorvoPopupwinManager::Instance()->openPopupwin(request);
}

// Its scene object ----------------------------------------------------------------------------------------------------

void DorvoDyBehaviour::show(bool) {
    // The flag is ignored in this version of show; an override may use it.
    if (sceneObject) sceneObject->setActive(true);
}
void DorvoDyBehaviour::hide() {
    if (sceneObject) sceneObject->setActive(false);
}
void DorvoDyBehaviour::setPosition(Vector3 position) {
    // Like the other setters here, this does nothing without a scene object, and the value is not
    // remembered for one that is set later.
    if (sceneObject) sceneObject->transform().setPosition(position);
}
// The text forms parse into a Vector3 and call the overload above, so an override of parsing or
// null handling is needed in one place only.
void DorvoDyBehaviour::setPosition(const std::string& position) { setPosition(DorvoMathUtils::strtoVector3(position)); }
void DorvoDyBehaviour::setRotation(Vector3 degrees) {
    // A Vector3 holds Euler angles in degrees, while the Quaternion overload is applied as it is.
    // The argument type alone decides which one runs.
    if (sceneObject) sceneObject->transform().setEulerAngles(degrees);
}
void DorvoDyBehaviour::setRotation(const std::string& degrees) { setRotation(DorvoMathUtils::strtoVector3(degrees)); }
void DorvoDyBehaviour::setRotation(Quaternion rotation) {
    if (sceneObject) sceneObject->transform().setRotation(rotation);
}
void DorvoDyBehaviour::setLocalPosition(Vector3 position) {
    if (sceneObject) sceneObject->transform().setLocalPosition(position);
}
void DorvoDyBehaviour::setLocalPosition(const std::string& position) {
    setLocalPosition(DorvoMathUtils::strtoVector3(position));
}
void DorvoDyBehaviour::setLocalRotation(const std::string& degrees) {
    // Sets angles relative to the parent, whereas setRotation sets them in world space. The text
    // is parsed only if there is a scene object.
    if (sceneObject) sceneObject->transform().setLocalEulerAngles(DorvoMathUtils::strtoVector3(degrees));
}
void DorvoDyBehaviour::setScale(Vector3 scale) {
    if (sceneObject) sceneObject->transform().setLocalScale(scale);
}
void DorvoDyBehaviour::addChild(const Ref<SceneObject>& child, const Ref<Transform>& parent, bool inited) {
    DorvoUITools::addChild(child, parent, inited);
}
void DorvoDyBehaviour::addChildInRoot(const Ref<SceneObject>& child) {
    // uiRoot is used without a null test, so it must be set before the first call.
    addChild(child, Ref<Transform>(&DorvoCore::uiRoot->transform()), true);
}

// Safe to repeat: once isDispose is set, later calls return at once. The order matters, since
// onEnd has to run while the listeners, timers and resources are still there.
void DorvoDyBehaviour::Dispose() {
    if (isDispose) return;
    // The flag is raised before onEnd runs, so a Dispose called from within onEnd does not start
    // it a second time. If the object has already ended, onEnd is skipped and only the cleanup
    // remains.
    if (!std::exchange(ended_, true)) World::guard("onEnd", this, [this] { onEnd(); });
    // Set after onEnd, which therefore still sees the object as not disposed.
    isDispose = true;
    EventDispatcher::removeAllOf(*this);
    TimeManager::removeAllOf(*this);
    releaseHeldSoon();
    // Comes after onEnd, so listeners that onEnd added to eventDis are covered too.
    removeAllEventListener();
}

void DorvoDyBehaviour::describe(ClassOf<DorvoDyBehaviour>& it) {
    it.extends<Object>();
    it.constructor();
    // Registers the shared operations first; the ones below are added for this class.
    describeSharedOperations(it);
    it.operation("GetInstanceID", &DorvoDyBehaviour::GetInstanceID);
    it.operation("onStart", &DorvoDyBehaviour::onStart);
    it.operation("onUpdate", &DorvoDyBehaviour::onUpdate);
    it.operation("onEnabled", &DorvoDyBehaviour::onEnabled);
    it.operation("onDisabled", &DorvoDyBehaviour::onDisabled);
    it.operation("removeAllEventListener", &DorvoDyBehaviour::removeAllEventListener);
    it.operation("listenerAppEvent", &DorvoDyBehaviour::listenerAppEvent);
    // The method is overloaded, so its bare name would be ambiguous. The lambda picks the form
    // with a proxy id, the one scripts use for their callbacks.
    it.operation(
        "addFrameListener", +[](DorvoDyBehaviour& self, std::int32_t proxyId, std::string sign, Arguments args) {
            return self.addFrameListener(proxyId, sign, args);
        });
    it.property("name", &DorvoDyBehaviour::name);
    it.property("enabled", &DorvoDyBehaviour::enabled);
    it.property("enabledEvent", &DorvoDyBehaviour::enabledEvent);
    it.property("sceneObject", &DorvoDyBehaviour::sceneObject);
    it.property("transform", &DorvoDyBehaviour::transform);
    it.property("resData", &DorvoDyBehaviour::resData, &DorvoDyBehaviour::setResData);
    it.property("eventDis", &DorvoDyBehaviour::eventDis);
    it.holds(&DorvoDyBehaviour::resData_);
    // Registered by address, so scripts and C++ work with the same counters.
    it.variable("instanceID_total", &DorvoDyBehaviour::instanceID_total);
    it.variable("behTotal", &DorvoDyBehaviour::behTotal);
}
DORVO_CLASS(DorvoDyBehaviour);

}  // namespace dorvo
