#pragma once
#include <array>
#include <optional>

#include "engine/object/Math.h"

namespace dorvo {

/// The form of any collider, in the world: a box with a radius around it. A box has no radius, the box of a capsule is
/// a line, that of a sphere a point.
struct Shape {
    Vector3 center{0};
    std::array<Vector3, 3> halves{};  // from the center to three sides of the box
    float radius = 0;

    /// No point of it is farther from its center.
    float reach() const;
    /// The point that lies farthest in a direction.
    Vector3 farthest(Vector3 direction) const;
    /// The point of its box, never on its surface, that is nearest to another.
    Vector3 innerPointNear(Vector3 point) const;
};

/// A triangle of a mesh. Both of its sides count.
struct Facet {
    std::array<Vector3, 3> corners;

    Vector3 farthest(Vector3 direction) const;
    Vector3 innerPointNear(Vector3 point) const;
};

/// How one shape lies in another. Moved by `depth` along `normal`, it only touches.
struct Overlap {
    Vector3 point, normal;
    float depth;
};
std::optional<Overlap> overlap(const Shape& shape, const Shape& other);
std::optional<Overlap> overlap(const Shape& shape, const Facet& other);

}  // namespace dorvo
