#pragma once
#include "core/DorvoBehaviour.h"
#include "engine/ui/events/BaseEventData.h"
#include "resources/IDorvoRenderLoader.h"

namespace dorvo {

class Animation;
class CanvasRenderer;
class DragRebasing;
class EventTrigger;
class Image;
class Material;
class PointerEventData;
class ScrollRect;

/// Base of every widget and container: pointer events, selection, size, clips, and the looks that widgets share.
///
/// It costs nothing until it is used. The pointer is hooked up only when somebody listens to one of the mouse events,
/// and then through the render queue. `DorvoComponentPointer.cpp` has all about the pointer.
class DorvoComponent : public DorvoBehaviour, public IDorvoRenderLoader, public IDorvoLoaderTarget {
public:
    static void describe(ClassOf<DorvoComponent>& it);

    /// Sends an event whose target is this widget. Nothing is made while nobody listens.
    void sendEvent(const std::string& name, const Value& data = {}, const Value& data2 = {});

    // Switches.
    /// A widget that isn't enabled lets no click and no mouse event through.
    virtual void setEnabled(bool enabled) { Component::setEnabled(enabled); }
    virtual bool isEnable() const { return isEnabled(); }
    /// Sends "selectedEvent", unless a group reports for it.
    virtual void setSelected(bool selected);
    /// As it was written last: false at first, whatever its graphic says.
    bool raycastTarget() const { return raycastTarget_; }
    void setRaycastTarget(bool target);

    // Size and place.
    /// As it is laid out; nothing without a rectangle.
    Vector2 getSize();
    /// Beyond that of its anchors.
    void setSize(Vector2 size);
    float width() { return getSize().x; }
    void setWidth(float width) { setSize({width, height()}); }
    float height() { return getSize().y; }
    void setHeight(float height) { setSize({width(), height}); }
    Vector2 getSpriteSize() { return getSizeDelta(); }
    Vector2 getOriginalSize() { return getSize(); }
    void addRectTransform();
    /// Its centre in the world.
    Vector3 localToGlobalPoint();
    /// Its centre, as a fraction of the screen, in the world of the battle camera.
    Vector3 PointVec2ToVec3();
    // Zero when the point misses its plane.
    Vector3 getScreenPointToWorldPointInRectangle(Vector2 screenPoint, const Ref<Camera>& camera);
    Vector2 getScreenPointToLocalPointInRectangle(Vector2 screenPoint, const Ref<Camera>& camera);
    /// Edge 0 is the left one, then right, top, bottom.
    void SetInsetAndSizeFromParentEdge(std::int32_t edge, float inset, float size);
    // Their origin is the top left corner: in its own coordinates, and in those of the UI root.
    Rect getRectInParent();
    Rect getRectInWorld();
    /// The content of the scroll view on its object; none without one.
    const Ref<RectTransform>& getGridContent();
    /// For each direction 0 is free, 1 the minimum size, 2 the preferred one. Other numbers leave it as it is.
    void addContentSizeFitter(std::int32_t horizontal, std::int32_t vertical);

    // Looks.
    virtual void setColor(Color32 color) {}
    /// -1 for a widget that has none.
    virtual float fillAmount();
    virtual void setFillAmount(float amount);
    virtual void MakePixelPerfect() {}
    void addShakeUI(float range, float seconds);

    // Hiding without deactivating: everything below turns transparent. These act only while `flag1` is on.
    void saveMyAwakAlpha();
    void hideRenderAlpha();
    void showRenderAlpha();

    // Materials.
    /// Gives an image the form of its material that suits its sprite, whose alpha may lie in a texture apart. Call it
    /// whenever the sprite or the material has changed.
    static void _checkMaterialKeyword(const Ref<Image>& image);
    /// The gray material that suits a graphic's picture.
    static Ref<Material> grayMaterial(bool splitAlpha);
    void checkChildrenImageETC();
    void checkChildrenImageTextETCMat();

    // Clips of the animation on its object.
    /// Shows it and plays. "onCompleteEvent" follows each time the clip has ended.
    void playAnim(const std::string& animName, bool loop);
    void stopAnim(const std::string& animName);
    /// Sends "onCompleteEvent": for clips to call.
    void waitAnimtorEnd();

    // For widgets that load: the members of a `loadGroup` load one after the other.
    bool needCheckLoad() override { return false; }
    void startLoadInQueue() override {}
    void stopLoadInQueue() override {}
    void removeLoadInQueue() override {}
    /// Says who keeps what a request loads: `loadBindScene` where that is given, else this widget's window in place of
    /// the general scene "ui".
    void bindScene(ResTempData& request, const std::string& loadBindScene) const;

