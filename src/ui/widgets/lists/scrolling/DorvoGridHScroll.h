#pragma once
#include "ui/widgets/lists/scrolling/DorvoScrollContainerBaseH.h"

namespace dorvo {

/// A grid that scrolls sideways.
class DorvoGridHScroll : public DorvoScrollContainerBaseH {
public:
    static void describe(ClassOf<DorvoGridHScroll>& it);
};

}  // namespace dorvo
