#pragma once
#include "engine/log/Log.h"
#include "ui/DorvoComponent.h"

namespace dorvo {

/// A text.
class DorvoText : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoText>& it) { it.extends<DorvoComponent>(); }

    void setTextFromQueue() { log::notBuiltYet("DorvoText::setTextFromQueue"); }
};

}  // namespace dorvo
