#pragma once
#include "engine/assets/Asset.h"
#include "engine/drawing/VertexList.h"

namespace dorvo {

/// Triangles that renderers share.
class Mesh : public Asset {
public:
    static void describe(ClassOf<Mesh>& it);

    const VertexList& geometry() const { return geometry_; }
    void setGeometry(VertexList geometry);

private:
    VertexList geometry_;
};

}  // namespace dorvo
