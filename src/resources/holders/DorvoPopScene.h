#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

/// Marks the root of a 3D scene inside a pop-up.
class DorvoPopScene : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoPopScene>& it);
};

}  // namespace dorvo
