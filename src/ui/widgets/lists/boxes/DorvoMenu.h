#pragma once
#include "ui/widgets/lists/boxes/DorvoVBox.h"

namespace dorvo {

/// A column of labelled items.
class DorvoMenu : public DorvoVBox {
public:
    static void describe(ClassOf<DorvoMenu>& it);

protected:
    const ClassInfo& itemRendererClass() const override;
};

}  // namespace dorvo
