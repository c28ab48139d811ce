#pragma once
#include "ui/widgets/lists/DorvoContainerComponent.h"

namespace dorvo {

/// Its own children show the entries, placed by the grid layout on its object.
class DorvoGrid : public DorvoContainerComponent {
public:
    static void describe(ClassOf<DorvoGrid>& it);
};

}  // namespace dorvo
