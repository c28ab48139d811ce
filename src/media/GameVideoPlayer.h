#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

class DorvoImage;
class DorvoVideo;

/// The video panel. It gives the player on its child "video" the background on its child "bg".
class GameVideoPlayer : public DorvoBehaviour {
public:
    static void describe(ClassOf<GameVideoPlayer>& it);
    void onCreated() override;

    Ref<DorvoVideo> player;
    Ref<DorvoImage> backBg;
};

}  // namespace dorvo
