#pragma once
#include <array>
#include <exception>

#include "engine/drawing/raster/Figure.h"
#include "engine/drawing/raster/Lanes.h"
#include "engine/drawing/raster/Surface.h"

namespace dorvo {

/// Pixels that wait for their colour. The triangles of a character cover a few pixels a row; gathered from many of
/// them they fill the wide loops that read the texture, run the shader and lay them into the surface, in their order.
class PixelQueue {
public:
    /// `testsDepth` is off while nothing on the surface could hide the figure.
    void begin(Surface& surface, const Figure& figure, bool testsDepth);
    /// Up to eight neighbours in a row, whose entries were written at `count` of the lists. `halvings` says from which
    /// size of the texture they take their colours.
    void add(int column, int row, int pixels, int halvings) {
        if (halvings != stretches_[lastStretch_].halvings) stretches_[++lastStretch_] = {count, halvings};
        spans_[spanCount_++] = {column, row, pixels};
        count += pixels;
        if (count > PixelBatch::most - lanes::count) flush();
    }
    /// For `add`: the colours hold the texture's already.
    static constexpr int textured = -1;
    void flush() noexcept;

    Surface* surface = nullptr;
    const Figure* figure = nullptr;
    bool testsDepth = false, writesDepth = false;
    /// The first error of a shader. Its pixels are left out.
    std::exception_ptr error;

    // Whoever adds pixels fills what the figure needs of these, whole lanes at a time.
    static constexpr int room = PixelBatch::most + lanes::count;
    int count = 0;
    Color32 colors[room];
    float u[room]{}, v[room]{}, z[room]{};
    std::int32_t x[room]{}, y[room]{};
    float values[Shading::mostValues][room]{};

    struct Span {
        int x, y, count;
    };

private:
    /// The pixels from `first` on read one size of the texture.
    struct Stretch {
        int first, halvings;
    };
    void readTextures(int first, int end, int halvings);
    void runColoring();

    Span spans_[PixelBatch::most];
    Stretch stretches_[PixelBatch::most + 1]{{0, textured}};
    int spanCount_ = 0, lastStretch_ = 0;
    std::array<Sampler, Sampler::mostHalvings + 1> textures_, alphaTextures_;
    unsigned knownHalvings_ = 0;  // one bit for each of those that is the figure's
    Color32 texels_[room], alphas_[room];
};

}  // namespace dorvo
