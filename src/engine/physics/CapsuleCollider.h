#pragma once
#include "engine/physics/Collider.h"

namespace dorvo {

/// A cylinder with round ends, upright unless it says otherwise.
class CapsuleCollider : public Collider {
public:
    static void describe(ClassOf<CapsuleCollider>& it);

    float radius() const { return radius_; }
    void setRadius(float radius) { radius_ = finite(radius, "a radius"); }
    /// From end to end.
    float height() const { return height_; }
    void setHeight(float height) { height_ = finite(height, "a height"); }
    /// The axis that it lies along: 0 is x, 1 y, 2 z.
    std::int32_t direction() const { return direction_; }
    void setDirection(std::int32_t axis);
    std::optional<Hit> cast(const Ray& ray) const override;
    Shape shape() const override;

private:
    float radius_ = 0.5f, height_ = 2;
    std::int32_t direction_ = 1;
};

}  // namespace dorvo
