#pragma once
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

/// Draws triangles into a picture.
class Painter {
public:
    /// Nothing outside `clip` is touched.
    Painter(Picture& target, PixelRect clip);

    void fill(PixelRect rect, Color32 color);
    /// What is drawn from now on hides nothing of what was drawn before with its depth.
    void clearDepth();
    void draw(const DrawItem& item);
    /// The pixels that an item can touch.
    static PixelRect bounds(const DrawItem& item);

private:
    struct Corner;
    struct Brush;
    void drawTriangle(const Brush& brush, const Corner& a, const Corner& b, const Corner& c);
    void drawRun(const Brush& brush, int x, int y, int count);

    Picture& target_;
    PixelRect clip_;
    std::vector<float> depth_;  // made when somebody writes it
    std::vector<float> u_, v_, z_;
    std::vector<Color32> colors_;
};

}  // namespace dorvo
