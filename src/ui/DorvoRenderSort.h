#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// Gives the renderer on its object its place among those that are drawn in layers.
class DorvoRenderSort : public Component {
public:
    static void describe(ClassOf<DorvoRenderSort>& it);
    void onCreated() override { resetSort(); }
    void onStart() override { resetSort(); }

    /// Applies its fields. Unless the scripts have switched that off, the shared material moves by `order` too.
    void resetSort();

    std::string layerName;
    std::int32_t order = 0;
};

}  // namespace dorvo
