#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/DorvoDebug.h"
#include "core/DorvoEvent.h"
#include "core/WidgetPart.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

class Camera;
class DorvoAssetLoader;
class DorvoConfirmWinData;
class DorvoPanel;
class DorvoPopupwin;
class DorvoPopupwinData;
class DorvoSocketManager;
class DorvoSocketSendDataProxy;
class DorvoTweenBase;
class DorvoUIRoot;
class EventDispatcher;
class ResTempData;

/// Base of every framework object that lives on a scene object: widgets, windows, cameras, screens. It has events,
/// timers, a way to the scripts, and one way to end.
///
/// Show and hide are wishes, which the render queue fulfils within its budget.
///
/// A class that derives from it writes at most two hooks, and its operations need to remember neither:
///
///     class Badge : public DorvoComponent {
///         void myAwake() override;                // once, at its start or at the first use of a part
///         void onEnd() override;                  // once, however it ends
///         WidgetPart<Text> label{this, "Label"};  // reached as `label()`
///         Ref<Task> task_;                        // named in `describe`: `it.holds(&Badge::task_)`
///     };
///
/// At its end go by themselves: the timers and the listeners, on whichever object, whose callback is an operation of
/// it; the app listeners that it placed; its tweens. As the last thing in that frame it lets go of its own listeners,
/// its parts, the members that it describes and those that it `holds`.
class DorvoBehaviour : public Component {
public:
    using setFunction = Callback<void(const Arguments&)>;  // of a timer
    static void describe(ClassOf<DorvoBehaviour>& it);
    void releaseHeld() override;

    // Who it is.
    /// Unique among all framework objects, given out when it is first asked for.
    std::int32_t behCacheId();
    virtual std::optional<std::string> getBehName() const { return behName_; }
    void setBehName(const std::optional<std::string>& name) { behName_ = name; }
    virtual bool isValid() const { return !isDispose; }
    virtual bool isFromLua() const { return isFromLua_; }
    virtual void setFromLua(bool fromLua) { isFromLua_ = fromLua; }
    Ref<SceneObject> getSceneObject() const { return owner(); }
    static const Ref<DorvoUIRoot>& uiroot();
    static const Ref<Camera>& uiCamera();
    /// The panel on the same scene object.
    const Ref<DorvoPanel>& panel();
    void setPanel(const Ref<DorvoPanel>& panel) { panel_ = panel; }
    const Ref<RectTransform>& rectTransform();
    void setRectTransform(const Ref<RectTransform>& transform) { rectTransform_ = transform; }
    virtual void startBeh() { started = true; }

    // Its beginning.
    void onStart() override { forceInit(); }
    /// Runs `myAwake` unless that has run or it has ended. An operation that reaches a part needn't call it.
    void forceInit() {
        if (!ended_ && !std::exchange(_myAwake, true)) myAwake();
    }

    // The resource it came from.
    /// The scene of its load request, empty without one.
    std::string getScene() const;
    /// Keeps the resource as long as the request's scene.
    void addResRef();
    /// None without a scene in the request.
    Ref<DorvoAssetLoader> createFromRes(const Ref<ResTempData>& request);

