#pragma once
#include <algorithm>
#include <cmath>
#include <glm/mat4x4.hpp>
#include <vector>

#include "engine/drawing/Material.h"
#include "engine/drawing/Picture.h"
#include "engine/drawing/VertexList.h"

namespace dorvo {

/// Whole pixels from `left` and `bottom` up to and without `right` and `top`.
struct PixelRect {
    int left = 0, bottom = 0, right = 0, top = 0;

    bool isEmpty() const { return left >= right || bottom >= top; }
    PixelRect inside(const PixelRect& other) const;
    /// The smallest one around both.
    PixelRect with(const PixelRect& other) const;
    bool operator==(const PixelRect&) const = default;
};

/// A place as a whole number. What lies far outside every picture, or is no number, stays just as far outside.
inline int wholePixel(float place) {
    constexpr float far = 1e6f;
    return place > -far ? static_cast<int>(std::min(place, far)) : static_cast<int>(-far);
}

/// Where in a pixel it is decided whether a shape covers it. Layouts put edges on the very middle, and there the last
/// digit of a calculation would decide; just beside it all of them lean to one side.
inline constexpr float coveredAt = 0.51f;
/// The first pixel beyond an edge.
inline int pixelAfter(float edge) { return wholePixel(std::ceil(edge - coveredAt)); }

/// Triangles with all that decides how they look.
struct DrawItem {
    const VertexList* mesh = nullptr;
    glm::mat4 toClip{1};  // from the mesh to the cube from -1 to 1
    PixelRect view;       // where that cube lies on the target
    PixelRect clip;       // nothing is drawn outside
    const Material* material = nullptr;
    const Texture* texture = nullptr;
    const Texture* alphaTexture = nullptr;
    Color tint;           // multiplies all colours
};

/// Draws triangles into a picture. Upright rectangles of one colour, which screens are made of, go row by row through
/// the wide loops of `pixels`; everything else is stepped pixel by pixel.
class Painter {
public:
    /// Nothing outside `clip` is touched.
    Painter(Picture& target, PixelRect clip);

    void fill(PixelRect rect, Color32 color);
    /// Forgets the depth of what was drawn: it hides nothing that comes later.
    void clearDepth() { depth_.clear(); }
    void draw(const DrawItem& item);
    /// The pixels that an item can touch.
    static PixelRect bounds(const DrawItem& item);

private:
    /// A vertex on the target. What is stepped evenly over the target is divided by its distance from the camera.
    struct Corner {
        float x, y, z;
        float w;  // 1 / distance; 0 behind the camera
        float u, v;
        Color32 color;
    };
    /// What is the same for all triangles of an item.
    struct Brush {
        const DrawItem& item;
        const Shader::Pass& pass;
        Shader::Coloring coloring;
        const Texture* alphaTexture;
        PixelRect clip;
    };
    /// Neighbouring pixels of a row, and how depth and, in upright rectangles, texture coordinates run along them.
    struct Run {
        int x, y, count;
        float u, v, uStep;
        float z, zStep;
    };
    /// Reads rows of pixels for an upright rectangle that shows its texture larger or smaller than it is.
    struct RowReader {
        void start(const Texture& texture, float uLow, float uHigh, float vLow, float vHigh, const Run& run,
                   float vPerRow);
        const Color32* read(float v);

        const Picture* picture;
        bool repeat, point;
        int lowColumn, highColumn, lowRow, highRow;
        std::vector<std::int32_t> columns;
        std::vector<std::uint32_t> weights;
        std::vector<Color32> mixed, picked;
    };

    static Corner cornerAt(const DrawItem& item, Vector4 place, Vector2 uv, Color32 color);
    bool drawUpright(const Brush& brush, const Corner& a, const Corner& b, const Corner& c, const Corner& d);
    void drawTriangle(const Brush& brush, const Corner& a, const Corner& b, const Corner& c);
    /// Of a triangle that reaches behind the camera, what lies in front of it.
    void drawFrontOf(const Brush& brush, const std::uint32_t* indices);
    bool usesDepth(const Brush& brush) const {
        return brush.pass.depthWrite || (brush.pass.depthTest && !depth_.empty());
    }
    /// Colours a run as the shader says and lays it over the target.
    void finish(const Brush& brush, const Run& run, const Color32* colors, Color32 tint);
    void testDepth(const Brush& brush, const Run& run);

    Picture& target_;
    PixelRect clip_;
    std::vector<float> depth_;  // of each pixel, once something was drawn with its depth
    // Kept from item to item, so that drawing one costs no memory.
    std::vector<Corner> corners_;
    std::vector<float> u_, v_;  // of the present run, for the shaders
    std::vector<Color32> colors_;
    RowReader reader_, alphaReader_;
};

}  // namespace dorvo
