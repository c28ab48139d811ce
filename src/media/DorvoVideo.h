#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoImage;
class Task;

/// Shows a video over the whole game; scripts get it from the main component's `getVideo`.
///
/// Load type 10 has the phone's movie player play it, and sends "onCompleteEvent" when that has run to its end.
/// Elsewhere it ends two frames later, without a movie. Every other type only shows the background until it is stopped.
class DorvoVideo : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoVideo>& it);
    void onCreated() override;

    /// And plays.
    void load(const std::string& url, std::int32_t loadType);
    void play();
    /// No event follows.
    void stop();
    // These only say whether it counts as playing: the movie player doesn't hear of them.
    void pause();
    void resume();
    /// Hides all, unless it is the movie player's.
    void unload();

    std::string videoURL;
    bool isPlaying = false;
    bool isHandheld = false;  // the movie player has it
    Ref<DorvoImage> backBg;

    static Ref<DorvoVideo> video;       // the one that was made last
    static inline bool flag11 = false;  // a touch skips the video

protected:
    void onEnd() override;

private:
    static Routine playMovie(Ref<DorvoVideo> self);
    void playEnd();
    void stopMovie();
    void setShown(bool shown);
    void onStagePressed(DorvoEvent&);

    Ref<Task> playTask;
};

}  // namespace dorvo
