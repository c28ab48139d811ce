#pragma once
#include "engine/drawing/raster/PixelQueue.h"

namespace dorvo {

/// Whether all that the queue's figure does to its surface is to leave the nearer depth, as for a shadow.
bool leavesOnlyDepths(const PixelQueue& queue);

/// Paints such a figure within `clip`. A character in a shadow's texture has more triangles than pixels: they go
/// straight into the depths, without the slopes of colours and textures. What is large is queued as ever.
void paintDepths(PixelQueue& queue, const PixelRect& clip);

}  // namespace dorvo
