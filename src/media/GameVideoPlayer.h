#pragma once
#include "engine/log/Log.h"
#include "media/DorvoVideo.h"

namespace dorvo {

/// The video panel.
class GameVideoPlayer : public Component {
public:
    GameVideoPlayer() { log::notBuiltYet("GameVideoPlayer"); }
    static void describe(ClassOf<GameVideoPlayer>& it) { it.extends<Component>(); }

    Ref<DorvoVideo> player;
};

}  // namespace dorvo
