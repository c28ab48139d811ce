#pragma once
#include "engine/drawing/Mesh.h"

namespace dorvo {

/// All that decides the form of a skinned mesh.
struct Pose {
    std::vector<glm::mat4> bones;  // for each bind pose: where it takes the mesh
    std::vector<float> shapes;     // for each blend shape: from 0 to 1
    int bonesPerVertex = 4;        // the strongest count
    bool operator==(const Pose&) const = default;
};

/// Writes the positions and normals of a mesh in a pose into a copy of its geometry. A vertex without any weight stays.
void skin(const Mesh& mesh, const Pose& pose, VertexList& posed);

/// Holds the mesh in that pose, and is known without moving a vertex.
BoundingSphere boundsInPose(const Mesh& mesh, const Pose& pose);

}  // namespace dorvo
