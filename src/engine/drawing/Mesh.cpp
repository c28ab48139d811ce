#include "engine/drawing/Mesh.h"

#include <glm/geometric.hpp>

#include "engine/object/ClassOf.h"

namespace dorvo {

void Mesh::setGeometry(VertexList geometry) {
    geometry_ = std::move(geometry);
    geometry_.changed();
    Vector3 low = geometry_.vertices.empty() ? Vector3(0) : geometry_.vertices.front().position, high = low;
    for (const Vertex& vertex : geometry_.vertices)
        low = glm::min(low, vertex.position), high = glm::max(high, vertex.position);
    bounds_ = {(low + high) / 2.0f, glm::distance(low, high) / 2};
}

void Mesh::describe(ClassOf<Mesh>& it) {
    it.extends<Asset>();
}
DORVO_CLASS(Mesh);

}  // namespace dorvo
