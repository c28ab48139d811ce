#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

/// Says that this build can play videos: the main scene holds one, and without it the scripts don't start.
class DorvoVideoPlayer : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoVideoPlayer>& it);
    void onCreated() override;

    static Ref<DorvoVideoPlayer> videoPlayer;

protected:
    void onEnd() override;
};

}  // namespace dorvo
