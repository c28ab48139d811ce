#pragma once
#include "ui/widgets/lists/scrolling/DorvoScrollContainerBaseH.h"

namespace dorvo {

/// One row that scrolls sideways.
class DorvoHBoxScroll : public DorvoScrollContainerBaseH {
public:
    static void describe(ClassOf<DorvoHBoxScroll>& it);

protected:
    void initView() override;
};

}  // namespace dorvo
