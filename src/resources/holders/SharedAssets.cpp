/*
 * Pairs the texture paths with the textures by position and answers lookups from the resulting
 * map.
 */
#include "resources/holders/SharedAssets.h"

#include "engine/drawing/Texture2D.h"
#include "engine/object/ClassOf.h"

namespace dorvo {

void SharedAssets::parser() {
    if (!texture_map.empty()) return;
    // Items beyond the shorter list are left out, and the first of a repeated path stays. The path
    // "a/b.png" is found as "res/a/b.png".
    for (std::size_t i = 0; i < img_paths.size() && i < textures.size(); ++i)
        texture_map.try_emplace("res/" + img_paths[i], textures[i]);
}

Ref<Texture2D> SharedAssets::getTexture(const std::string& path) const {
    auto found = texture_map.find(path);
    return found == texture_map.end() ? nullptr : found->second;
}

void SharedAssets::describe(ClassOf<SharedAssets>& it) {
    it.extends<Component>();
    it.field("img_paths", &SharedAssets::img_paths);
    it.field("textures", &SharedAssets::textures);
    it.field("shaders", &SharedAssets::shaders);
    it.field("gos", &SharedAssets::gos);
    it.field("materials", &SharedAssets::materials);
    it.holds(&SharedAssets::texture_map);
}
DORVO_CLASS(SharedAssets);

}  // namespace dorvo
