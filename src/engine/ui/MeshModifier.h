#pragma once
#include "engine/drawing/VertexList.h"

namespace dorvo {

/// A component that gets the vertices of the graphic on its object at every rebuild, and may change them.
class MeshModifier {
public:
    virtual ~MeshModifier() = default;
    virtual void modifyMesh(VertexList& mesh) = 0;
};

}  // namespace dorvo
