// The pointer's way through a widget: a listener asks for a hook-up, the render queue grants it, the trigger on the
// widget's object calls a handler, and the handler sends the event unless something holds it back.
#include <algorithm>

#include "core/DorvoEventEnum.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/object/Finite.h"
#include "engine/scene/GetOrAdd.h"
#include "engine/ui/controls/ScrollRect.h"
#include "engine/ui/events/EventTrigger.h"
#include "script/DorvoCallLuaTool.h"
#include "ui/DorvoCompRenderQueue.h"
#include "ui/DorvoComponent.h"
#include "ui/DorvoInputManager.h"
#include "ui/DragRebasing.h"
#include "ui/widgets/DorvoScrollRect.h"
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {
namespace {

using Event = DorvoEventEnum;

// Both listen to the press, and listeners with one sign count as one.
constexpr const char* longPressSign = "keepMouseDownTime";
constexpr const char* soundSign = "bindSoundId";

// The three drag names count as one group: asking for any of them hooks up the whole drag in
// addDragEvent.
bool isDragEvent(const std::string& name) {
    return name == Event::onDragStart || name == Event::onDragDropMove || name == Event::onDragDropRelease;
}

// Names that fail this test go to the base class alone and never reach the render queue.
bool isMouseEvent(const std::string& name) {
    return name == Event::onClickEvent || name == Event::onMouseDownEvent || name == Event::onMouseUpEvent ||
           name == Event::touchMoveEvent || name == Event::OnMouseInEvent || name == Event::OnMouseOutEvent ||
           isDragEvent(name);
}

// Listeners are compared by value, so a freshly built callback for the same object and method
// finds the one hooked earlier.
bool calls(const Ref<EventTrigger::Entry>& entry, const EventTrigger::Listener& listener) {
    return std::ranges::find(entry->listeners, listener) != entry->listeners.end();
}

}  // namespace

// Hooking up ----------------------------------------------------------------------------------------------------------

void DorvoComponent::addEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                      const std::string& sign) {
    _addMouseEvt(name);
    DorvoBehaviour::addEventListener(name, callback, sign);
}

void DorvoComponent::addEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign) {
    _addMouseEvt(name);
    DorvoBehaviour::addEventListener(name, proxyId, sign);
}

// Keeps each waiting name once: two click listeners added before the queue runs leave a single
// onClickEvent here. Once callMouseEvent has taken the list, the same name can wait again, and
// _addCallback then finds its entry already there.
void DorvoComponent::_addMouseEvt(const std::string& name) {
    if (!isMouseEvent(name) || std::ranges::find(pendingMouseEvents_, name) != pendingMouseEvents_.end()) return;
    pendingMouseEvents_.push_back(name);
    // Reached once for each new name, so a widget may be added several times before its turn. The
    // first callMouseEvent takes all names, and a further call finds an empty list.
    DorvoCompRenderQueue::c_add(Ref<DorvoComponent>(this));
}

void DorvoComponent::callMouseEvent() {
    if (hasEnded()) return;
    // The list is taken out before the loop, so a name added during the hook-up lands in a fresh
    // list and can't upset the one being walked.
    for (const std::string& name : std::exchange(pendingMouseEvents_, {})) _callMouseEvt(name);
}

void DorvoComponent::_callMouseEvt(const std::string& name) {
    if (name == Event::onClickEvent)
        createClickEvent();
    else if (name == Event::onMouseDownEvent)
        createMouseDownHandle();
    else if (name == Event::onMouseUpEvent)
        createMouseUpHandle();
    else if (name == Event::touchMoveEvent)
        createMouseMoveHandle();
    else if (name == Event::OnMouseInEvent)
        createMouseInHandle();
    else if (name == Event::OnMouseOutEvent)
        createMouseOutHandle();
    else if (isDragEvent(name))
        addDragEvent();
}

