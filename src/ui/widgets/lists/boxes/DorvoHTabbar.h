#pragma once
#include "ui/widgets/lists/boxes/DorvoHBox.h"
#include "ui/widgets/lists/boxes/Tabbar.h"

namespace dorvo {

/// A row of tabs.
class DorvoHTabbar : public Tabbar<DorvoHBox> {
public:
    static void describe(ClassOf<DorvoHTabbar>& it);
};

}  // namespace dorvo
