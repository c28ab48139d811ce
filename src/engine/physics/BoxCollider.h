/*
 * Declares a box collider, a unit cube until setSize changes it, which cast and shape measure from
 * its center.
 */
#pragma once
#include "engine/physics/Collider.h"

namespace dorvo {

class BoxCollider : public Collider {
public:
    static void describe(ClassOf<BoxCollider>& it);

    Vector3 size() const { return size_; }
    void setSize(Vector3 size) { size_ = finite(size, "a size"); }
    std::optional<Hit> cast(const Ray& ray) const override;
    Shape shape() const override;

private:
    // Full edge lengths, before the object's scale.
    Vector3 size_{1};
};

}  // namespace dorvo
