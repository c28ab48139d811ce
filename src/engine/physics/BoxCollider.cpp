/*
 * Answers rays against a box and gives the box's place and half edges in the world. cast brings
 * the ray into the box's own coordinates through Collider's Frame, cuts it by three pairs of
 * parallel faces, and turns the face it enters by back into a world normal. Both methods read the
 * transform anew at each call, so nothing has to be refreshed when the object moves.
 */
#include "engine/physics/BoxCollider.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/matrix.hpp>

#include "engine/object/ClassOf.h"

namespace dorvo {

std::optional<Collider::Hit> BoxCollider::cast(const Ray& ray) const {
    // In the box's own coordinates distances along the ray stay what they are, because its direction is scaled too.
    const auto [toBox, extent] = Frame(transform().localToWorld());
    Vector3 origin = Vector3(toBox * Vector4(ray.origin, 1)) - center() * extent;
    Vector3 direction(toBox * Vector4(ray.direction, 0));
    float enter = -INFINITY, leave = INFINITY;
    int side = 0;
    for (int axis = 0; axis < 3; ++axis) {
        float half = std::abs(size_[axis] * extent[axis]) / 2;
        // A ray parallel to this pair of faces would divide by zero. It misses if it runs outside
        // them, and otherwise they set no limit.
        if (direction[axis] == 0) {
            if (std::abs(origin[axis]) > half) return std::nullopt;
            continue;
        }
        // With half 1, origin -3 and direction 2, near is (-1 + 3) / 2 = 1 and far is (1 + 3) / 2
        // = 2.
        float near = (std::copysign(half, -direction[axis]) - origin[axis]) / direction[axis];
        float far = (std::copysign(half, direction[axis]) - origin[axis]) / direction[axis];
        if (near > enter) enter = near, side = axis;
        leave = std::min(leave, far);
    }
    // The ray is inside from the last entry to the first exit. A negative enter means that it
    // starts inside or has passed, and the negated test turns down NaN as well.
    if (!(enter >= 0 && enter <= leave)) return std::nullopt;
    Vector3 normal(0);
    normal[side] = std::copysign(1.0f, -direction[side]);
    // Normals go back by the transposed inverse, or they would lean over under an uneven scale.
    return Hit{enter, glm::normalize(Vector3(glm::transpose(toBox) * Vector4(normal, 0)))};
}

Shape BoxCollider::shape() const {
    Shape shape{transform().toWorld(center())};
    // The matrix columns carry the scale: size 2 under scale 3 gives a half edge of 3.
    for (int axis = 0; axis < 3; ++axis)
        shape.halves[axis] = Vector3(transform().localToWorld()[axis]) * (size_[axis] / 2);
    return shape;
}

void BoxCollider::describe(ClassOf<BoxCollider>& it) {
    it.extends<Collider>();
    it.field("size", &BoxCollider::size, &BoxCollider::setSize);
}
DORVO_CLASS(BoxCollider);

}  // namespace dorvo
