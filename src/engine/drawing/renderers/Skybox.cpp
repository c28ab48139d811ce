/*
 * Registers the sky's material by name, on top of what Component describes.
 */
#include "engine/drawing/renderers/Skybox.h"

#include "engine/drawing/Material.h"

namespace dorvo {

void Skybox::describe(ClassOf<Skybox>& it) {
    it.extends<Component>();
    it.field("material", &Skybox::material);
}
DORVO_CLASS(Skybox);

}  // namespace dorvo
