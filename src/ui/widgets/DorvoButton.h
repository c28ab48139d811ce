#pragma once
#include "engine/log/Log.h"
#include "ui/DorvoComponent.h"

namespace dorvo {

/// A button.
class DorvoButton : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoButton>& it) { it.extends<DorvoComponent>(); }

    void saveState() { log::notBuiltYet("DorvoButton::saveState"); }
    void recoverState() { log::notBuiltYet("DorvoButton::recoverState"); }
};

}  // namespace dorvo
