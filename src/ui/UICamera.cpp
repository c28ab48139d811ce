/*
 * Defines the one shared hovered object, set up before any dynamic initialisation runs, and
 * exposes it by name.
 */
#include "ui/UICamera.h"

namespace dorvo {

constinit Ref<SceneObject> UICamera::hoveredObject;

void UICamera::describe(ClassOf<UICamera>& it) {
    it.extends<DorvoBehaviour>();
    it.variable("hoveredObject", &hoveredObject);
}
DORVO_CLASS(UICamera);

}  // namespace dorvo
