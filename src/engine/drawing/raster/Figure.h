#pragma once
#include <vector>

#include "engine/drawing/Sampler.h"
#include "engine/drawing/Shader.h"

namespace dorvo {

/// One pass over one mesh, placed on the target: its vertices have taken their step, what the camera doesn't see is cut
/// away, and what is left is plain data that several threads paint from.
class Figure {
public:
    /// Runs the shader's own code, and fails as that does.
    Figure(const DrawItem& item, const Shader::Pass& pass);

    struct Corner {
        float x, y, z;
        float nearness;  // 1 / distance
        float u, v;
        Color32 color;
    };
    /// A triangle, or three corners in a row of an upright rectangle of one colour. Screens are made of those, and they
    /// are painted much faster.
    struct Shape {
        std::uint32_t a, b, c;
        int bottom, top;  // its rows
        bool isRectangle;
    };
    std::vector<Corner> corners;
    std::vector<Shape> shapes;
    /// The pass's own values at a corner.
    const float* valuesAt(std::uint32_t corner) const { return values_.data() + std::size_t(corner) * valueCount; }
    int valueCount = 0;

    /// Nothing is drawn outside of `clip`, and no shape reaches beyond `bounds`.
    PixelRect clip, bounds;
    Sampler texture, alphaTexture;
    bool splitsAlpha = false;
    Shading::Coloring coloring;
    Shader::Blend blend;
    bool depthTest, depthWrite;

    /// Whether painting it is little more than copying.
    bool isPlain() const { return !coloring && !hasTriangles_; }
    bool hasRectangles() const { return hasRectangles_; }

private:
    class Placing;

    std::vector<float> values_;
    bool hasTriangles_ = false, hasRectangles_ = false;
};

}  // namespace dorvo