// May return null, when the widget has ended or its object is gone or dying, so callers have to
// test the result. A trigger already held and not dying is returned as it is.
const Ref<EventTrigger>& DorvoComponent::addEventTrigger() {
    Ref<SceneObject> object = owner();
    if (eventTrigger_ && eventTrigger_->isDying()) eventTrigger_ = nullptr;  // somebody else has removed it
    if (eventTrigger_ || hasEnded() || !object || object->isDying()) return eventTrigger_;
    // The clearing below runs only when the trigger is newly taken, not on later calls, which
    // return above.
    eventTrigger_ = getOrAdd<EventTrigger>(*object);
    // Whatever was put there before goes, except what another widget on this object lives by.
    std::erase_if(eventTrigger_->entries, [](const Ref<EventTrigger::Entry>& entry) {
        // Only the first listener of an entry decides: an entry without listeners goes, as does
        // one whose first target is no DorvoComponent.
        return entry->listeners.empty() || !as<DorvoComponent>(entry->listeners.front().target());
    });
    return eventTrigger_;
}

void DorvoComponent::removeEventTrigger() {
    // The field is emptied before the trigger is destroyed, so a later addEventTrigger goes
    // through getOrAdd again.
    Ref<EventTrigger> trigger = std::exchange(eventTrigger_, nullptr);
    if (!trigger) return;
    trigger->entries.clear();
    trigger->destroy();
}

// Keeps at most one entry for a kind and callback together. Without that test, a name asked for
// twice would run its handler twice for one event.
void DorvoComponent::_addCallback(EventKind kind, const TriggerCallback& callback) {
    if (!addEventTrigger()) return;
    auto isIt = [&](const Ref<EventTrigger::Entry>& entry) { return entry->kind == kind && calls(entry, callback); };
    if (std::ranges::none_of(eventTrigger_->entries, isIt))
        eventTrigger_->entries.push_back(create<EventTrigger::Entry>(kind, callback));
}

// Drops the whole entry that holds the callback, whatever its kind. Entries from _addCallback are
// made for one callback, so no other handler goes with it.
void DorvoComponent::_removeCallback(const TriggerCallback& callback) {
    if (eventTrigger_) std::erase_if(eventTrigger_->entries, [&](const auto& entry) { return calls(entry, callback); });
}

// Looks at every kind of entry and answers false while there is no trigger.
bool DorvoComponent::isHooked(const TriggerCallback& callback) const {
    auto isIt = [&](const Ref<EventTrigger::Entry>& entry) { return calls(entry, callback); };
    return eventTrigger_ && std::ranges::any_of(eventTrigger_->entries, isIt);
}

// Stands between trigger and handler: events that carry no pointer data are dropped, and so is
// whatever arrives after the widget has ended. Handlers can therefore rely on a PointerEventData
// and a living widget.
template <void (DorvoComponent::*handler)(PointerEventData&)>
void DorvoComponent::relay(BaseEventData& event) {
    auto* pointer = dynamic_cast<PointerEventData*>(&event);
    if (pointer && !hasEnded()) (this->*handler)(*pointer);
}

/// A handler in the form that triggers take. It equals itself, so that it can be found again.
template <void (DorvoComponent::*handler)(PointerEventData&)>
DorvoComponent::TriggerCallback DorvoComponent::relayed() {
    // Each handler gets its own instance of relay, which is what keeps the callbacks of two
    // handlers on one widget unequal.
    return {this, &DorvoComponent::relay<handler>};
}

void DorvoComponent::createClickEvent() { _addCallback(EventKind::click, relayed<&DorvoComponent::onClickHandle>()); }

void DorvoComponent::createMouseDownHandle() {
    _addCallback(EventKind::down, relayed<&DorvoComponent::onMouseDownHandle>());
}

// Makes two entries, so a widget that listens to releases alone is hooked to the press as well.
void DorvoComponent::createMouseUpHandle() {
    // A release is told to whoever took the press.
    _addCallback(EventKind::down, {this, &DorvoComponent::takePress});
    _addCallback(EventKind::up, relayed<&DorvoComponent::onMouseUpHandle>());
}

