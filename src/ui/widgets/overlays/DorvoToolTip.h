#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

/// The class by which scripts find a tooltip. What it shows, and when, is theirs.
class DorvoToolTip : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoToolTip>& it);
};

}  // namespace dorvo
