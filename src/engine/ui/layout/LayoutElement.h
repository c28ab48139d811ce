#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/layout/LayoutItem.h"

namespace dorvo {

/// Tells layouts another size than its object would ask for by itself. What is below 0 is left to the others.
class LayoutElement : public Component, public LayoutItem {
public:
    static void describe(ClassOf<LayoutElement>& it);

    /// Axis 0 is the width.
    WantedSize wantedSize(int axis) const override { return wanted_[axis]; }
    void setMinimumSize(int axis, float size) { set(wanted_[axis].minimum, size); }
    void setPreferredSize(int axis, float size) { set(wanted_[axis].preferred, size); }
    void setFlexibleSize(int axis, float size) { set(wanted_[axis].flexible, size); }
    int layoutPriority() const override { return 1; }

    /// Layouts leave its object where it is.
    bool isIgnored() const { return ignored_; }
    void setIgnored(bool ignored);

    void onEnabled() override;
    void onDisabled() override;

private:
    void set(float& place, float size);

    WantedSize wanted_[2];
    bool ignored_ = false;
};

}  // namespace dorvo
