/*
 * Registers a light's colour and intensity by name, on top of what Component describes.
 */
#include "engine/drawing/renderers/Light.h"

namespace dorvo {

void Light::describe(ClassOf<Light>& it) {
    it.extends<Component>();
    it.field("color", &Light::color);
    it.field("intensity", &Light::intensity);
}
DORVO_CLASS(Light);

}  // namespace dorvo