    // The pointer.
    void addEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                          const std::string& sign = {}) override;
    void addEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign = {}) override;
    /// Hooks up at once what waits for the render queue.
    void callMouseEvent();
    /// Takes drags, and hands them on to the list around it.
    void addDragEvent();
    void removeDragEvent();
    /// Unhooks everything. Listeners stay, and are heard again once another of their name is added.
    void removeEventTrigger();
    /// A click made by code: nothing holds it back.
    void disposeClickEvt();
    /// A press that lasts so many seconds sends "onKeepMouseDownEvent". One second or less switches that off.
    float keepMouseDownTime() const { return keepMouseDownTime_; }
    void setKeepMouseDownTime(float seconds);
    /// The sound that the scripts are asked to play at each press.
    const std::optional<std::string>& bindSoundId() const { return bindSoundId_; }
    void setBindSoundId(const std::optional<std::string>& id);
    // They hand the drag on to the item, then to the scroll views around it, and send their event.
    virtual void onBeginDrag(PointerEventData& event);
    virtual void onMoveDrag(PointerEventData& event);
    virtual void onEndDrag(PointerEventData& event);

    bool EnableCheckDensitivity = false;    // a drag of a few pixels still ends in a click
    bool IsMouseEventWithoutDelay = false;  // it hears the pointer also just after a click
    bool disSelectEnabled = true;           // `setSelected` sends its event
    bool hidePopSaveAlpha = false;          // `showRenderAlpha` brings back the alphas that were, in place of 1
    std::int32_t sortingOrder = 0, depth = 0;
    std::string loadGroup;
    std::string currAnimPlay;  // the clip that was started last
    // For the scripts.
    bool IsFocus = true, isDragTarget = false;
    std::int32_t childCount = 0;
    std::optional<std::string> tips;

    static inline bool flag_11 = true;  // a release that nobody under the pointer wants goes to who was pressed
    static inline bool flag1 = false;   // hiding by alpha is on

protected:
    void myAwake() override;
    void onEnd() override;

    /// Hooks up what one mouse event needs, by one of the operations below.
    virtual void _callMouseEvt(const std::string& name);
    virtual void createClickEvent();
    virtual void createMouseDownHandle();
    virtual void createMouseUpHandle();
    virtual void createMouseMoveHandle();
    virtual void createMouseInHandle();
    virtual void createMouseOutHandle();
    /// Takes over the trigger on its object, or adds one. None when the object is gone.
    const Ref<EventTrigger>& addEventTrigger();
    /// Lets an operation of a widget hear the pointer unfiltered, beside the handlers below. Asking twice adds nothing:
    ///
    ///     _addCallback(EventKind::down, {this, &DorvoButton::onPress});
    using TriggerCallback = Callback<void(BaseEventData&)>;
    void _addCallback(EventKind kind, const TriggerCallback& callback);
    void _removeCallback(const TriggerCallback& callback);

    // They drop what mustn't be heard now, and send their event.
    virtual void onClickHandle(PointerEventData& event);
    virtual void onMouseDownHandle(PointerEventData& event);
    virtual void onMouseUpHandle(PointerEventData& event);
    virtual void onMouseMoveHandle(PointerEventData& event);
    virtual void onMouseInHandle(PointerEventData& event);
    virtual void onMouseOutHandle(PointerEventData& event);
    // What has passed, just before its event is sent.
    /// False forbids the click.
    virtual bool onClickHandleImpl() { return true; }
    virtual void onMouseDownImpl();
    virtual void onMouseUpImpl();

    // For those who handle drags in their own way.
    /// At the beginning and the end of a drag.
    void clearSensitivity();
    /// At each move: far enough, and the click of this release is swallowed.
    void checkSensitivity();
    void checkSendDragStartEvt();
    void checkSendDragMoveEvt();
    void checkSendDragEndEvt();

    bool mouseDraged = false;
    float c_sensitivity = 10;  // pixels

private:
    template <void (DorvoComponent::*handler)(PointerEventData&)>
    void relay(BaseEventData& event);
    template <void (DorvoComponent::*handler)(PointerEventData&)>
    TriggerCallback relayed();
    bool isHooked(const TriggerCallback& callback) const;
    void takePress(BaseEventData&) {}
    void _addMouseEvt(const std::string& name);
    bool hearsPointer() const;
    void findDragTakers();
    void _onKeepMouseDown(DorvoEvent&);
    void _onKeepMouseUp(DorvoEvent&) { endLongPress(); }
    void endLongPress();
    void _keepMouseDownStartTimeTimeout(const Arguments&);
    void onCompDownHandle(DorvoEvent&);
    static Routine waitAnimEnd(Ref<DorvoComponent> self);
    void stopWaitingForAnim();
    float shownAlpha(const CanvasRenderer& renderer) const;
    float savedAlpha(const CanvasRenderer& renderer) const;
    void saveAlphas();

    Ref<EventTrigger> eventTrigger_;
    std::vector<std::string> pendingMouseEvents_;
    Vector2 dragStart_{0};
    float keepMouseDownTime_ = 0;
    std::int32_t longPressTimer_ = -1;
    std::optional<std::string> bindSoundId_ = "";
    // Who takes its drags: the nearest of each kind, looked for at the first one.
    bool foundDragTakers_ = false;
    Ref<DorvoComponent> parentItem_;
    Ref<ScrollRect> parentDorvoScrollRect_, parentScrollRect_;
    Ref<DragRebasing> parentRebasing_;

    bool raycastTarget_ = false;
    Ref<RectTransform> gridContent_;
    Ref<Animation> animation_;
    Ref<RunningRoutine> animationWait_;
    bool animLoop_ = false;
    bool isAlphaHidden_ = false;
    std::optional<std::map<std::int32_t, float>> savedAlphas_;  // by the id of each renderer's object
};

}  // namespace dorvo
