#pragma once
#include "ui/widgets/lists/scrolling/DorvoScrollContainerBase.h"

namespace dorvo {

/// Scrolls up and down, in rows of `viewportCol` entries.
class DorvoScrollContainerBaseV : public DorvoScrollContainerBase {
public:
    static void describe(ClassOf<DorvoScrollContainerBaseV>& it);
    DorvoScrollContainerBaseV() : DorvoScrollContainerBase(1) {}
};

}  // namespace dorvo
