#pragma once
#include "engine/drawing/Mesh.h"
#include "engine/drawing/renderers/Renderer.h"

namespace dorvo {

/// Shows a mesh in the world, each sub-mesh with the material in its slot.
class MeshRenderer : public Renderer {
public:
    static void describe(ClassOf<MeshRenderer>& it);

    const Ref<Mesh>& mesh() const { return mesh_; }
    void setMesh(const Ref<Mesh>& mesh) { mesh_ = mesh; }

    std::vector<Part> parts(const Camera& camera) override;
    std::optional<BoundingSphere> bounds() override;

private:
    Ref<Mesh> mesh_;
};

}  // namespace dorvo
