#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// Gives the canvas on its object, or all renderers below it, a fixed sorting order.
class UIDepth : public Component {
public:
    static void describe(ClassOf<UIDepth>& it);
    void onStart() override { reflash(); }

    /// Applies its fields.
    void reflash();

    std::int32_t order = 0;
    bool isUI = true;  // the canvas, which is added where there is none
};

}  // namespace dorvo
