#pragma once
#include "ui/widgets/lists/scrolling/DorvoScrollContainerBaseV.h"

namespace dorvo {

/// One column that scrolls up and down.
class DorvoVBoxScroll : public DorvoScrollContainerBaseV {
public:
    static void describe(ClassOf<DorvoVBoxScroll>& it);

protected:
    void initView() override;
};

}  // namespace dorvo
