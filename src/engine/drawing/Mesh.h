#pragma once
#include "engine/assets/Asset.h"
#include "engine/drawing/Frustum.h"
#include "engine/drawing/VertexList.h"

namespace dorvo {

/// Triangles that renderers share.
class Mesh : public Asset {
public:
    static void describe(ClassOf<Mesh>& it);

    const VertexList& geometry() const { return geometry_; }
    void setGeometry(VertexList geometry);
    /// Around all its vertices.
    const BoundingSphere& bounds() const { return bounds_; }

private:
    VertexList geometry_;
    BoundingSphere bounds_;
};

}  // namespace dorvo
