#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

/// The class by which scripts find a tip that floats by. What it shows, and how it moves, is theirs.
class DorvoFloatTip : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoFloatTip>& it);
};

}  // namespace dorvo
