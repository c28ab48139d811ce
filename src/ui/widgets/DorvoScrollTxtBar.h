#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

/// The scroll bar beside a text.
class DorvoScrollTxtBar : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoScrollTxtBar>& it) { it.extends<DorvoComponent>(); }
};

}  // namespace dorvo
