/*
 * Plays one video at a time. `load` notes the address and the mode and goes on to `play`, which
 * shows the background and, for the movie player, starts `playMovie` as a task. That task ends in
 * `playEnd`, which hides all and sends the complete event. `isPlaying` decides whether an end
 * still counts, and `playTask` is dropped before each start and at each stop, so that an old task
 * can't report for a new video.
 */
#include "media/DorvoVideo.h"

#include <utility>

#include "core/DorvoEventEnum.h"
#include "core/Task.h"
#include "engine/log/Secrets.h"
#include "engine/object/ClassOf.h"
#include "engine/platform/Platform.h"
#include "engine/platform/services/MoviePlayer.h"
#include "ui/widgets/images/DorvoImage.h"

namespace dorvo {
namespace {

constexpr std::int32_t fullScreenMovie = 10;

}  // namespace

constinit Ref<DorvoVideo> DorvoVideo::video;

void DorvoVideo::onCreated() {
    DorvoComponent::onCreated();
    video = Ref<DorvoVideo>(this);
    // Hidden until something plays; if `isPlaying` was set before this runs, the object stays
    // visible.
    sceneObject().setActive(isPlaying);
    trace("DorvoVideo awake");
    listenerAppEvent(DorvoEventEnum::stageLeftMouseDownEvent, {this, &DorvoVideo::onStagePressed}, "DorvoVideo");
}

void DorvoVideo::load(const std::string& url, std::int32_t loadType) {
    videoURL = url;
    trace("video load", secrets::address(url), loadType);
    // This must be settled before `play`, which starts a task only when it is true.
    isHandheld = loadType == fullScreenMovie;
    play();
}

void DorvoVideo::play() {
    stopMovie();  // the end of the one before isn't the end of this one
    isPlaying = true;
    trace("playVideo2", secrets::address(videoURL));
    if (isHandheld) playTask = create<Task>(playMovie(Ref<DorvoVideo>(this)), true);
    if (backBg) backBg->setAlpha(1);
    setShown(true);
}

// Static, with a counted reference to the component, so that the component lasts as long as the
// routine that waits for it.
Routine DorvoVideo::playMovie(Ref<DorvoVideo> self) {
    if (Platform::isPhone()) {
        trace(flag11 ? "1" : "2");
        auto controls = flag11 ? MoviePlayer::Controls::cancelOnTouch : MoviePlayer::Controls::hidden;
        MoviePlayer::current().play(self->videoURL, Color{0, 0, 0, 1}, controls);
    }
    co_await nextFrame();
    // Gives up its own task first, so that the `stop` inside `playEnd` finds none left.
    self->stopMovie();
    self->playEnd();
}

void DorvoVideo::playEnd() {
    trace("playEnd1");
    // After a `pause` the end passes without an event, and the background stays.
    if (!isPlaying) return;
    trace("playEnd2");
    stop();
    sendEvent(DorvoEventEnum::onCompleteEvent);
}

void DorvoVideo::stop() {
    stopMovie();
    isPlaying = false;
    trace("stopvideo", secrets::address(videoURL));
    if (isHandheld) MoviePlayer::current().stopActivityIndicator();
    setShown(false);
}

void DorvoVideo::stopMovie() {
    // The member is emptied before the task is stopped, so a second call finds nothing to do.
    if (Ref<Task> task = std::exchange(playTask, nullptr)) task->Stop();
}

void DorvoVideo::pause() {
    isPlaying = false;
    trace("pausevideo", secrets::address(videoURL));
}

void DorvoVideo::resume() {
    isPlaying = true;
    trace("resumevideo", secrets::address(videoURL));
}

void DorvoVideo::unload() {
    if (!isHandheld) setShown(false);
}

/// Without the render queue: the background must stand before the movie player holds the game.
void DorvoVideo::setShown(bool shown) {
    // The owner can be gone when `onEnd` comes through here.
    if (Ref<SceneObject> object = owner()) object->setActive(shown);
    if (backBg) shown ? backBg->forceShow() : backBg->forceHide();
}

void DorvoVideo::onStagePressed(DorvoEvent&) {
    if (isPlaying && flag11) stop();
}

void DorvoVideo::onEnd() {
    stop();
    // A player made later may have taken the place already, and must keep it.
    if (video.behind() == this) video = nullptr;
    DorvoComponent::onEnd();
}

void DorvoVideo::describe(ClassOf<DorvoVideo>& it) {
    it.extends<DorvoComponent>();
    it.operation("load", &DorvoVideo::load);
    it.operation("play", &DorvoVideo::play);
    it.operation("stop", &DorvoVideo::stop);
    it.operation("pause", &DorvoVideo::pause);
    it.operation("resume", &DorvoVideo::resume);
    it.operation("unload", &DorvoVideo::unload);
    // Scripts still use these, which the movie player has no use for.
    for (const char* name : {"setMediaPlayer", "initArg", "loop", "SetVolume", "mute"})
        it.operation(name, +[](DorvoVideo&, Arguments) {});
    it.property("videoURL", &DorvoVideo::videoURL);
    it.property("isPlaying", &DorvoVideo::isPlaying);
    it.property("isHandheld", &DorvoVideo::isHandheld);
    it.property("backBg", &DorvoVideo::backBg);
    it.variable("video", &video);
    it.variable("flag11", &flag11);
    it.holds(&DorvoVideo::playTask);
}
DORVO_CLASS(DorvoVideo);

}  // namespace dorvo