void DorvoComponent::createMouseInHandle() {
    _addCallback(EventKind::enter, relayed<&DorvoComponent::onMouseInHandle>());
}

void DorvoComponent::createMouseOutHandle() {
    _addCallback(EventKind::exit, relayed<&DorvoComponent::onMouseOutHandle>());
}

// The moves of a drag belong to whichever of these two asks first.

void DorvoComponent::createMouseMoveHandle() {
    // Had both handlers been hooked to the drag kind, one move would run both.
    if (!isHooked(relayed<&DorvoComponent::onMoveDrag>()))
        _addCallback(EventKind::drag, relayed<&DorvoComponent::onMouseMoveHandle>());
}

void DorvoComponent::addDragEvent() {
    _addCallback(EventKind::beginDrag, relayed<&DorvoComponent::onBeginDrag>());
    _addCallback(EventKind::endDrag, relayed<&DorvoComponent::onEndDrag>());
    // If touchMoveEvent was hooked first, the start and end of the drag are still hooked above,
    // but the moves go on as touchMoveEvent and onMoveDrag isn't called by this trigger.
    if (!isHooked(relayed<&DorvoComponent::onMouseMoveHandle>()))
        _addCallback(EventKind::drag, relayed<&DorvoComponent::onMoveDrag>());
}

// Leaves onMouseMoveHandle alone. With onMoveDrag gone, isHooked answers false for it, and a later
// createMouseMoveHandle can take the moves.
void DorvoComponent::removeDragEvent() {
    _removeCallback(relayed<&DorvoComponent::onBeginDrag>());
    _removeCallback(relayed<&DorvoComponent::onEndDrag>());
    _removeCallback(relayed<&DorvoComponent::onMoveDrag>());
}

// Clicks, presses and releases ----------------------------------------------------------------------------------------

bool DorvoComponent::hearsPointer() const {
    // Three things must agree: input as a whole is enabled, no recent click is still counting, and
    // the widget itself is enabled. IsMouseEventWithoutDelay lifts only the second; isButtonClick
    // is true when the wait is over.
    return DorvoInputManager::Instance()->enabled && (IsMouseEventWithoutDelay || DorvoInputManager::isButtonClick()) &&
           isEnable();
}

void DorvoComponent::onClickHandle(PointerEventData&) {
    if (!DorvoInputManager::Instance()->enabled) return trace("click enabled false");
    // The flag of a drag is used up here, so it swallows one click and the next gets through. This
    // works for a click that arrives before onEndDrag, which clears the flag too. A disabled
    // widget returns before touching it.
    if (!isEnable() || std::exchange(mouseDraged, false)) return;
    // A click that nobody listens to, or that onClickHandleImpl refuses, sends nothing and doesn't
    // start the wait for other widgets.
    if (!haveEventListener(Event::onClickEvent) || !onClickHandleImpl()) return;
    disposeClickEvt();
    // Comes after the sending, so isButtonClick still has its earlier value while the listeners
    // run.
    DorvoInputManager::buttonClick();
}

void DorvoComponent::disposeClickEvt() { sendEvent(Event::onClickEvent); }

void DorvoComponent::onMouseDownHandle(PointerEventData& event) {
    if (!hearsPointer()) return;
    // The widget's own reaction comes before that of its listeners.
    onMouseDownImpl();
    sendEvent(Event::onMouseDownEvent, event.position);
}

