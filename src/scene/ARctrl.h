#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// The view into augmented reality.
class ARctrl : public Component {
public:
    ARctrl() { log::notBuiltYet("ARctrl"); }
    static void describe(ClassOf<ARctrl>& it) { it.extends<Component>(); }

    bool FindSuc() {
        log::notBuiltYet("ARctrl::FindSuc");
        return false;
    }
};

}  // namespace dorvo
