#pragma once
#include <vector>

#include "engine/drawing/raster/PixelQueue.h"

namespace dorvo {

/// Paints upright rectangles row by row. It keeps its lists from one to the next, so that painting costs no memory.
class Rectangles {
public:
    /// What a rectangle of the queue's figure covers within `clip`: straight into the surface where no shader and no
    /// depth have a say, through the queue otherwise.
    void paint(PixelQueue& queue, const Figure::Shape& rectangle, const PixelRect& clip);

    /// One direction of a rectangle: where it begins and ends on the target, and in its texture.
    struct Side {
        float low, high, from, to;
        float perPixel() const { return (to - from) / (high - low); }
        float at(int pixel) const { return from + (pixel + 0.5f - low) * perPixel(); }
    };

private:
    /// Reads the rows of a rectangle that shows its texture larger or smaller than it is.
    class RowReader {
    public:
        void start(const Sampler& texture, const Side& across, const Side& up, const PixelRect& seen);
        const Color32* read(float v);

    private:
        Sampler texture_;
        bool repeats_;
        int lowColumn_, highColumn_, lowRow_, highRow_;
        std::vector<std::int32_t> columns_;
        std::vector<std::uint32_t> weights_;
        std::vector<Color32> mixed_, picked_;
    };

    const Color32* withAlphas(const Color32* colors, float v);

    RowReader reader_, alphaReader_;
    std::vector<Color32> row_;
};

}  // namespace dorvo
