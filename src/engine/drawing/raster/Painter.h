#pragma once
#include <optional>
#include <vector>

#include "engine/drawing/raster/Figure.h"
#include "engine/drawing/raster/Surface.h"

namespace dorvo {

/// Takes down what is to be done to a surface, and then does it: band by band, and the bands on several threads when
/// there is much to do. The picture is the same either way.
class Painter {
public:
    explicit Painter(Surface& surface) : surface_(surface), hasDepths_(!surface.depth.empty()) {}

    void fill(PixelRect rect, Color32 color);
    /// Forgets the depth of what was drawn there: it hides nothing that comes later.
    void clearDepth(PixelRect rect);
    /// The figure must stay until it is painted.
    void draw(const Figure& figure);

    /// Touches nothing outside of these areas, which don't overlap. Where a shader fails, all else is painted, and then
    /// its error is thrown.
    void paint(const std::vector<PixelRect>& areas);

private:
    struct Job {
        enum class Kind { fill, clearDepth, draw } kind;
        PixelRect bounds;
        Color32 color;
        const Figure* figure = nullptr;
        bool testsDepth = false;
    };
    struct Tools;
    void paintArea(const PixelRect& area, Tools& tools);
    void paintFigure(const Job& job, const PixelRect& area, Tools& tools);
    bool isWorthThreads(const std::vector<PixelRect>& areas) const;

    Surface& surface_;
    std::vector<Job> jobs_;
    bool hasDepths_;  // after the jobs so far, something on the surface may hide what comes
};

}  // namespace dorvo
