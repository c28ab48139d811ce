#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

/// Marks the place in a window where a model is shown.
class DorvoModelShowComp : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoModelShowComp>& it);
};

}  // namespace dorvo
