#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// Does nothing. A scene that was made for an iPhone may carry it, and must still load.
class BrenloIOSSDK : public Component {
public:
    static void describe(ClassOf<BrenloIOSSDK>& it);
};

}  // namespace dorvo
