#pragma once

namespace dorvo {

/// A component that sizes its own rectangle, or sizes and places those of its children.
class LayoutController {
public:
    virtual ~LayoutController() = default;
    /// Axis 0 is the width. Widths come first, since heights may depend on them.
    virtual void layOut(int axis) = 0;
};

}  // namespace dorvo
