#pragma once

namespace dorvo {

class SceneObject;

/// What a layout should give. Below 0 says nothing.
struct WantedSize {
    float minimum = -1, preferred = -1;
    float flexible = -1;  // a share of what is left over
};

/// A component whose size a layout can ask for.
class LayoutItem {
public:
    virtual ~LayoutItem() = default;
    /// Axis 0 is the width.
    virtual WantedSize wantedSize(int axis) const = 0;
    /// Of several on one object the highest that says something is heard, and of equals the largest size.
    virtual int layoutPriority() const { return 0; }

    /// What an object wants, all its components considered; 0 where none says anything.
    static WantedSize sizeOf(const SceneObject& object, int axis);
};

}  // namespace dorvo