    // Its own events.
    virtual void addEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                  const std::string& sign = {});
    virtual void addEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign = {});
    virtual void removeEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                     const std::string& sign = {});
    virtual void removeEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign = {});
    virtual void removeEventListener(const std::string& name);
    void removeAllAppEventByDomain(const std::string& domain);
    void removeAllLua();
    /// All of one name, or of every name when it is empty.
    void removeAllEventListener(const std::string& name = {});
    virtual bool haveEventListener(const std::string& name) const;
    std::int32_t getEventListenerTotal(const std::string& name) const;
    /// Whether anybody was there to hear it.
    bool dispatchEvent(const Ref<DorvoEvent>& event);
    void dispatchEvent(const std::string& name);
    /// Whether its callbacks want events now. Those of a window that isn't shown don't.
    virtual bool doEventListener() { return !isPopwin || isShow(); }

    // Events of the whole app, which the one game object carries.
    static void sendAppEvent(const Ref<DorvoEvent>& event);
    static void sendAppEvent(const std::string& name);
    /// Their dispatcher; none while there is no game object.
    static Ref<EventDispatcher> appEvents();
    /// Ends with this object. Leave the sign out in a class of which there are many: of all who listen with one sign
    /// only the first is heard.
    void listenerAppEvent(const std::string& name, const DorvoEvent::EventCallback& callback,
                          const std::string& sign = {});
    void removeAppEvent(const std::string& name, const DorvoEvent::EventCallback& callback,
                        const std::string& sign = {});
    /// Removes everybody's listeners of that name, not only its own.
    void removeAppEvent(const std::string& name);
    void removeAllAppEvt();

    // Timers; without a sign they carry the name of the class. One whose callback is an operation of an object ends
    // with that object. A lambda or a script's function runs until it is cleared by its id or its sign.
    virtual std::int32_t addFrameListener(const setFunction& callback, const std::string& sign = {},
                                          const Arguments& args = {});
    virtual void removeFrameListener(std::int32_t id);
    /// By real time, whatever `Time.timeScale` says, unlike `Looper`'s routines.
    virtual std::int32_t setInterval(const setFunction& callback, float seconds, const std::string& sign = {},
                                     const Arguments& args = {});
    /// By real time too.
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
    static void LogWarning2(const A&... values) {
        DorvoDebug::LogWarning2(values...);
    }
    template <class... A>
    static void LogError(const A&... values) {
        DorvoDebug::LogError(values...);
    }

    // The scripts' side of it.
    void setBindLua(const std::optional<std::string>& name) { bindluaName = name; }
    const std::optional<std::string>& getBindLua() const { return bindluaName; }
    /// Calls a function of the bound script class, when the name has a third part that says which scene it is in.
    void callBindLuaFun(const std::string& function);
    void callBindLuaFun(const std::string& function, const Value& a, const Value& b);
    virtual void setBindPop(const std::string& popSign);

    // Other behaviours, made by class name. They belong to the same window as this one.
    /// None, with an error in the log, when there is no such class.
    Ref<DorvoBehaviour> registerBehaviour(const std::string& className, const Ref<SceneObject>& object,
                                          const Arguments& args = {});
    Ref<DorvoBehaviour> registerBehaviourByNewSceneObject(const std::string& className, const Arguments& args = {});
    Ref<DorvoBehaviour> luaRegisterBehaviour(const Ref<SceneObject>& object, const std::string& className,
                                             const Value& argument);
    template <class T>
    Ref<T> registerBehaviour(const Arguments& args = {}) {
        return registerBehaviour<T>(owner(), args);
    }
    template <class T>
    Ref<T> registerBehaviour(const Ref<SceneObject>& object, const Arguments& args = {}) {
        return Ref<T>(static_cast<T*>(registerBehaviour(classOf<T>(), object, args).behind()));
    }
    /// None when there is no such child.
    template <class T>
    Ref<T> registerBehaviour(const std::string& path, const Arguments& args = {}) {
        Ref<Transform> child = transform().find(path);
        return child ? registerBehaviour<T>(child->owner(), args) : nullptr;
    }
    template <class T>
    Ref<T> registerBehaviourByNewSceneObject(const Arguments& args = {}) {
        return registerBehaviour<T>(newChild(), args);
    }
    template <class T>
    Ref<T> registerBehaviourFindInRoot(const std::string& name, const Arguments& args = {}) {
        Ref<SceneObject> object = SceneObject::find(name);
        return object ? registerBehaviour<T>(object, args) : nullptr;
    }
    /// Called on every behaviour that is made so.
    virtual void registered(const Arguments& args) {}

    // Windows and the server.
    virtual void openPopupwin(const Ref<DorvoPopupwinData>& request);
    virtual void closePopupwin(const std::string& popSign);
    /// By "DorvoLuaHooks.openConfirm" where the scripts have that function; else the game's own dialog opens.
    void openConfirm(const Ref<DorvoConfirmWinData>& request);
    static Ref<DorvoSocketSendDataProxy> getSocketSendDataProxy(std::int16_t messageId, std::int16_t back);
    /// Through the main connection unless another is given. False when it can't be sent.
    static bool sendDataProxy(const Ref<DorvoSocketSendDataProxy>& message,
                              const Ref<DorvoSocketManager>& manager = nullptr);

    // Whether it shows.
    virtual void show(bool isFirst = false);
    virtual void hide();
    virtual bool isShow() const;
    // At once, without the queue.
    void forceShow();
    void forceHide();
    void reflashByVisible();
    /// Called by the render queue: makes it as it was wished last.
    void checkVisbileFromQueue();

    // Its end.
    /// Ends it at once, and has its scene object destroyed. Override `onEnd` instead, unless this way of ending is to
    /// differ from the others.
    virtual void Dispose();
    /// The engine destroys it: it ends at once, and counts as disposed a little later, within the budget of a frame.
    void onDestroyed() final;
    void dropListeners() final;
    /// Disposed, destroyed, or on its way to either.
    bool hasEnded() const { return ended_; }
    void DisposeFromLua();
    void addTween(const Ref<DorvoTweenBase>& tween) { tweens_.push_back(tween); }
    void removeTween(const Ref<DorvoTweenBase>& tween) { std::erase(tweens_, tween); }
    bool checkIsDisping() const;

    // Placement. Texts hold numbers separated by ",".
    virtual void setPosition(Vector3 position);
    void setPosition(const std::string& position);
    virtual void setRotation(Vector3 degrees);
    void setRotation(const std::string& degrees);
    virtual void setRotation(Quaternion rotation);
    virtual void setLocalPosition(Vector3 position);
    void setLocalPosition(const std::string& position);
    void setLocalRotation(const std::string& degrees);
    virtual void setScale(Vector3 scale);
    virtual Vector3 getPosition() const;
    virtual Vector3 getLocalPosition() const;
    virtual Vector3 getRotation() const;
    virtual Vector3 getLocalRotation() const;
    virtual Vector3 getScale() const;
    Vector3 getLocalEulerAngles() const { return transform().localEulerAngles(); }
    void setLocalEulerAngles(Vector3 degrees) { transform().setLocalEulerAngles(degrees); }
    Vector3 getWorldScreenPos() const;
    void setAnchoredPosition(Vector2 position) { rectTransform()->setAnchoredPosition(position); }
    Vector2 getAnchoredPosition() { return rectTransform()->anchoredPosition(); }
    void setSizeDelta(Vector2 size) { rectTransform()->setSizeDelta(size); }
    Vector2 getSizeDelta() { return rectTransform()->sizeDelta(); }
    void setOffsetMax(Vector2 offset) { rectTransform()->setOffsetMax(offset); }
    void setOffsetMin(Vector2 offset) { rectTransform()->setOffsetMin(offset); }
    /// The point that a camera on its orbit looks at.
    virtual Vector3 getMouseOrbitTargetPos() { return Vector3(0); }
    virtual Ref<Transform> getTransform() const { return Ref<Transform>(&transform()); }

    // Its place in the tree.
    static void addChild(const Ref<SceneObject>& child, const Ref<Transform>& parent, bool inited);
    void addChild(const Ref<SceneObject>& child);
    static void addChildInRoot(const Ref<SceneObject>& child);
    void removeChild(const Ref<SceneObject>& child);
    void removeAllChilds();
    virtual Ref<Transform> getChild(std::int32_t index) const { return transform().child(index); }
    virtual std::int32_t getChildTotal() const { return transform().childCount(); }
    std::int32_t getChildCount() const { return transform().childCount(); }
    virtual void setAllChildVisible(bool visible);
    void setParent(const Ref<Transform>& parent) { transform().setParent(parent); }
    void setName(const std::string& name) { sceneObject().setName(name); }
    /// Drawn last among its siblings.
    void bringToTop() { transform().moveToLast(); }
    virtual void moveDepthToTop(const Ref<SceneObject>& object = nullptr);
    /// None when the child or its component is missing.
    Ref<DorvoBehaviour> findDorvoChild(const std::string& className, const std::string& path) const;
    template <class T>
    Ref<T> findDorvoChild(const std::string& path) const {
        Ref<Transform> child = transform().find(path);
        return child ? Ref<T>(child->sceneObject().template get<T>()) : nullptr;
    }

    // How everything below it is drawn.
    /// Renumbers the sorting orders from `base` + 1 on, in the order they have.
    void layer_resetCompLayerByLayer(std::int32_t base);
    void setChildrenSpriteMeshMask(const Ref<RectTransform>& mask);
    void setMaterialKeyEnable(const std::string& keyword) { setMaterialKey(keyword, true); }
    void setMaterialKeyDisable(const std::string& keyword) { setMaterialKey(keyword, false); }

    /// Hooks of pools.
    virtual void spawn() {}
    virtual void despawn() {}

    Ref<DorvoBehaviour> scene;               // the window it belongs to
    Ref<ResTempData> resData;                // the load request that made it
    Ref<EventDispatcher> eventDis;           // none before the first listener
    Value data;                              // free for owners and scripts
    std::optional<std::string> bindluaName;  // the script class it is bound to
    std::optional<std::string> bindPop;
    bool isPopwin = false;  // part of a window
    bool isDispose = false;
    bool destroyFromSys = false;  // the engine has destroyed it, or was asked to
    bool forceSign = false;       // listeners must say who they are
    bool started = false;
    bool isUseLuaScript = false;          // for the scripts
    bool enabled_hide = true;             // whether hiding acts
    bool _forceShow = false;              // the wish
    float disposeTime = 0;                // for owners that delay its end
    std::int32_t objCollectIndex = 0;     // for collectors
    std::int32_t visibleQueueIndex = -1;  // for the scripts
    static inline bool flag5 = true;      // for the scripts; the scene object is always at hand
    /// A scene object of this name is on its way out.
    static inline std::string destroyName = "-destroyObj-";

