#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// Plays a video.
class DorvoVideo : public Component {
public:
    DorvoVideo() { log::notBuiltYet("DorvoVideo"); }
    static void describe(ClassOf<DorvoVideo>& it) { it.extends<Component>(); }
};

}  // namespace dorvo
