#pragma once
#include <optional>

#include "media/VolumeFade.h"
#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoLoader;
class ResLoadBundle;
class ResTempData;
class SoundClip;
class SoundSource;

/// The one component through which scripts play music, effects and voices; `DorvoLuaIO::addAudioSource` makes it.
///
/// It sends "onCompleteEvent" or "onErrorEvent" when a load is over, and "s_playEndEvent" one clip's length after each
/// start, also when it loops. A request with a `soundLevel` has its starts and stops told to the whole app.
class DorvoSound : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoSound>& it);

    /// Loads and plays. The sound that it has already only begins again if it is over, or if the request insists.
    /// The url is a web address, or a file in the cache folder; anything else names one of the game's resources.
    void load(const Ref<ResTempData>& request);
    /// A voice message, which is fetched once and then kept on the disk.
    void playRecord(const std::string& url, const std::string& sceneName);
    /// Drops clip and request; with `delLd` also the loaders.
    void unLoad(bool delLd);
    /// Empty once the registry has let go of the clip.
    std::string getURL() const;
    bool getSceneFlag() const;
    Ref<SoundClip> getAudioClip() const;

    void play(float delay);
    void pause();
    void unpause();
    void stop();
    /// Also while it loads.
    bool isPlaying() const;
    bool mute() const;
    void setMute(bool muted);
    float volume() const;
    void setVolume(float volume);
    double time() const;
    void setTime(double seconds);

    // Fades count frames.
    void fadeInOut(float volume, float seconds);
    /// Starts from silence.
    void loopToPlay(float seconds);
    /// Fades out, then stops.
    void loopToStop(float seconds);

    // The lips of the request's models.
    void PlayLip();
    void stopLip();

    void onUpdate() override;
    void onAppPause(bool paused) override;

    Ref<SoundSource> audioSc;
    Ref<DorvoLoader> loader;
    bool autoPlayAfterLoad = true, loadAsync = true;
    float playStartTime = 0;  // where in the clip each start begins
    bool _isLoading = false;
    bool isStop = false;      // or paused
    float startTime = 0;      // game time at which a load started it; 0 after a pause or a stop
    double pauseTime = 0;     // real time of the last pause
    float soundCurrTime = 0;  // `time`, as of this frame

    static inline bool dispatchAppEventEnabled = true;  // "s_playEndEvent" also goes to the whole app
    static inline bool s_flag3 = true, s_flag2 = true;  // the events of a load and of the end are made once
    static inline bool delLoader = false;               // each `unLoad` drops the loaders
    static inline bool flag4 = true;                    // the end of the sound stops the lips

protected:
    void onEnd() override;

private:
    using Listener = void (DorvoSound::*)(DorvoEvent&);
    void startLoader(Ref<DorvoLoader>& kept, const Ref<ResTempData>& request, Listener onDone, Listener onError);
    void loadLips();
    void onLoaded(DorvoEvent&);
    void onLoadError(DorvoEvent&);
    void onLipsLoaded(DorvoEvent&);
    void onLipsError(DorvoEvent&);
    void takeClip();
    Ref<SoundClip> recordedClip() const;

    Ref<SoundClip> clip() const;
    Ref<ResLoadBundle> entry() const;
    void holdClip();
    void startSource(float delay);
    void expectEnd(double seconds);
    void setEnd(double realTime);
    void checkEnd();
    void stepFades();
    void stepFadeOut();
    void stepFadeIn();
    void refreshName();
    Ref<DorvoEvent> event(Ref<DorvoEvent>& kept, const std::string& name, bool isReused = true);
    void tellApp(Ref<DorvoEvent>& kept, const std::string& name);

    Ref<DorvoLoader> lip_loader;
    Ref<DorvoEvent> completeEvt, playEndEvt, startPlayEvent, stopPlayEvent;
    std::string clipName, cache_sound;
    std::string url_;            // as it was asked for: the loader may rewrite that of the request
    std::string recordPath_;     // where a download is kept
    bool disPlayEndEvt = false;  // the end is still to be told,
    double soundEntIME = 0;      // at this real time
    bool isPaused_ = false;
    std::optional<double> awaySince_;  // real time from which on the app's own pause still has to move the end
    float loopToShowTime = 0, loopToHideTime = 0;  // the frames that the fade takes in all; 0 without one
    bool isFaded_ = false;  // a fade, and nobody else, has left its volume: the next start is as loud as asked for
    VolumeFade fade_;
};

}  // namespace dorvo
