#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// A component that sizes its own rectangle, or sizes and places those of its children.
class LayoutController : public Component {
public:
    static void describe(ClassOf<LayoutController>& it);

    /// Does it for one axis. Axis 0 is the width; widths come first, since heights may depend on them.
    virtual void layOut(int axis) = 0;

    void onEnabled() override;
    void onDisabled() override;
};

}  // namespace dorvo
