#include "engine/drawing/Mesh.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void Mesh::setGeometry(VertexList geometry) {
    geometry_ = std::move(geometry);
    geometry_.changed();
}

void Mesh::describe(ClassOf<Mesh>& it) {
    it.extends<Asset>();
}
DORVO_CLASS(Mesh);

}  // namespace dorvo
