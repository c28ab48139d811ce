/*
 * Keeps the static `videoPlayer` on the component that was created last. One that ends clears it
 * only if it is still the one named there, so a successor isn't lost.
 */
#include "media/DorvoVideoPlayer.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

constinit Ref<DorvoVideoPlayer> DorvoVideoPlayer::videoPlayer;

void DorvoVideoPlayer::onCreated() {
    DorvoComponent::onCreated();
    videoPlayer = Ref<DorvoVideoPlayer>(this);
}

void DorvoVideoPlayer::onEnd() {
    if (videoPlayer.behind() == this) videoPlayer = nullptr;
    DorvoComponent::onEnd();
}

void DorvoVideoPlayer::describe(ClassOf<DorvoVideoPlayer>& it) {
    it.extends<DorvoComponent>();
    it.operation("onDestroyed", &DorvoVideoPlayer::onDestroyed);
    it.variable("videoPlayer", &DorvoVideoPlayer::videoPlayer);
}
DORVO_CLASS(DorvoVideoPlayer);

}  // namespace dorvo
