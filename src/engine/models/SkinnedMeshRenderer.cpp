/*
 * Bends a mesh by its bones and blend shapes when somebody asks for it. poseNow gathers all that
 * decides the form, and posed skins anew only if that or the mesh's version has changed; drawing
 * and baking both go through it. Bounds are estimated from the pose alone, without skinning.
 */
#include "engine/models/SkinnedMeshRenderer.h"

#include <glm/matrix.hpp>

#include "engine/object/Finite.h"

namespace dorvo {

std::int32_t SkinnedMeshRenderer::blendShapeIndex(const std::string& name) const {
    for (std::int32_t index = 0; hasBlendShape(index); ++index)
        if (sharedMesh->blendShapes()[index].name == name) return index;
    return -1;
}

bool SkinnedMeshRenderer::hasBlendShape(std::int32_t index) const {
    return sharedMesh && index >= 0 && index < std::ssize(sharedMesh->blendShapes());
}

float SkinnedMeshRenderer::blendShapeWeight(std::int32_t index) const {
    // The list can be shorter than the mesh's shapes, as it gets its size only when a weight is
    // set; what it lacks weighs 0.
    return hasBlendShape(index) && index < std::ssize(shapeWeights_) ? shapeWeights_[index] : 0;
}

void SkinnedMeshRenderer::setBlendShapeWeight(std::int32_t index, float weight) {
    if (!hasBlendShape(index)) return;
    // Fits the list to the current mesh: new entries start at 0, and those beyond its last shape
    // are dropped.
    shapeWeights_.resize(sharedMesh->blendShapes().size());
    shapeWeights_[index] = finite(weight, "weight");
}

// Needs a mesh; its callers check for that.
Pose SkinnedMeshRenderer::poseNow() const {
    Pose pose;
    const std::vector<Matrix>& bindPoses = sharedMesh->skin().bindPoses;
    const Matrix toOwn = glm::inverse(transform().localToWorld());
    pose.bones.assign(bindPoses.size(), Matrix(1));
    // Read from right to left: from the mesh into the bone's own space, out to the world, and back
    // into this object's space. An object that moves together with its bones thus keeps its pose,
    // up to rounding. Bind poses without a bone keep the identity.
    for (std::size_t i = 0; i < std::min(bindPoses.size(), bones.size()); ++i)
        if (bones[i]) pose.bones[i] = toOwn * bones[i]->localToWorld() * bindPoses[i];
    for (std::int32_t index = 0; hasBlendShape(index); ++index) pose.shapes.push_back(blendShapeWeight(index) / 100);
    if (quality != Quality::automatic) pose.bonesPerVertex = static_cast<int>(quality);
    return pose;
}

const Mesh& SkinnedMeshRenderer::posed() {
    Pose pose = poseNow();
    const std::uint64_t version = sharedMesh->geometry().version;
    // The pose is worked out on each call, which is cheap beside moving all vertices.
    if (posed_ && version == meshVersion_ && pose == pose_) return *posed_;
    if (!posed_) posed_ = dorvo::create<Mesh>();
    // The full copy is made only for another version. Otherwise the last result is reshaped in
    // place, and skin overwrites what the old pose left.
    if (std::exchange(meshVersion_, version) != version) posed_->copyGeometry(*sharedMesh);
    // Has to come before reshape, whose function reads pose_.
    pose_ = std::move(pose);
    posed_->reshape([this](VertexList& geometry) { skin(*sharedMesh, pose_, geometry); });
    return *posed_;
}

void SkinnedMeshRenderer::bake(Mesh& into) {
    if (sharedMesh)
        into.copyGeometry(posed());
    else if (into.vertexCount() > 0)
        into.setGeometry({});
}

std::vector<Renderer::Part> SkinnedMeshRenderer::parts(const Camera&) {
    return sharedMesh ? partsOf(posed()) : std::vector<Part>();
}

std::optional<BoundingSphere> SkinnedMeshRenderer::bounds() {
    if (!sharedMesh) return std::nullopt;
    // The sphere is in this object's space, like the pose, and goes to the world last.
    return boundsInPose(*sharedMesh, poseNow()).transformed(transform().localToWorld());
}

void SkinnedMeshRenderer::describe(ClassOf<SkinnedMeshRenderer>& it) {
    it.extends<Renderer>();
    it.field("sharedMesh", &SkinnedMeshRenderer::sharedMesh);
    it.field("bones", &SkinnedMeshRenderer::bones);
    it.field("rootBone", &SkinnedMeshRenderer::rootBone);
    it.field("quality", &SkinnedMeshRenderer::quality);
    it.field("updateWhenOffscreen", &SkinnedMeshRenderer::updateWhenOffscreen);
    // Gives access to the list itself, past the checks of setBlendShapeWeight, so its length may
    // not fit the mesh.
    it.field("blendShapeWeights", &SkinnedMeshRenderer::shapeWeights_);
    it.operation("GetBlendShapeIndex", &SkinnedMeshRenderer::blendShapeIndex);
    it.operation("GetBlendShapeWeight", &SkinnedMeshRenderer::blendShapeWeight);
    it.operation("SetBlendShapeWeight", &SkinnedMeshRenderer::setBlendShapeWeight);
    it.operation("BakeMesh", &SkinnedMeshRenderer::bake);
}
DORVO_CLASS(SkinnedMeshRenderer);

}  // namespace dorvo
