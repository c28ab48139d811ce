#pragma once
#include <vector>

#include "engine/drawing/Picture.h"
#include "engine/drawing/PixelRect.h"

namespace dorvo {

/// The memory that is painted into.
struct Surface {
    Picture& picture;
    /// What it keeps of the colours that are drawn.
    enum class Channels { none, rgb, rgba };
    Channels channels = Channels::rgb;
    bool hasDepth = true;
    /// Of each pixel, from -1 at the near plane to 1 at the far one. Empty until something is drawn with its depth.
    std::vector<float> depth;

    PixelRect all() const { return {0, 0, picture.width(), picture.height()}; }
};

}  // namespace dorvo
