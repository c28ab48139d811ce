#pragma once
#include <vector>

#include "engine/object/Math.h"
#include "engine/ui/events/BaseEventData.h"

namespace dorvo {

class Camera;
class SceneObject;

/// Where a finger or the mouse is and what it does. Each keeps one such record from its press to its release. Positions
/// are in pixels from the bottom left of the screen.
class PointerEventData : public BaseEventData {
public:
    static void describe(ClassOf<PointerEventData>& it);

    /// -1 for the mouse.
    std::int32_t pointerId = -1;
    Vector2 position{0};
    Vector2 delta{0};  // since the last frame
    Vector2 pressPosition{0};
    Vector2 scrollDelta{0};   // of the wheel, in notches
    Ref<Camera> pressCamera;  // through which the pressed object is seen; none when its canvas covers the screen

    /// The topmost object under the pointer.
    Ref<SceneObject> hit;
    /// The objects under the pointer that an event can reach, the outermost first. It ends with the nearest object,
    /// from the hit upwards, that has a trigger; with the hit object itself when none has.
    std::vector<Ref<SceneObject>> hovered;
    bool isPressed = false;
    /// Who got the press, and who will get the click if the pointer is released over it.
    Ref<SceneObject> pressed, clickable;
    /// Who can be dragged from here, and whether that has begun.
    Ref<SceneObject> dragged;
    bool isDragging = false;
    /// A drag begins only after some pixels, so that a tap may tremble. Who takes the drag may switch that off in
    /// `onPrepareDrag`.
    bool waitsForDistance = true;
};

}  // namespace dorvo
