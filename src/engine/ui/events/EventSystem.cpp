/*
 * Turns the keys, touches and mouse of a frame into events, keys first. A finger or the mouse has
 * a `Pointer` that lasts across frames: `moveTo` finds what lies under it, `press` chooses who
 * takes the down, the click and the drag, and `drag` and `release` work with these choices. Events
 * go out through `send`, which asks `handlerAmong` who may still hear them. Handlers may change
 * the selection or the tree during a call, so lists are copied and objects held before it.
 */
#include "engine/ui/events/EventSystem.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <map>

#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"
#include "engine/ui/events/EventHandler.h"
#include "engine/ui/events/EventTrigger.h"
#include "engine/ui/events/GraphicRaycaster.h"

namespace dorvo {
namespace {

// Key of the mouse among the pointers and its `pointerId`; fingers go by their index.
constexpr std::int32_t mouse = -1;

struct Pointer {
    Ref<PointerEventData> event;
    std::vector<Ref<SceneObject>> entered;  // the outermost first
};

struct State {
    Ref<SceneObject> selected;
    std::map<std::int32_t, Pointer> pointers;
    bool hasMouse = false;  // it has moved without a finger, so it is somewhere even when nothing is pressed
};
State& state() {
    static State now;
    static bool isKnown = false;
    // The references are let go at the end, and `isKnown` goes back to false so that a later use
    // registers this cleanup again.
    if (!std::exchange(isKnown, true)) Object::atEnd([] { now = {}, isKnown = false; });
    return now;
}

Ref<SceneObject> above(const Ref<SceneObject>& object) {
    Ref<Transform> parent = object ? object->transform().parent() : nullptr;
    return parent ? parent->owner() : nullptr;
}

bool endsSomething(EventKind kind) {
    return kind == EventKind::exit || kind == EventKind::up || kind == EventKind::endDrag ||
           kind == EventKind::deselect;
}

/// On an object that was hidden under the finger, or by whoever has just heard of its release.
bool hearsHidden(const Component& component, EventKind kind) {
    return (kind == EventKind::up || kind == EventKind::endDrag) && component.isEnabled() &&
           !component.sceneObject().isActiveInHierarchy();
}

/// What is destroyed runs until the frame is over. It still hears the end of what has begun, but nothing new.
EventHandler* handlerAmong(const Ref<Component>& component, EventKind kind) {
    auto* handler = dynamic_cast<EventHandler*>(component.get());
    if (!handler || !handler->handles(kind)) return nullptr;
    if (!component->isRunning() && !hearsHidden(*component, kind)) return nullptr;
    // A button that is destroyed by its own down still hears up while it runs, but gets no click,
    // since `click` ends nothing.
    bool isDying = component->isDying() || component->sceneObject().isDying();
    return !isDying || endsSomething(kind) ? handler : nullptr;
}

std::vector<Ref<SceneObject>> outermostFirst(const Ref<SceneObject>& object) {
    std::vector<Ref<SceneObject>> objects;
    for (Ref<SceneObject> one = object; one; one = above(one)) objects.push_back(one);
    std::reverse(objects.begin(), objects.end());
    return objects;
}

/// Tells those that the pointer has left, then those that it has reached.
void enter(Pointer& pointer, const Ref<SceneObject>& object) {
    std::vector<Ref<SceneObject>> now = outermostFirst(object), before = std::exchange(pointer.entered, now);
    // Set before the exits go out, so even their handlers read the new object in `hit`.
    pointer.event->hit = object;
    if (before == now) return;
    auto isAmong = [](const std::vector<Ref<SceneObject>>& objects, const Ref<SceneObject>& one) {
        return std::find(objects.begin(), objects.end(), one) != objects.end();
    };
    // Exits go from the innermost outwards, enters from the outermost inwards, and what both paths
    // share hears nothing. From panel/A to panel/B, A hears exit and B enter, but the panel
    // neither.
    for (std::size_t i = before.size(); i-- > 0;)
        if (!isAmong(now, before[i])) EventSystem::send(before[i], EventKind::exit, *pointer.event);
    for (const Ref<SceneObject>& one : now)
        if (!isAmong(before, one)) EventSystem::send(one, EventKind::enter, *pointer.event);
}

void moveTo(Pointer& pointer, Vector2 position) {
    PointerEventData& event = *pointer.event;
    event.delta = position - event.position;
    event.position = position;
    GraphicRaycaster::Hit hit = GraphicRaycaster::firstHit(position);
    // While pressed, the camera of the press stays, also when the pointer moves over another
    // canvas.
    if (!event.isPressed) event.pressCamera = hit.camera;
    auto* trigger = hit.object ? hit.object->getAbove<EventTrigger>() : nullptr;
    // With an `EventTrigger` found, the path ends at its owner and leaves out what lies deeper.
    event.hovered = outermostFirst(trigger ? trigger->owner() : hit.object);
    enter(pointer, hit.object);
}

/// What was hidden under the finger hears that this is over, and takes no further part in it.
void dropHidden(PointerEventData& event) {
    auto takeHidden = [](Ref<SceneObject>& object) {
        return object && !object->isActiveInHierarchy() ? std::exchange(object, nullptr) : nullptr;
    };
    takeHidden(event.clickable);
    // Both are taken out of the event before anyone is told. A later `release` then finds null
    // there, and the end isn't sent twice.
    const Ref<SceneObject> pressed = takeHidden(event.pressed), dragged = takeHidden(event.dragged);
    if (!pressed && !dragged) return;
    // It hears this itself, and not what lies under the finger now.
    const std::vector<Ref<SceneObject>> hovered = std::exchange(event.hovered, {});
    EventSystem::send(pressed, EventKind::up, event);
    if (event.isDragging) EventSystem::send(dragged, EventKind::endDrag, event);
    event.hovered = hovered;
}

void press(PointerEventData& event) {
    event.isPressed = true;
    event.isDragging = false;
    event.waitsForDistance = true;
    event.pressPosition = event.position;
    event.delta = Vector2(0);
    // Selecting comes first, as its handlers may hide or destroy objects; the choices below are
    // made from what is left.
    EventSystem::select(EventSystem::handlerOf(event.hit, EventKind::select));
    event.clickable = EventSystem::handlerOf(event.hit, EventKind::click);
    event.dragged = EventSystem::handlerOf(event.hit, EventKind::drag);
    event.pressed = EventSystem::handlerOf(event.hit, EventKind::down);
    // An object that handles click but not down counts as pressed too, so it can hear up.
    if (!event.pressed) event.pressed = event.clickable;
    EventSystem::send(event.pressed, EventKind::down, event);
    EventSystem::send(EventSystem::handlerOf(event.hit, EventKind::prepareDrag), EventKind::prepareDrag, event);
}

void drag(PointerEventData& event) {
    if (!event.dragged || event.delta == Vector2(0)) return;
    if (!event.isDragging) {
        // Measured from the press and not from the last frame, so slow moves add up. With a
        // `dragDistance` of 10, three steps of 4 in one direction give 4, 8 and 12, and the third
        // begins the drag.
        float distance = glm::distance(event.position, event.pressPosition);
        if (event.waitsForDistance && distance < EventSystem::dragDistance) return;
        event.isDragging = true;
        if (event.clickable != event.dragged) event.clickable = nullptr;
        // The pressed object hears up before another hears that the drag begins. Without the null
        // below, `release` would send it a second up.
        if (event.pressed != event.dragged) {
            EventSystem::send(event.pressed, EventKind::up, event);
            event.pressed = nullptr;
        }
        EventSystem::send(event.dragged, EventKind::beginDrag, event);
    }
    EventSystem::send(event.dragged, EventKind::drag, event);
}

void release(PointerEventData& event, bool mayClick) {
    dropHidden(event);  // by those who have heard of the last move
    EventSystem::send(event.pressed, EventKind::up, event);
    // Compares the handlers and not the hit itself: pressed on a button and released over its
    // label, which handles no click, still finds the button.
    if (mayClick && event.clickable && event.clickable == EventSystem::handlerOf(event.hit, EventKind::click))
        EventSystem::send(event.clickable, EventKind::click, event);
    if (event.isDragging) EventSystem::send(event.dragged, EventKind::endDrag, event);
    // Cleared only now, so handlers of click and the end of the drag can still read them.
    event.pressed = event.clickable = event.dragged = nullptr;
    event.isPressed = event.isDragging = false;
}

Pointer& pointerOf(std::int32_t id) {
    Pointer& pointer = state().pointers[id];
    if (!pointer.event) {
        pointer.event = create<PointerEventData>();
        pointer.event->pointerId = id;
    }
    return pointer;
}

/// The finger is lifted, or the mouse is gone.
void leave(std::int32_t id) {
    // `frame` calls this in each frame without a mouse; without the check, `pointerOf` would make
    // a pointer just to drop it.
    if (!state().pointers.contains(id)) return;
    enter(pointerOf(id), nullptr);
    state().pointers.erase(id);
}

void follow(const Touch& touch) {
    std::int32_t id = touch.isMouse ? mouse : touch.index;
    Pointer& pointer = pointerOf(id);
    dropHidden(*pointer.event);
    if (touch.phase == Touch::Phase::began) {
        // Pressing where the finger came down keeps the first move. Begun at 100 with a delta of
        // 15, it presses at 85 and then moves to 100, which is far enough to drag in the same
        // frame.
        moveTo(pointer, touch.position - touch.delta);  // it may have moved on already in this frame
        press(*pointer.event);
    }
    moveTo(pointer, touch.position);
    drag(*pointer.event);
    // Relies on the order of the phases: `ended` and those after it release the pointer, but only
    // `ended` may click.
    if (touch.phase < Touch::Phase::ended) return;
    release(*pointer.event, touch.phase == Touch::Phase::ended);
    // The mouse keeps its pointer, since it still hovers after its button is up.
    if (!touch.isMouse) leave(id);
}

/// Keys belong to the selected object: first to itself, then they move on from it or submit it.
void sendKeys() {
    Ref<SceneObject> selected = state().selected;
    if (selected && !selected->isActiveInHierarchy()) return EventSystem::select(nullptr);
    if (!selected) return;
    Ref<BaseEventData> event = create<BaseEventData>();
    EventSystem::send(EventSystem::handlerOf(selected, EventKind::updateSelected), EventKind::updateSelected, *event);
    if (event->used) return;
    static const std::map<Key, Vector2> arrows{
        {Key::left, {-1, 0}}, {Key::up, {0, 1}}, {Key::right, {1, 0}}, {Key::down, {0, -1}}};
    // Each stroke goes out from the object that was selected at the start, even when an earlier
    // move has selected another.
    for (const Stroke& stroke : std::vector(Input::strokes())) {
        auto arrow = arrows.find(stroke.key);
        if (arrow == arrows.end()) continue;
        Ref<AxisEventData> move = create<AxisEventData>();
        move->vector = arrow->second;
        EventSystem::send(EventSystem::handlerOf(selected, EventKind::move), EventKind::move, *move);
    }
    if (Input::isPressed(Key::enter))
        EventSystem::send(EventSystem::handlerOf(selected, EventKind::submit), EventKind::submit, *event);
}

}  // namespace

float EventSystem::dragDistance = 10;

Ref<SceneObject> EventSystem::selected() { return state().selected; }

void EventSystem::select(const Ref<SceneObject>& object) {
    if (state().selected == object) return;
    // The new selection is in place before `deselect` goes out, so a handler can choose again.
    // From A to B, when A's handler picks C, C hears `select` and B doesn't. `next` keeps the
    // object even if the caller's reference changes meanwhile.
    Ref<SceneObject> next = object, before = std::exchange(state().selected, next);
    Ref<BaseEventData> event = create<BaseEventData>();
    send(before, EventKind::deselect, *event);
    if (state().selected == next) send(next, EventKind::select, *event);  // a handler may have chosen another
}

Ref<SceneObject> EventSystem::objectAt(Vector2 screenPoint) { return GraphicRaycaster::firstHit(screenPoint).object; }

bool EventSystem::send(const Ref<SceneObject>& object, EventKind kind, BaseEventData& event) {
    if (!object) return false;
    bool handled = false;
    for (const Ref<Component>& component : std::vector(object->components())) {
        // Asked right before each call, so a component that an earlier handler has disabled is
        // passed over.
        EventHandler* handler = handlerAmong(component, kind);
        if (!handler) continue;
        handled = true;
        World::guard("event", component.behind(), [&] { handler->handle(kind, event); });
    }
    return handled;
}

Ref<SceneObject> EventSystem::handlerOf(const Ref<SceneObject>& object, EventKind kind) {
    for (Ref<SceneObject> one = object; one; one = above(one))
        for (const Ref<Component>& component : one->components())
            if (handlerAmong(component, kind)) return one;
    return nullptr;
}

void EventSystem::frame() {
    // Keys come before touches, so they go to the object selected before this frame's presses.
    sendKeys();
    State& now = state();
    bool isMousePressed = false;
    for (const Touch& touch : std::vector(Input::touches())) {
        // A finger without a pressed mouse sets this to false, and the mouse then leaves what it
        // hovers over. Once a mouse touch was seen, later fingers in this frame keep it true.
        now.hasMouse = isMousePressed |= touch.isMouse;
        follow(touch);
    }
    bool moves = Input::axis("Mouse X") != 0 || Input::axis("Mouse Y") != 0;
    if (Input::wheel() != Vector2(0) || (Input::touches().empty() && moves)) now.hasMouse = true;
    if (!now.hasMouse) return leave(mouse);
    Pointer& pointer = pointerOf(mouse);
    // `follow` has already moved a pressed mouse; a second move to the same place would set its
    // delta to 0.
    if (!isMousePressed) moveTo(pointer, Input::mousePosition());
    if (Input::wheel() == Vector2(0)) return;
    pointer.event->scrollDelta = Input::wheel();
    send(handlerOf(pointer.event->hit, EventKind::scroll), EventKind::scroll, *pointer.event);
    // The record stays with the pointer, so the wheel's step must not show in later events.
    pointer.event->scrollDelta = Vector2(0);
}

}  // namespace dorvo
