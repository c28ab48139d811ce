#pragma once
#include <vector>

#include "engine/drawing/Texture2D.h"

namespace dorvo {

/// The light that was painted beforehand for the scene that shows. A renderer names its lightmap by number.
class Lightmaps {
public:
    Lightmaps() = delete;
    static void describe(ClassOf<Lightmaps>& it);

    /// None when there is no such number, or its texture was destroyed.
    static Ref<Texture2D> at(std::int32_t index);

    static std::vector<Ref<Texture2D>> textures;
    /// Only remembered: all are drawn as colours without a direction.
    enum class Mode { nonDirectional, directional };
    static inline Mode mode = Mode::nonDirectional;
};

}  // namespace dorvo
