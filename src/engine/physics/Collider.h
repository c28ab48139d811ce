#pragma once
#include <optional>

#include "engine/object/Finite.h"
#include "engine/physics/Shape.h"
#include "engine/scene/Ray.h"
#include "engine/scene/Transform.h"

namespace dorvo {

/// A shape that rays hit and others touch. It moves, turns and grows with its object.
class Collider : public Component {
public:
    static void describe(ClassOf<Collider>& it);

    /// Its middle, in its object's own coordinates.
    Vector3 center() const { return center_; }
    void setCenter(Vector3 center) { center_ = finite(center, "a center"); }

    struct Hit {
        float distance;
        Vector3 normal;
    };
    /// Where a ray whose direction has length 1 enters it. None when it misses or starts inside.
    virtual std::optional<Hit> cast(const Ray& ray) const = 0;
    /// As it stands in the world now; of a mesh, the box around it.
    virtual Shape shape() const = 0;
    /// False when it is only some triangles within its shape.
    virtual bool fillsShape() const { return true; }
    /// How a shape lies in it; among triangles, in the one where that is deepest.
    virtual std::optional<Overlap> overlapOf(const Shape& other) const { return overlap(other, shape()); }
    /// Whether it is on that object or below it.
    bool isPartOf(const Transform& whole) const { return &transform() == &whole || transform().isBelow(whole); }

    bool isTrigger = false;  // it stops nobody, and only tells who is in it

    void onEnabled() override;
    void onDisabled() override;

protected:
    static std::optional<Hit> castSphere(const Ray& ray, Vector3 center, float radius);
    /// Where rays and shapes are looked at in the collider's own coordinates. A scale of 0 along one axis leaves it
    /// without a thickness there, but with two sides.
    struct Frame {
        explicit Frame(const Matrix& toWorld);

        Matrix toOwn;
        Vector3 extent{1};  // 0 along an axis that is flattened
    };

private:
    Vector3 center_{0};
};

}  // namespace dorvo
