#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/ui/events/BaseEventData.h"

namespace dorvo {

/// Turns what fingers, mouse and keys do into events of the objects below them.
///
/// A release is told as up, click, end of the drag. A click also comes after a drag that its own object took; when
/// another object took the drag, as a list takes it from its rows, the pending click is dropped. An object that is
/// inactive when its finger's next input comes hears up and the end of its drag then, and no click. To enter and to
/// leave are told to everything under the pointer; for all other events see `EventHandler`.
class EventSystem {
public:
    /// The one selected object. Pressing an object that handles its selection selects it, pressing elsewhere selects
    /// none.
    static Ref<SceneObject> selected();
    static void select(const Ref<SceneObject>& object);

    /// The topmost object at a point of the screen; none when nothing is hit.
    static Ref<SceneObject> objectAt(Vector2 screenPoint);

    /// Hands an event to all its handlers on an object, in their order. False when there are none.
    static bool send(const Ref<SceneObject>& object, EventKind kind, BaseEventData& event);
    /// The nearest object, from one upwards, that handles events of a kind.
    static Ref<SceneObject> handlerOf(const Ref<SceneObject>& object, EventKind kind);

    /// How many pixels a finger may tremble before a drag begins.
    static float dragDistance;

    /// Delivers the input of this frame.
    static void frame();
};

}  // namespace dorvo
