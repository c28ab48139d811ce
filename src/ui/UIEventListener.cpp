/*
 * Passes the events of an object on to functions that scripts have set, one function for each kind
 * or group of kinds. An event comes in through handle, which serves the entries of the underlying
 * trigger first and then calls the matching function. What handles answers must agree with this,
 * so hasFunction and callFunction have to be changed together.
 */
#include "ui/UIEventListener.h"

#include "engine/scene/GetOrAdd.h"
#include "engine/script/ScriptFunction.h"

namespace dorvo {
namespace {

/// Scripts send an event by hand, as in `listener:OnPointerClick(event)`.
template <EventKind kind, class Data>
void sendByHand(UIEventListener& listener, Data& event) {
    // Goes through handle, so an event sent by hand reaches the trigger's entries too, just as a
    // real one does.
    listener.handle(kind, event);
}

}  // namespace

// Asking twice for the same object gives the same listener, so functions set earlier stay.
Ref<UIEventListener> UIEventListener::Get(SceneObject& object) { return getOrAdd<UIEventListener>(object); }

// A widget on the same object may have put entries into it.
bool UIEventListener::handles(EventKind kind) const { return hasFunction(kind) || EventTrigger::handles(kind); }

void UIEventListener::handle(EventKind kind, BaseEventData& event) {
    EventTrigger::handle(kind, event);
    callFunction(kind, event);
}

bool UIEventListener::hasFunction(EventKind kind) const {
    using enum EventKind;
    // Lists what counts as interest in a kind. Some kinds look at more functions than callFunction
    // would call for them, because a later event depends on the earlier one being taken.
    switch (kind) {
        case submit: return bool(onSubmitted);
        case enter:
        case exit: return bool(onHover);
        case move: return bool(onMouseMove);
        case click: return bool(onClick);
        case down: return onMouseDown || onMouseUp;  // a release is told to whoever took the press
        case up: return bool(onMouseUp);
        case select: return onSelectChanged || onSubmitted || onMouseMove;  // keys go to the selected object
        case updateSelected:
        case deselect: return bool(onSelectChanged);
        case beginDrag:
        case drag:
        case endDrag: return bool(onDragChanged);
        case scroll: return bool(onScrolled);
        // No function belongs to this kind, so only an entry in the trigger can ask for it.
        case prepareDrag: break;
    }
    return false;
}

void UIEventListener::callFunction(EventKind kind, BaseEventData& event) {
    auto call = [object = owner()](const auto& function, auto&&... arguments) {
        // A function that isn't set is passed over. This is needed because an event also arrives
        // when only the trigger has an entry for it, or on a press when only onMouseUp is set.
        if (function) function(object, arguments...);
    };
    // Casts only when called. Submit and select events may be plain BaseEventData, for which this
    // cast would be invalid, so just the pointer kinds may use it.
    auto pointer = [&]() -> PointerEventData& { return static_cast<PointerEventData&>(event); };
    using enum EventKind;
    switch (kind) {
        case submit: return call(onSubmitted, event);
        case enter:
        case exit: return call(onHover, pointer());
        case move: return call(onMouseMove, static_cast<AxisEventData&>(event));
        case click: return call(onClick, pointer());
        case down: return call(onMouseDown, pointer());
        case up: return call(onMouseUp, pointer());
        // One function serves three kinds, and the number tells them apart: 1 for select, 2 for
        // each update while selected, 3 for deselect.
        case select: return call(onSelectChanged, event, 1);
        case updateSelected: return call(onSelectChanged, event, 2);
        case deselect: return call(onSelectChanged, event, 3);
        // Numbered in the same way: 1 begins the drag, 2 continues it, 3 ends it.
        case beginDrag: return call(onDragChanged, event, 1);
        case drag: return call(onDragChanged, event, 2);
        case endDrag: return call(onDragChanged, event, 3);
        case scroll: return call(onScrolled, pointer());
        case prepareDrag: return;
    }
}

void UIEventListener::dropListeners() {
    EventTrigger::dropListeners();
    releaseHeld();
}

void UIEventListener::describe(ClassOf<UIEventListener>& it) {
    it.extends<EventTrigger>();
    it.function("Get", &Get);
    // All four names lead to the same binding, so it makes no difference which of them a script
    // wraps its function in.
    for (const char* callback : {"BaseEvtDelegate", "PointerEvtDelegate", "AxisEvtDelegate", "BaseEvtDelegateInt"})
        it.function(callback, &ScriptFunction::bind);

    // The data type of each operation has to suit the cast that callFunction makes for its kind:
    // axis data for a move, pointer data for clicks, hovering and scrolling.
    it.operation("OnSubmit", &sendByHand<EventKind::submit, BaseEventData>);
    it.operation("OnPointerEnter", &sendByHand<EventKind::enter, PointerEventData>);
    it.operation("OnPointerExit", &sendByHand<EventKind::exit, PointerEventData>);
    it.operation("OnMove", &sendByHand<EventKind::move, AxisEventData>);
    it.operation("OnPointerClick", &sendByHand<EventKind::click, PointerEventData>);
    it.operation("OnPointerDown", &sendByHand<EventKind::down, PointerEventData>);
    it.operation("OnPointerUp", &sendByHand<EventKind::up, PointerEventData>);
    it.operation("OnSelect", &sendByHand<EventKind::select, BaseEventData>);
    it.operation("OnUpdateSelected", &sendByHand<EventKind::updateSelected, BaseEventData>);
    it.operation("OnDeselect", &sendByHand<EventKind::deselect, BaseEventData>);
    it.operation("OnBeginDrag", &sendByHand<EventKind::beginDrag, PointerEventData>);
    it.operation("OnDrag", &sendByHand<EventKind::drag, PointerEventData>);
    it.operation("OnEndDrag", &sendByHand<EventKind::endDrag, PointerEventData>);
    it.operation("OnScroll", &sendByHand<EventKind::scroll, PointerEventData>);

    // Scripts know this one as onSubmit and the last one below as onScroll, while the members are
    // called onSubmitted and onScrolled.
    it.property("onSubmit", &UIEventListener::onSubmitted);
    it.property("onClick", &UIEventListener::onClick);
    it.property("onMouseDown", &UIEventListener::onMouseDown);
    it.property("onMouseUp", &UIEventListener::onMouseUp);
    it.property("onMouseMove", &UIEventListener::onMouseMove);
    it.property("onHover", &UIEventListener::onHover);
    it.property("onDragChanged", &UIEventListener::onDragChanged);
    it.property("onSelectChanged", &UIEventListener::onSelectChanged);
    it.property("onScroll", &UIEventListener::onScrolled);
}
DORVO_CLASS(UIEventListener);

}  // namespace dorvo
