#pragma once
#include <glm/mat4x4.hpp>
#include <vector>

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"

namespace dorvo {

/// Meshes that a camera draws before all else in every frame, whatever layers it sees.
class CommandList : public Asset {
public:
    static void describe(ClassOf<CommandList>& it);

    struct Command {
        Ref<Mesh> mesh;
        glm::mat4 toWorld;
        Ref<Material> material;
    };
    const std::vector<Command>& commands() const { return commands_; }
    /// The mesh is drawn as it is when the camera comes to it.
    void drawMesh(const Ref<Mesh>& mesh, const glm::mat4& toWorld, const Ref<Material>& material) {
        commands_.push_back({mesh, toWorld, material});
    }
    void clear() { commands_.clear(); }

    void releaseHeld() override { clear(); }

private:
    std::vector<Command> commands_;
};

}  // namespace dorvo
