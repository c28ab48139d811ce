#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

/// Fades its graphics as one and clips what lies outside its rectangle.
class DorvoPanel : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoPanel>& it) { it.extends<DorvoComponent>(); }
};

}  // namespace dorvo
