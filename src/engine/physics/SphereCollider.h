#pragma once
#include "engine/physics/Collider.h"

namespace dorvo {

/// It stays a sphere whatever the scale: its largest part counts.
class SphereCollider : public Collider {
public:
    static void describe(ClassOf<SphereCollider>& it);

    float radius() const { return radius_; }
    void setRadius(float radius) { radius_ = finite(radius, "a radius"); }
    std::optional<Hit> cast(const Ray& ray) const override;
    Shape shape() const override;

private:
    float radius_ = 0.5f;
};

}  // namespace dorvo
