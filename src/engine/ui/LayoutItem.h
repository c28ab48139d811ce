#pragma once

namespace dorvo {

class SceneObject;

/// A component whose size a layout can ask for. Axis 0 is the width. An answer below 0 says nothing, and the next
/// component of the object is asked.
class LayoutItem {
public:
    virtual ~LayoutItem() = default;
    virtual float minimumSize(int axis) const { return -1; }
    virtual float preferredSize(int axis) const { return -1; }
    /// Its share of what is left over.
    virtual float flexibleSize(int axis) const { return -1; }
    /// Of several on one object the highest answers.
    virtual int layoutPriority() const { return 0; }
};

/// What an object wants of a layout, all its components considered.
struct WantedSize {
    float minimum = 0, preferred = 0, flexible = 0;
    static WantedSize of(const SceneObject& object, int axis);
};

}  // namespace dorvo
