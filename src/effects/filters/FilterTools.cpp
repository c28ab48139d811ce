/*
 * Keeps the upkeep that filters share out of their drawing code: getting or dropping a material,
 * borrowing a texture under a name, and reporting bad settings once.
 */
#include "effects/filters/FilterTools.h"

#include <utility>

#include "engine/assets/Resources.h"
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

Ref<Material> switchedMaterial(bool on, const Ref<Material>& held, std::string_view path) {
    if (!on) return nullptr;
    Ref<Material> material = held;
    if (!material) {
        Ref<Material> builtIn = Resources::load<Material>(path);
        if (!builtIn) return nullptr;
        // Copied, so that what one filter sets on it doesn't reach the built-in material.
        material = create<Material>(*builtIn);
    }
    return material->shader() && material->shader()->isSupported() ? material : nullptr;
}

BorrowedTexture::BorrowedTexture(const char* name, int width, int height, RenderTexture::Format format)
    : texture(RenderTexture::temporary(width, height, 0, format)) {
    texture->setName(name);
}

bool DivisorCheck::passes(bool sound, const char* complaint) {
    // Answers of true, false, false, true, false log at the second and the last.
    if (!std::exchange(failed_, !sound) && !sound) log::warning(complaint);
    return sound;
}

}  // namespace dorvo
