#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/LayoutItem.h"

namespace dorvo {

/// Tells layouts another size than its object would ask for by itself. What is below 0 is left to the others.
class LayoutElement : public Component, public LayoutItem {
public:
    static void describe(ClassOf<LayoutElement>& it);

    /// Axis 0 is the width.
    void setMinimumSize(int axis, float size) { set(minimum_[axis], size); }
    void setPreferredSize(int axis, float size) { set(preferred_[axis], size); }
    void setFlexibleSize(int axis, float size) { set(flexible_[axis], size); }
    float minimumSize(int axis) const override { return minimum_[axis]; }
    float preferredSize(int axis) const override { return preferred_[axis]; }
    float flexibleSize(int axis) const override { return flexible_[axis]; }
    int layoutPriority() const override { return 1; }

    /// Layouts leave its object where it is.
    bool isIgnored() const { return ignored_; }
    void setIgnored(bool ignored);

private:
    static void set(float& place, float size);

    float minimum_[2] = {-1, -1}, preferred_[2] = {-1, -1}, flexible_[2] = {-1, -1};
    bool ignored_ = false;
};

}  // namespace dorvo
