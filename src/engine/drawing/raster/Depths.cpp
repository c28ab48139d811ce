/*
 * Paints figures that leave nothing but depth, writing small triangles straight into the depth
 * buffer and queueing the others. A caller asks leavesOnlyDepths first, as paintDepths doesn't
 * check for itself. Each triangle goes to paintNarrow, and to paintTriangle if that refuses it.
 */
#include "engine/drawing/raster/Depths.h"

#include "engine/drawing/raster/Triangles.h"

namespace dorvo {
namespace {

using namespace lanes;
using Corner = Figure::Corner;

/// Row by row, all of a row at once. False, and nothing is painted, when it is wider than that.
DORVO_INLINE bool paintNarrow(Surface& surface, const Figure& figure, const Figure::Shape& triangle,
                              const PixelRect& clip) {
    const Corner &a = figure.corners[triangle.a], &b = figure.corners[triangle.b], &c = figure.corners[triangle.c];
    const int left = std::max(pixelAfter(std::min(a.x, std::min(b.x, c.x))), clip.left);
    const int count = std::min(pixelAfter(std::max(a.x, std::max(b.x, c.x))), clip.right) - left;
    // Refused before anything is written, so the triangle isn't painted twice.
    if (count > lanes::count) return false;
    if (count <= 0) return true;

    const int width = surface.picture.width();
    const Floats across = floats(numbers + left) + coveredAt, toA = a.x - across, toB = b.x - across,
                 toC = c.x - across;
    for (int y = std::max(triangle.bottom, clip.bottom), top = std::min(triangle.top, clip.top); y < top; ++y) {
        const float up = y + coveredAt, upToA = a.y - up, upToB = b.y - up, upToC = c.y - up;
        // Each corner's share. The triangle across an edge works out the same number negated, so no gap opens.
        const Floats ofA = toB * upToC - toC * upToB, ofB = toC * upToA - toA * upToC, ofC = toA * upToB - toB * upToA;
        // Either turn will do, as culling was done when the figure was made.
        const Ints inside = ((ofA >= 0) & (ofB >= 0) & (ofC >= 0)) | ((ofA <= 0) & (ofB <= 0) & (ofC <= 0));
        // Shares of 2, 1 and 1 with depths 0.2, 0.6 and 0.4 give 0.2 + (0.4 + 0.2) / 4 = 0.35.
        const Floats z = a.z + (ofB * (b.z - a.z) + ofC * (c.z - a.z)) / (ofA + ofB + ofC);  // no number without area
        float* depths = surface.depth.data() + std::size_t(y) * width + left;
        // Near the right edge fewer than eight pixels are left: at 96 of 100 only four are read
        // and written, or the last row would run past the buffer.
        const auto nearest = load<Floats>(depths, width - left);
        const Ints drawn = inside & (numbers < count) & (z < nearest);
        store(depths, drawn ? z : nearest, width - left);
    }
    return true;
}

DORVO_LANES void paintAll(PixelQueue& queue, const PixelRect clip) {
    for (const Figure::Shape& triangle : queue.figure->shapes)
        if (!paintNarrow(*queue.surface, *queue.figure, triangle, clip)) paintTriangle(queue, triangle, clip);
}

}  // namespace

bool leavesOnlyDepths(const PixelQueue& queue) {
    // Rectangles are ruled out because their shapes name three corners, and paintNarrow would fill
    // only half of each.
    return queue.surface->channels == Surface::Channels::none && queue.figure->blend == Shader::Blend::replace &&
           queue.testsDepth && queue.writesDepth && !queue.figure->hasRectangles();
}

void paintDepths(PixelQueue& queue, const PixelRect& clip) { paintAll(queue, clip); }

}  // namespace dorvo
