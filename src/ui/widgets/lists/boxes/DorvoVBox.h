#pragma once
#include "ui/widgets/lists/DorvoContainerComponent.h"

namespace dorvo {

/// Its own children show the entries, in one column of the grid layout on its object.
class DorvoVBox : public DorvoContainerComponent {
public:
    static void describe(ClassOf<DorvoVBox>& it);

protected:
    void setLayout() override;
    bool spreadsFirstList() const override { return false; }
};

}  // namespace dorvo
