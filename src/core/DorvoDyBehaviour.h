#pragma once
#include <optional>
#include <string>

#include "core/DorvoDebug.h"
#include "core/DorvoEvent.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

class Camera;
class DorvoConfirmWinData;
class DorvoSocketManager;
class DorvoSocketSendDataProxy;
class DorvoUIRoot;
class EventDispatcher;
class ResTempData;

/// Base of the framework objects that live on no scene object: loaders, managers, connections, tweens. It offers what
/// `DorvoBehaviour` does where that makes sense. Its owner steps it, and disposes of it.
///
/// It ends as the other base does: `onEnd` runs once, and the timers and listeners whose callback is an operation of it
/// go. As the last thing in that frame it lets go of its request, the members that it describes and those that it
/// `holds`. So what was disposed isn't used again.
class DorvoDyBehaviour : public Object {
public:
    using setFunction = Callback<void(const Arguments&)>;  // of a timer
    static void describe(ClassOf<DorvoDyBehaviour>& it);

    // Hooks. The first runs once, when it is made; its owner calls the others.
    virtual void onStart() {}
    virtual void onUpdate() {}
    virtual void onEnabled() {}
    virtual void onDisabled() {}
    virtual void onDestroyed() {}

    // Who it is.
    /// Given out when it is first asked for, from 1000 on.
    std::int32_t GetInstanceID();
    /// Unique among all framework objects, those on scene objects included.
    std::int32_t behCacheId();
    bool isValid() const { return !isDispose; }
    static const Ref<DorvoUIRoot>& uiroot();
    static const Ref<Camera>& uiCamera();
    const Ref<ResTempData>& resData() const { return resData_; }
    virtual void setResData(const Ref<ResTempData>& request) { resData_ = request; }
    /// Keeps the resource as long as the request's scene.
    void addResRef();

    // Its own events.
    virtual void addEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                  const std::string& sign = {});
    virtual void addEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign = {});
    virtual void removeEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                     const std::string& sign = {});
    virtual void removeEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign = {});
    virtual void removeAllEventListener();
    virtual bool haveEventListener(const std::string& name) const;
    std::int32_t getEventListenerTotal(const std::string& name) const;
    void dispatchEvent(const Ref<DorvoEvent>& event);
    void dispatchEvent(const std::string& name);

    // Events of the whole app.
    void sendAppEvent(const Ref<DorvoEvent>& event);
    void sendAppEvent(const std::string& name);
    /// An operation of this object ends with it; a script's function stays.
    void listenerAppEvent(const std::string& name, const DorvoEvent::EventCallback& callback);

    // Timers, as those of `DorvoBehaviour`.
    virtual std::int32_t addFrameListener(const setFunction& callback, const std::string& sign = {},
                                          const Arguments& args = {});
    virtual std::int32_t addFrameListener(std::int32_t proxyId, const std::string& sign, const Arguments& args = {});
    virtual void removeFrameListener(std::int32_t id);
    virtual std::int32_t setInterval(const setFunction& callback, float seconds, const std::string& sign = {},
                                     const Arguments& args = {});
    virtual std::int32_t setTimeout(const setFunction& callback, float seconds, const std::string& sign = {},
                                    const Arguments& args = {});
    virtual void clearSetTimeout(std::int32_t id);
    virtual void clearInterval(std::int32_t id);

    // The log.
    template <class... A>
    static void trace(const A&... values) {
        DorvoDebug::Log(values...);
    }
    template <class... A>
    static void LogWarning(const A&... values) {
        DorvoDebug::LogWarning(values...);
    }
    template <class... A>
    static void LogError(const A&... values) {
        DorvoDebug::LogError(values...);
    }

    // The server and the player. False when it can't be sent.
    static Ref<DorvoSocketSendDataProxy> getSocketSendDataProxy(std::int16_t messageId, std::int16_t back);
    static bool sendDataProxy(const Ref<DorvoSocketSendDataProxy>& message,
                              const Ref<DorvoSocketManager>& manager = nullptr);
    static bool sendChatDataProxy(const Ref<DorvoSocketSendDataProxy>& message);
    static void openConfirm(const Ref<DorvoConfirmWinData>& request);

    // The scene object that its owner gave it, if any. Without one these do nothing.
    virtual Ref<SceneObject> getSceneObject() const { return nullptr; }
    virtual Ref<Transform> getTransform() const { return nullptr; }
    virtual Vector3 getMouseOrbitTargetPos() { return Vector3(0); }
    Ref<Transform> transform() const { return sceneObject ? Ref<Transform>(&sceneObject->transform()) : nullptr; }
    void show(bool isFirst = false);
    void hide();
    bool isShow() const { return sceneObject && sceneObject->isActive(); }
    virtual void setPosition(Vector3 position);
    void setPosition(const std::string& position);
    virtual void setRotation(Vector3 degrees);
    void setRotation(const std::string& degrees);
    virtual void setRotation(Quaternion rotation);
    virtual void setLocalPosition(Vector3 position);
    void setLocalPosition(const std::string& position);
    void setLocalRotation(const std::string& degrees);
    virtual void setScale(Vector3 scale);
    static void addChild(const Ref<SceneObject>& child, const Ref<Transform>& parent, bool inited);
    static void addChildInRoot(const Ref<SceneObject>& child);

    /// Hooks of pools.
    virtual void spawn() {}
    virtual void despawn() {}

    /// Ends it, once: its listeners go. Override `onEnd` instead.
    virtual void Dispose();
    void DisposeFromLua() { Dispose(); }

    std::optional<std::string> name;  // free for owners and scripts
    Ref<SceneObject> sceneObject;
    Ref<EventDispatcher> eventDis;  // none before the first listener
    bool isDispose = false;
    bool enabled = true;                   // for owners and scripts
    bool enabledEvent = true;              // off: it sends no app event, and none of its own by name
    bool removeAllEvtEnabled = true;       // off: `Dispose` leaves the listeners, who still have to hear of an error
    std::int32_t objCollectIndex = 0;      // for collectors
    static std::int32_t instanceID_total;  // the next to give out
    static std::int32_t behTotal;          // the last cache id given out

protected:
    void onMade() override { onStart(); }
    /// The one place to end. It runs once, at the beginning of `Dispose`, and can still send events. An object that
    /// nobody disposes of is only freed. An override calls its base's last.
    virtual void onEnd() {}

private:
    const std::string& timerSign(const std::string& sign) const { return sign.empty() ? classInfo().name : sign; }
    EventDispatcher& dispatcher();

    std::int32_t instanceId_ = -1;
    std::int32_t behCacheId_ = 0;
    bool ended_ = false;
    Ref<ResTempData> resData_;
};

}  // namespace dorvo
