/*
 * Computes the form of a mesh in a pose, on the processor. skin first adds the blend shapes to the
 * resting vertices and then moves each vertex by the weighted sum of its bones' matrices.
 * boundsInPose goes through the same two steps with a sphere instead of vertices. Both expect no
 * more shapes in the pose than the mesh has.
 */
#include "engine/models/Skinning.h"

#include <glm/geometric.hpp>

namespace dorvo {
namespace {

// Drops the weakest weight until no more than count are left. With 0.4, 0.3, 0.2, 0.1 and a count
// of 2, first 0.1 and then 0.2 goes. Among equals the later one goes first. The rest no longer add
// up to 1, which skin makes good by dividing by their sum.
BoneWeight strongest(BoneWeight weight, int count) {
    for (int left = 4; left > count; --left) {
        float* weakest = nullptr;
        for (float& one : weight.weights)
            if (one > 0 && (!weakest || one <= *weakest)) weakest = &one;
        if (std::ranges::count_if(weight.weights, [](float one) { return one > 0; }) > count) *weakest = 0;
    }
    return weight;
}

void blend(const Mesh& mesh, const Pose& pose, std::vector<Vertex>& vertices) {
    // Starts from the resting vertices each time, or the offsets would pile up from pose to pose.
    vertices = mesh.geometry().vertices;
    for (std::size_t shape = 0; shape < pose.shapes.size(); ++shape) {
        if (pose.shapes[shape] == 0) continue;
        const std::vector<Vector3>& offsets = mesh.blendShapes()[shape].offsets;
        for (std::size_t i = 0; i < std::min(offsets.size(), vertices.size()); ++i)
            vertices[i].position += offsets[i] * pose.shapes[shape];
    }
}

}  // namespace

void skin(const Mesh& mesh, const Pose& pose, VertexList& posed) {
    // Comes before the bones, since offsets are given for the mesh at rest.
    blend(mesh, pose, posed.vertices);
    const std::vector<BoneWeight>& weights = mesh.skin().weights;
    const VertexList& atRest = mesh.geometry();
    for (std::size_t i = 0; i < std::min(weights.size(), posed.vertices.size()); ++i) {
        const BoneWeight weight = pose.bonesPerVertex < 4 ? strongest(weights[i], pose.bonesPerVertex) : weights[i];
        glm::mat4 matrix(0);
        float sum = 0;
        for (int n = 0; n < 4; ++n) {
            // Written this way round, the test also skips a weight that is not a number. Bones
            // that the pose lacks don't count.
            if (!(weight.weights[n] > 0) || weight.bones[n] >= pose.bones.size()) continue;
            matrix += pose.bones[weight.bones[n]] * weight.weights[n];
            sum += weight.weights[n];
        }
        // No bone holds this vertex: it keeps its blended position, and dividing by 0 is avoided.
        if (sum == 0) continue;
        Vector3& position = posed.vertices[i].position;
        position = Vector3(matrix * Vector4(position, 1)) / sum;
        // Their lengths don't matter: shaders have to even them out behind the object's scale anyway.
        if (i < atRest.normals.size()) posed.normals[i] = matrix * Vector4(atRest.normals[i], 0);
        if (i < atRest.tangents.size())
            posed.tangents[i] = {Vector3(matrix * Vector4(Vector3(atRest.tangents[i]), 0)), atRest.tangents[i].w};
    }
}

// A vertex lies between the places to which its bones take it, so in any sphere that holds all of those.
BoundingSphere boundsInPose(const Mesh& mesh, const Pose& pose) {
    BoundingSphere atRest = mesh.bounds();
    for (std::size_t shape = 0; shape < pose.shapes.size(); ++shape) {
        if (pose.shapes[shape] == 0) continue;
        float farthest = 0;
        for (Vector3 offset : mesh.blendShapes()[shape].offsets) farthest = std::max(farthest, glm::length(offset));
        // Shapes may all push the same way, so their reaches add up: offsets of up to 0.2 at half
        // weight widen the radius by 0.1.
        atRest.radius += farthest * std::abs(pose.shapes[shape]);
    }
    // Begins with the resting sphere, for vertices without weights stay there. The center is kept
    // and only the radius grows: a bone that moves a sphere of radius 1 by 3 makes it 4.
    BoundingSphere all = atRest;
    for (const glm::mat4& bone : pose.bones) {
        BoundingSphere moved = atRest.transformed(bone);
        all.radius = std::max(all.radius, glm::distance(all.center, moved.center) + moved.radius);
    }
    return all;
}

}  // namespace dorvo