void DorvoComponent::onMouseUpHandle(PointerEventData& event) {
    if (!sceneObject().isActiveInHierarchy()) endLongPress();  // hidden under the finger, whatever holds back events
    if (!hearsPointer()) return;
    onMouseUpImpl();
    Ref<SceneObject> under = event.hovered.empty() ? nullptr : event.hovered.back();
    // The widget's own object doesn't count as a receiver, so a release over itself takes the same
    // way as one over nothing.
    Ref<DorvoComponent> receiver(under && under != owner() ? under->get<DorvoComponent>() : nullptr);
    // Three outcomes: a widget under the pointer that listens to releases gets the event instead
    // of this one; with no such widget this one gets it; and if the other is there but doesn't
    // listen, this one gets it only when flag_11 is set.
    if (receiver && receiver->haveEventListener(Event::onMouseUpEvent))
        receiver->sendEvent(Event::onMouseUpEvent, event.position);
    else if (!receiver || flag_11)
        sendEvent(Event::onMouseUpEvent, event.position);
}

void DorvoComponent::onMouseMoveHandle(PointerEventData& event) {
    if (hearsPointer()) sendEvent(Event::touchMoveEvent, event.position);
}

void DorvoComponent::onMouseInHandle(PointerEventData& event) {
    if (hearsPointer()) sendEvent(Event::OnMouseInEvent, event.position);
}

void DorvoComponent::onMouseOutHandle(PointerEventData& event) {
    if (hearsPointer()) sendEvent(Event::OnMouseOutEvent, event.position);
}

void DorvoComponent::onMouseDownImpl() { trace("<---- onMouseDownImpl ---->"); }
void DorvoComponent::onMouseUpImpl() { log::information("<---- onMouseUpImpl ---->"); }

// The long press and the sound ----------------------------------------------------------------------------------------

void DorvoComponent::setKeepMouseDownTime(float seconds) {
    keepMouseDownTime_ = finite(seconds, "keepMouseDownTime");
    DorvoEvent::EventCallback down(this, &DorvoComponent::_onKeepMouseDown), up(this, &DorvoComponent::_onKeepMouseUp);
    // The limit itself is excluded: 1.5 hooks up the long press, while 1 or 0 takes it away. Going
    // from 2 to 3 keeps the same pair of listeners, and the next press starts its timer with 3.
    if (seconds > 1) {
        addEventListener(Event::onMouseDownEvent, down, longPressSign);
        addEventListener(Event::onMouseUpEvent, up, longPressSign);
    } else {
        removeEventListener(Event::onMouseDownEvent, down, longPressSign);
        removeEventListener(Event::onMouseUpEvent, up, longPressSign);
    }
}

void DorvoComponent::_onKeepMouseDown(DorvoEvent&) {
    // A press that follows another without a release starts the time afresh, so no more than one
    // timer is pending.
    clearSetTimeout(longPressTimer_);
    setFunction pressedLong(this, &DorvoComponent::_keepMouseDownStartTimeTimeout);
    longPressTimer_ = setTimeout(pressedLong, keepMouseDownTime_, longPressSign);
}

// The id is replaced by -1 as it is handed over, so a second call doesn't clear the same timer
// again.
void DorvoComponent::endLongPress() { clearSetTimeout(std::exchange(longPressTimer_, -1)); }

void DorvoComponent::_keepMouseDownStartTimeTimeout(const Arguments&) { dispatchEvent(Event::onKeepMouseDownEvent); }

// No id and an empty id both unbind the sound. Changing from one id to another needs no new
// listener, since onCompDownHandle reads the field at the moment of the press.
void DorvoComponent::setBindSoundId(const std::optional<std::string>& id) {
    bindSoundId_ = id;
    DorvoEvent::EventCallback play(this, &DorvoComponent::onCompDownHandle);
    if (id && !id->empty())
        addEventListener(Event::onMouseDownEvent, play, soundSign);
    else
        removeEventListener(Event::onMouseDownEvent, play, soundSign);
}

void DorvoComponent::onCompDownHandle(DorvoEvent&) {
    DorvoCallLuaTool::callLua("DorvoLuaHooks.buttonClick", bindSoundId_.value_or(""));
}

// Drags ---------------------------------------------------------------------------------------------------------------

void DorvoComponent::clearSensitivity() {
    // Runs at both ends of a drag: at the start it sets the point that checkSensitivity measures
    // from, at the end it lets clicks through again.
    mouseDraged = false;
    dragStart_ = Input::mousePosition();
}

