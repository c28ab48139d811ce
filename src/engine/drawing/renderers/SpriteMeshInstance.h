#pragma once
#include "engine/drawing/renderers/MeshRenderer.h"

namespace dorvo {

/// A figure of a 2D sprite-mesh animation: a mesh that is sorted among sprites and canvases.
class SpriteMeshInstance : public MeshRenderer {
public:
    static void describe(ClassOf<SpriteMeshInstance>& it);
};

}  // namespace dorvo
