#pragma once
#include "ui/widgets/lists/scrolling/DorvoScrollContainerBase.h"

namespace dorvo {

/// Scrolls sideways, in columns of `viewportRow` entries. Its "top" is the right end.
class DorvoScrollContainerBaseH : public DorvoScrollContainerBase {
public:
    static void describe(ClassOf<DorvoScrollContainerBaseH>& it);
    DorvoScrollContainerBaseH() : DorvoScrollContainerBase(0) {}
};

}  // namespace dorvo
