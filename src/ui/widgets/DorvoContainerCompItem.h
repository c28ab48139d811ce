#pragma once
#include "engine/log/Log.h"

namespace dorvo {

/// What the containers keep.
class DorvoContainerCompItem {
public:
    static void removeAllByScene() { log::notBuiltYet("DorvoContainerCompItem::removeAllByScene"); }
};

}  // namespace dorvo
