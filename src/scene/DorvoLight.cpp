/*
 * Takes the Light on its own object as the shared main light and switches it off at once.
 */
#include "scene/DorvoLight.h"

#include "config/DorvoCore.h"
#include "engine/drawing/renderers/Light.h"

namespace dorvo {

void DorvoLight::onCreated() {
    DorvoCore::light = sceneObject().get<Light>();
    if (DorvoCore::light) DorvoCore::light->setEnabled(false);
}

void DorvoLight::describe(ClassOf<DorvoLight>& it) { it.extends<DorvoBehaviour>(); }
DORVO_CLASS(DorvoLight);

}  // namespace dorvo
