#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

/// The touch layer, which lies above the whole interface and is seen through the same camera.
class DorvoTouchUI : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoTouchUI>& it) { it.extends<DorvoBehaviour>(); }
    void onCreated() override;
};

}  // namespace dorvo
