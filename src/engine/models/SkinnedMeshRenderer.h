#pragma once
#include "engine/drawing/renderers/Renderer.h"
#include "engine/models/Skinning.h"

namespace dorvo {

/// Shows a mesh that bones and blend shapes bend. It is skinned once for each pose, and only when somebody looks: all
/// cameras and bakes share the result.
class SkinnedMeshRenderer : public Renderer {
public:
    static void describe(ClassOf<SkinnedMeshRenderer>& it);

    /// How many bones move one vertex at most.
    enum class Quality { automatic = 0, oneBone = 1, twoBones = 2, fourBones = 4 };

    Ref<Mesh> sharedMesh;
    /// One for each bind pose of the mesh. What hangs on one that is none stays as it is in the mesh.
    std::vector<Ref<Transform>> bones;
    Quality quality = Quality::automatic;
    /// Only remembered: its bounds follow all of its bones, seen or not.
    Ref<Transform> rootBone;
    bool updateWhenOffscreen = false;

    /// -1 when the mesh has none of that name.
    std::int32_t blendShapeIndex(const std::string& name) const;
    // From 0 to 100. A shape that the mesh lacks weighs 0 and stays so.
    float blendShapeWeight(std::int32_t index) const;
    void setBlendShapeWeight(std::int32_t index, float weight);

    /// Its mesh as it stands now, in the coordinates of its object.
    void bake(Mesh& into);

    std::vector<Part> parts(const Camera& camera) override;
    std::optional<BoundingSphere> bounds() override;

private:
    bool hasBlendShape(std::int32_t index) const;
    Pose poseNow() const;
    const Mesh& posed();

    std::vector<float> shapeWeights_;
    Ref<Mesh> posed_;
    Pose pose_;                      // in which that stands
    std::uint64_t meshVersion_ = 0;  // of which it was made
};

}  // namespace dorvo
