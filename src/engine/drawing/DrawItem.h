#pragma once
#include <glm/mat4x4.hpp>

#include "engine/drawing/PixelRect.h"
#include "engine/drawing/VertexList.h"

namespace dorvo {

class Material;
class Texture;

/// Triangles with all that decides how they look. It holds nothing: it serves for the frame in which it was made.
struct DrawItem {
    const VertexList* mesh = nullptr;
    const Material* material = nullptr;
    const Texture* texture = nullptr;  // none is white
    const Texture* alphaTexture = nullptr;
    glm::mat4 toClip{1};              // from the mesh to the cube from -1 to 1
    glm::mat4 toWorld{1};             // from the mesh to the world
    Vector3 eye{0};                   // where the camera stands in the world
    PixelRect view;                   // where that cube lies on the target
    PixelRect clip;                   // nothing is drawn outside
    Color tint;                       // multiplies all colours
    Vector4 scaleOffset{1, 1, 0, 0};  // of the texture coordinates
    bool onTop = false;               // no depth hides it, whatever its shader says
    const Texture* lightmap = nullptr;
    Vector4 lightmapScaleOffset{1, 1, 0, 0};  // of the second texture coordinates
    float depthScale = 1, depthShift = 0;     // for its depths, once they are between -1 and 1; a scale of 0 tells
                                              // the target that this is solid and stands on a canvas
};

}  // namespace dorvo
