#pragma once
#include "ui/widgets/lists/DorvoContainerComponent.h"

namespace dorvo {

/// Its own children show the entries, in one row of the grid layout on its object.
class DorvoHBox : public DorvoContainerComponent {
public:
    static void describe(ClassOf<DorvoHBox>& it);

protected:
    void setLayout() override;
};

}  // namespace dorvo
