#pragma once
#include "engine/object/Object.h"

namespace dorvo {

class RenderTexture;
class Texture2D;

/// Draws three decals into one texture, so that a body's shader needs only that.
class TextureDiyMerger {
public:
    TextureDiyMerger() = delete;

    /// Any decal may be none. False without a target, and when the material isn't among the built-in resources.
    static bool MergeDecal(const Ref<RenderTexture>& target, const Ref<Texture2D>& first, const Ref<Texture2D>& second,
                           const Ref<Texture2D>& third);
};

}  // namespace dorvo
