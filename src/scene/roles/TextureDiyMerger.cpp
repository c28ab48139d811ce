/*
 * Draws up to three decals into a target with one pass of a built-in material, which is kept
 * between calls and shared by all characters.
 */
#include "scene/roles/TextureDiyMerger.h"

#include "engine/assets/Resources.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Texture2D.h"
#include "resources/loading/Kept.h"

namespace dorvo {

bool TextureDiyMerger::MergeDecal(const Ref<RenderTexture>& target, const Ref<Texture2D>& first,
                                  const Ref<Texture2D>& second, const Ref<Texture2D>& third) {
    if (!target) return false;
    // A load that fails leaves this empty, so the next call tries again.
    Ref<Material>& material = kept<Ref<Material>, TextureDiyMerger>();
    if (!material) material = Resources::load<Material>("TextureDiyMerger/DiyBodyMerger");
    if (!material) return false;
    // All three are set every time, none included, or a decal from the previous character would
    // remain.
    material->set("_DecalTex1", first);
    material->set("_DecalTex2", second);
    material->set("_DecalTex3", third);
    Drawing::pass(nullptr, target, *material, 0);
    return true;
}

}  // namespace dorvo
