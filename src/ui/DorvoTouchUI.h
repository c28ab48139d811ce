#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// Shows where the screen is touched.
class DorvoTouchUI : public Component {
public:
    static void describe(ClassOf<DorvoTouchUI>& it) { it.extends<Component>(); }
};

}  // namespace dorvo
