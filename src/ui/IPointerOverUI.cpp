/*
 * Asks what the interface has at a screen point, either through the raycaster of one canvas or,
 * for the mouse position, through the event system.
 */
#include "ui/IPointerOverUI.h"

#include "engine/input/Input.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/events/GraphicRaycaster.h"

namespace dorvo {

bool IPointerOverUI::IsPointerOverUIObjectS(const Canvas& canvas, Vector2 screenPoint) {
    GraphicRaycaster* raycaster = canvas.sceneObject().get<GraphicRaycaster>();
    return raycaster && !raycaster->hits(screenPoint).empty();
}

bool IPointerOverUI::IsPointerOverUIObjectA() { return EventSystem::objectAt(Input::mousePosition()) != nullptr; }

}  // namespace dorvo
