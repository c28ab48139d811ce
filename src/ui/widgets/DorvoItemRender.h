#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

/// One item of a list or grid.
class DorvoItemRender : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoItemRender>& it) { it.extends<DorvoComponent>(); }

    std::string itemRendererClassLua;  // the script class that has taken it over; empty until one has
};

}  // namespace dorvo
