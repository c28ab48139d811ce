#pragma once
#include "engine/drawing/raster/PixelQueue.h"

namespace dorvo {

/// Queues the pixels that a triangle of the queue's figure covers within `clip`. Triangles that share an edge share no
/// pixel and leave none open, and a pixel comes out the same whatever the clip.
void paintTriangle(PixelQueue& queue, const Figure::Shape& triangle, const PixelRect& clip);

}  // namespace dorvo
