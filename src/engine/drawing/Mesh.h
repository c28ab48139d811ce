#pragma once
#include <string>

#include "engine/drawing/VertexList.h"
#include "engine/object/Object.h"

namespace dorvo {

/// Triangles that renderers share.
class Mesh : public Object {
public:
    static void describe(ClassOf<Mesh>& it);

    const std::string& name() const { return name_; }
    void setName(const std::string& name) { name_ = name; }
    const VertexList& geometry() const { return geometry_; }
    void setGeometry(VertexList geometry);

    void destroy() { markDestroyed(); }
    std::string toText() const override { return name_; }

private:
    std::string name_;
    VertexList geometry_;
};

}  // namespace dorvo
