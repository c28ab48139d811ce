/*
 * Looks lightmaps up by number and registers the shared list and mode by name.
 */
#include "engine/drawing/renderers/Lightmaps.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

constinit std::vector<Ref<Texture2D>> Lightmaps::textures;

Ref<Texture2D> Lightmaps::at(std::int32_t index) {
    // A renderer's default index of -1 falls outside the range and so gives none.
    return index >= 0 && index < std::ssize(textures) ? textures[index] : nullptr;
}

void Lightmaps::describe(ClassOf<Lightmaps>& it) {
    it.variable("lightmaps", &Lightmaps::textures);
    it.variable("lightmapsMode", &Lightmaps::mode);
}
DORVO_CLASS(Lightmaps);

}  // namespace dorvo