void DorvoComponent::checkSensitivity() {
    Vector2 moved = Vector2(Input::mousePosition()) - dragStart_;
    // Each axis is measured by itself and has to exceed the limit. Were c_sensitivity 10, a move
    // by (8, 8) wouldn't count, though it is over 11 long, while (11, 0) would. With the check
    // switched off any move counts. Moving back doesn't clear the flag.
    if (!EnableCheckDensitivity || std::max(std::abs(moved.x), std::abs(moved.y)) > c_sensitivity) mouseDraged = true;
}

// These three carry no position, unlike the events for presses and plain moves.
void DorvoComponent::checkSendDragStartEvt() { sendEvent(Event::onDragStart); }
void DorvoComponent::checkSendDragMoveEvt() { sendEvent(Event::onDragDropMove); }
void DorvoComponent::checkSendDragEndEvt() { sendEvent(Event::onDragDropRelease); }

void DorvoComponent::findDragTakers() {
    // The search is done once and its results are kept for later drags. The owner is tested first,
    // so that a call without an object doesn't mark the search as done.
    if (!owner() || std::exchange(foundDragTakers_, true)) return;
    const SceneObject& object = sceneObject();
    // An item that finds itself is left out; otherwise it would hand the drag to itself without
    // end.
    if (DorvoComponent* item = object.getAbove<DorvoItemRender>(); item != this)
        parentItem_ = Ref<DorvoComponent>(item);
    parentScrollRect_ = Ref<ScrollRect>(object.getAbove<ScrollRect>());
    // Mostly the nearest view is this one too, and needs to be told only once.
    if (ScrollRect* view = object.getAbove<DorvoScrollRect>(); view != parentScrollRect_.get())
        parentDorvoScrollRect_ = Ref<ScrollRect>(view);
    parentRebasing_ = Ref<DragRebasing>(object.getAbove<DragRebasing>());
}

// The flag and starting point are reset first, then the takers above are told, and the widget's
// own event comes last, when the views already know of the drag.
void DorvoComponent::onBeginDrag(PointerEventData& event) {
    clearSensitivity();
    findDragTakers();
    // Called directly and not through a trigger, so the item needs no drag listener of its own to
    // take part.
    if (parentItem_) parentItem_->onBeginDrag(event);
    if (parentDorvoScrollRect_) parentDorvoScrollRect_->onBeginDrag(event);
    if (parentScrollRect_) parentScrollRect_->onBeginDrag(event);
    checkSendDragStartEvt();
}

void DorvoComponent::onMoveDrag(PointerEventData& event) {
    checkSensitivity();
    // Costs nothing after the first time, and finds the takers for a move that had no onBeginDrag
    // here.
    findDragTakers();
    if (parentItem_) parentItem_->onMoveDrag(event);
    if (parentDorvoScrollRect_) parentDorvoScrollRect_->onDrag(event);
    // The flag is used up by the first move that sees it: the view's drag is ended and begun again
    // at the present pointer, in place of onDrag for that move. Without a view above, the flag
    // stays as it is.
    if (parentScrollRect_ && parentRebasing_ && std::exchange(parentRebasing_->bNeedEndDrag, false)) {
        parentScrollRect_->onEndDrag(event);
        parentScrollRect_->onBeginDrag(event);
    } else if (parentScrollRect_) {
        parentScrollRect_->onDrag(event);
    }
    checkSendDragMoveEvt();
}

void DorvoComponent::onEndDrag(PointerEventData& event) {
    // Forgets the drag before the takers and listeners hear of its end, so mouseDraged is already
    // false for them.
    clearSensitivity();
    if (parentItem_) parentItem_->onEndDrag(event);
    if (parentDorvoScrollRect_) parentDorvoScrollRect_->onEndDrag(event);
    if (parentScrollRect_) parentScrollRect_->onEndDrag(event);
    checkSendDragEndEvt();
}

}  // namespace dorvo
