#pragma once
#include "ui/widgets/lists/scrolling/DorvoScrollContainerBaseV.h"

namespace dorvo {

/// A grid that scrolls up and down.
class DorvoGridScroll : public DorvoScrollContainerBaseV {
public:
    static void describe(ClassOf<DorvoGridScroll>& it);
};

}  // namespace dorvo
