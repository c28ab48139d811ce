#pragma once
#include "ui/widgets/lists/boxes/LabelledItem.h"

namespace dorvo {

/// One line of a menu.
class DorvoMenuItem : public LabelledItem {
public:
    static void describe(ClassOf<DorvoMenuItem>& it);
    void setValue(const Value& value) override;
};

}  // namespace dorvo