protected:
    /// The late creation step. It runs once at most, also while the object is inactive: never call it, call
    /// `forceInit`. An override calls its base's first.
    virtual void myAwake() {}
    /// The one place to end. It runs exactly once: in `Dispose`, when the engine destroys it, or when the game quits.
    /// It also runs for what never woke, templates included, and what lies below may be gone already. It can still send
    /// events. An override calls its base's last.
    virtual void onEnd() {}

private:
    friend class WidgetPartBase;
    void endOnce();
    const std::string& timerSign(const std::string& sign) const { return sign.empty() ? classInfo().name : sign; }
    Ref<DorvoBehaviour> registerBehaviour(const ClassInfo& info, const Ref<SceneObject>& object, const Arguments& args);
    Ref<SceneObject> newChild();
    EventDispatcher& dispatcher();
    bool isBoundToScene() const;
    void checkSign(const std::string& name, const std::string& sign) const;
    void setMaterialKey(const std::string& keyword, bool on);

    std::int32_t behCacheId_ = 0;
    std::optional<std::string> behName_;
    bool isFromLua_ = false;
    bool _myAwake = false;
    bool ended_ = false;
    WidgetPartBase* firstPart_ = nullptr;
    Ref<DorvoPanel> panel_;
    Ref<RectTransform> rectTransform_;
    std::map<std::string, std::vector<DorvoEvent::EventCallback>> listenerAppCache_;
    std::vector<Ref<DorvoTweenBase>> tweens_;
};

}  // namespace dorvo
