#pragma once
#include "ui/widgets/lists/boxes/DorvoVBox.h"
#include "ui/widgets/lists/boxes/Tabbar.h"

namespace dorvo {

/// A column of tabs.
class DorvoVTabbar : public Tabbar<DorvoVBox> {
public:
    static void describe(ClassOf<DorvoVTabbar>& it);
};

}  // namespace dorvo
