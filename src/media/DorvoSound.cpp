/*
 * Loads a sound, plays it on an audio source and tells listeners and the app when it starts, stops
 * and ends. load keeps a copy of the request in resData and starts the loaders; onLoaded puts the
 * clip on audioSc and may start it, and from then on onUpdate watches for the end and moves the
 * fades. Lip movements load separately and begin once both they and the clip are there. The end is
 * reckoned in real time in soundEntIME, which pausing, the app's absence and fades all shift.
 * unLoad has to run before another request is taken, since stopping still needs the old one.
 */
#include "media/DorvoSound.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/CacheFolder.h"
#include "config/DorvoEngConfig.h"
#include "engine/files/Files.h"
#include "engine/log/Secrets.h"
#include "engine/object/Finite.h"
#include "engine/object/Text.h"
#include "engine/platform/Platform.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundSource.h"
#include "engine/time/Clock.h"
#include "media/lips/LipPlayer.h"
#include "resources/DorvoLoader.h"
#include "resources/EngObjectEnum.h"
#include "resources/ResLoadScene.h"
#include "resources/ResManager.h"
#include "resources/ResTempData.h"
#include "scene/models/ModelInfoEditor.h"

namespace dorvo {
namespace {

// 32 << 20 is 33,554,432 bytes. A larger recording isn't read into memory at all.
constexpr std::int64_t largestRecord = 32 << 20;

// Fades count in frames: at a target of 30 frames a second, half a second is 15 frames. If the
// game runs slower than its target, a fade takes longer.
float framesOf(float seconds) { return static_cast<float>(DorvoEngConfig::targetFrameRate) * seconds; }

/// The model keeps what is found.
Ref<LipPlayer> findLipPlayer(ModelInfoEditor& model) {
    // The search runs only while the model has no player. If its body has none either, the next
    // call looks again.
    if (Ref<Transform> body = model.lip ? nullptr : model.transform().find("body"))
        model.lip = Ref<LipPlayer>(body->sceneObject().get<LipPlayer>());
    return as<LipPlayer>(model.lip);
}

}  // namespace

// Loading -------------------------------------------------------------------------------------------------------------

void DorvoSound::load(const Ref<ResTempData>& request) {
    _isLoading = false;
    // An empty address means silence, and here the loaders go as well.
    if (request->url.empty()) return unLoad(true);
    std::string url = StringUtils::remove2Line(request->url);
    if (ToolUtils::isPC() && std::exchange(cache_sound, url) == url) trace("load mult sound", secrets::address(url));
    // The same sound with its clip still there: it plays on untouched, or starts again without a
    // download if its resource is still complete. The other settings of the new request, such as
    // its volume, aren't taken over then.
    if (resData && url_ == url && clip()) {
        if (!request->forcePlayFromStart && audioSc->isPlaying()) return;
        if (loader && ResManager::checkLoadComplete(loader->resData(), false)) return play(0);
    }
    unLoad(false);
    // Has to follow unLoad, which clears both this flag and resData.
    _isLoading = true;
    // A copy, because the address, type and loading mode are changed below and the caller's
    // request must stay as it is.
    resData = request->createCopyData();
    resData->url = url_ = url;
    recordPath_ = request->clientURL;
    resData->type = EngObjectEnum::AudioClip_t;
    resData->async = loadAsync;
    resData->userResourcesLoad = true;
    // Lips and sound may arrive in either order. PlayLip does nothing while one of them is
    // missing, and the arrival of either can call it.
    loadLips();
    startLoader(loader, resData, &DorvoSound::onLoaded, &DorvoSound::onLoadError);
}

void DorvoSound::playRecord(const std::string& url, const std::string& sceneName) {
    if (resData && url_ == StringUtils::remove2Line(url)) return;
    // The address comes from another player, and a backslash would lead out of the folder.
    std::string name = text::replace(StringUtils::getNameByURL(url), "\\", "_");
    std::string path = CacheFolder::path + "/img/audio/" + name + ".amr";
    Ref<ResTempData> request = create<ResTempData>();
    request->scene = sceneName;
    // A file of 9 bytes or fewer doesn't count as a recording: it is removed and fetched again.
    if (Files::isFile(path) && Files::size(path) > 9) {
        request->url = path;
    } else {
        Files::remove(path);
        request->url = url;
        // load keeps this as recordPath_, where recordedClip looks for the download. For a file
        // already on disk it stays empty, and the address itself is the path.
        request->clientURL = path;
    }
    load(request);
}

void DorvoSound::startLoader(Ref<DorvoLoader>& kept, const Ref<ResTempData>& request, Listener onDone,
                             Listener onError) {
    // A loader that is still good is used again with the listeners it has. They are added only on
    // creation, or each further load would call the handlers once more.
    if (kept && !kept->isDispose) {
        kept->unload2();
    } else {
        kept = create<DorvoLoader>();
        kept->addEventListener("onErrorEvent", DorvoEvent::EventCallback(this, onError));
        kept->addEventListener("onCompleteEvent", DorvoEvent::EventCallback(this, onDone));
    }
    kept->load(request);
}

void DorvoSound::onLoaded(DorvoEvent&) {
    if (!resData) return;  // unloaded meanwhile
    // Cleared before anyone is told, so that isPlaying no longer answers for the loading when
    // listeners ask.
    _isLoading = false;
    if (audioSc)
        takeClip();
    else
        LogWarning("sound no audio", secrets::address(url_));
    // This goes out even if no clip was found, so a listener can't take the event as proof of a
    // sound.
    dispatchEvent(event(completeEvt, "onCompleteEvent", s_flag3));
}

/// Loaders only fetch what is called ".amr", and take nothing out of it. Its content says what it is, not its name.
Ref<SoundClip> DorvoSound::recordedClip() const {
    // A fresh download lies at recordPath_. A recording that was on disk before has its path in
    // url_.
    const std::string& path = recordPath_.empty() ? url_ : recordPath_;
    if (!path.ends_with(".amr") || !Files::isFile(path) || Files::size(path) > largestRecord) return nullptr;
    Ref<SoundClip> recorded = SoundClip::load(StringUtils::getNameByURL(path), Files::read(path));
    // Only a download is removed. A file that was named directly as the address is left alone.
    if (!recorded && !recordPath_.empty()) Files::remove(path);  // or it would never be fetched again
    return recorded;
}

void DorvoSound::takeClip() {
    // What the loader has comes first, and the recording on disk is tried only without it.
    Ref<SoundClip> loaded = loader ? loader->getAudio() : nullptr;
    audioSc->setClip(loaded ? loaded : recordedClip());
    if (!clip() && !isStop) LogWarning("not find audio", secrets::address(url_));
    if (!clip()) return;
    clipName = clip()->name();
    // Also when it was stopped meanwhile: it may be played later.
    audioSc->setLoops(resData->soundLoop);
    setVolume(resData->volume);
    // unLoad cleared isStop when loading began, so if it is set now, somebody stopped or paused
    // the sound since. The clip is then kept ready but not started.
    if (!isStop) {
        audioSc->setEnabled(true);
        // A clip of 12 seconds with a playStartTime of 2 is expected to end in 10.
        expectEnd(clip()->length() - playStartTime);
        startTime = static_cast<float>(Clock::time());
    }
    refreshName();
    if (isStop || !autoPlayAfterLoad) return;
    startSource(0);
    PlayLip();
    tellApp(startPlayEvent, "startPlayEvent");
}

void DorvoSound::onLoadError(DorvoEvent&) {
    _isLoading = false;
    startTime = 0;
    url_.clear();  // a voice message that didn't come may be asked for again
    sendEvent("onErrorEvent");
}

void DorvoSound::unLoad(bool delLd) {
    // Cleared before stop(), which would otherwise mark the volume as faded. The next clip sets
    // its own volume anyway.
    loopToShowTime = loopToHideTime = 0;
    fade_.cancel();
    // stop() needs resData for the lips and for the app event, so it comes before the request is
    // let go.
    stop();
    // stop() has just set isStop. Left that way, it would keep the next clip from starting by
    // itself.
    _isLoading = isStop = false;
    resData = nullptr;
    for (Ref<DorvoLoader>* one : {&loader, &lip_loader}) {
        // Without either flag the loaders stay, for startLoader to use again.
        if (!*one || !(delLd || delLoader)) continue;
        (*one)->removeAllEventListener();
        // The listeners are already gone and the field is emptied first, so unloading can't call
        // back into this sound or find the loader still in place.
        std::exchange(*one, nullptr)->unload();
    }
    if (Platform::isEditor() && owner()) setName("null");
    if (audioSc) audioSc->setClip(nullptr);
}

void DorvoSound::onEnd() {
    if (audioSc) audioSc->setClip(nullptr);
    audioSc = nullptr;
    DorvoComponent::onEnd();
}

/// The loader knows under which name the registry has the clip: a phone's resources have lost their endings.
Ref<ResLoadBundle> DorvoSound::entry() const { return loader ? ResLoadScene::getResLoad(loader->resData()) : nullptr; }

void DorvoSound::holdClip() {
    if (const Ref<ResLoadBundle> held = entry()) held->addResRef(loader->resData());
}

std::string DorvoSound::getURL() const { return resData && entry() ? resData->url : ""; }
bool DorvoSound::getSceneFlag() const { return resData && resData->sceneSound; }
Ref<SoundClip> DorvoSound::getAudioClip() const {
    // A recording never comes from the loader, so for one the clip on the source is the answer.
    Ref<SoundClip> loaded = loader ? loader->getAudio() : nullptr;
    return loaded ? loaded : clip();
}
Ref<SoundClip> DorvoSound::clip() const { return audioSc ? audioSc->clip() : nullptr; }

// Lips ----------------------------------------------------------------------------------------------------------------

void DorvoSound::loadLips() {
    // This stands before the test for an address, so that a sound without lips also gets rid of
    // those still loading for the last one.
    if (lip_loader && !lip_loader->isDispose) lip_loader->unload2();  // those of the sound before
    if (resData->url2.empty()) return;
    Ref<ResTempData> lip_resData = create<ResTempData>();
    lip_resData->url = StringUtils::remove2Line(resData->url2);
    lip_resData->type = EngObjectEnum::TextAsset_t;
    lip_resData->async = loadAsync;
    lip_resData->scene = resData->scene;
    startLoader(lip_loader, lip_resData, &DorvoSound::onLipsLoaded, &DorvoSound::onLipsError);
}

void DorvoSound::onLipsLoaded(DorvoEvent&) {
    // The field is emptied, so after a finished load the next lips get a new loader. startLoader
    // reuses only one that didn't get this far.
    Ref<DorvoLoader> done = std::exchange(lip_loader, nullptr);
    if (resData) resData->lip_s = done->getText();
    done->disposeAndDelCache(true);
    PlayLip();
}

void DorvoSound::onLipsError(DorvoEvent&) {
    if (resData) DorvoDebug::loadLog("sound load error", secrets::address(resData->url2));
}

void DorvoSound::PlayLip() {
    // Needs the request, the lip data and the clip. A call that comes too early returns here, and
    // the arrival of the missing part brings another.
    if (!resData || !resData->lip_s || !clip()) return;
    for (const Ref<Object>& target : resData->targets) {
        Ref<ModelInfoEditor> model = as<ModelInfoEditor>(target);
        Ref<LipPlayer> player = model ? findLipPlayer(*model) : nullptr;
        if (!player) continue;
        player->audioSource = audioSc;
        player->setEnabled(true);
        // The threshold is shared by all lip players, so the sound that started last sets it for
        // the others too. A value of 0 or less stands for the usual one.
        LipPlayer::minThreshold = resData->lip_minThresold > 0 ? resData->lip_minThresold : LipPlayer::usualThreshold;
        player->Play(*resData->lip_s, clip(), 0);
    }
}

void DorvoSound::stopLip() {
    if (!resData) return;
    for (const Ref<Object>& target : resData->targets) {
        Ref<ModelInfoEditor> model = as<ModelInfoEditor>(target);
        // Takes only a player that the model already has. One that was never found can't have been
        // started by PlayLip.
        Ref<LipPlayer> player = model ? as<LipPlayer>(model->lip) : nullptr;
        if (!player) continue;
        player->Stop();
        player->setEnabled(false);
    }
}

// Playing -------------------------------------------------------------------------------------------------------------

void DorvoSound::startSource(float delay) {
    isStop = isPaused_ = false;
    // An interrupted fade has left the volume somewhere in between, so the requested one is
    // restored. loopToPlay avoids this by setting the volume itself just before.
    if (isFaded_ && resData) setVolume(resData->volume);
    audioSc->setEnabled(true);
    // A start beyond the end, such as 5 seconds into a clip of 4, is ignored.
    if (clip()->length() > playStartTime) audioSc->setTime(playStartTime);
    audioSc->play(delay);
    refreshName();
}

void DorvoSound::expectEnd(double seconds) {
    disPlayEndEvt = true;
    setEnd(Clock::realTime() + seconds);
}

void DorvoSound::setEnd(double realTime) {
    soundEntIME = realTime;
    // The new end already reckons from now. If the app is away, its absence is counted from here
    // too, or the time before would be added as well: away since 100, end set at 130 to 140, back
    // at 150, makes 160 and not 190.
    if (awaySince_) awaySince_ = Clock::realTime();
}

void DorvoSound::play(float delay) {
    // Cleared even without a clip: a play() during loading takes back an earlier stop, and
    // takeClip may then start the sound.
    isStop = false;
    if (!clip()) return;
    holdClip();
    // A clip of 8 seconds, delayed by 1 and started at 2, is expected to end in 7.
    expectEnd(clip()->length() + finite(delay, "delay") - playStartTime);
    startSource(delay);
    tellApp(startPlayEvent, "startPlayEvent");
}

void DorvoSound::pause() {
    // Only the first call notes the time. A second pause, or one after stop(), leaves it and
    // isPaused_ as they are.
    if (!std::exchange(isStop, true)) {
        pauseTime = Clock::realTime();
        isPaused_ = true;
    }
    if (audioSc) audioSc->pause();
    startTime = 0;
    refreshName();
}

void DorvoSound::unpause() {
    isStop = false;
    if (audioSc) audioSc->resume();
    // The end moves by the length of the pause: due at 50, paused at 40 and resumed at 65, it
    // becomes 75.
    if (std::exchange(isPaused_, false)) setEnd(soundEntIME + Clock::realTime() - pauseTime);
    refreshName();
}

/// The sound waits with the app. Others who hear of this may pause it and start it too, before or after.
void DorvoSound::onAppPause(bool paused) {
    // On return the end moves by the time away, unless the sound is paused. In that case unpause()
    // adds the whole pause, which already includes the absence.
    if (paused)
        awaySince_ = Clock::realTime();
    else if (std::optional<double> since = std::exchange(awaySince_, {}); since && !isPaused_)
        soundEntIME += Clock::realTime() - *since;
}

void DorvoSound::stop() {
    // Remembers that a running fade was cut off, so that startSource can bring back the requested
    // volume.
    isFaded_ |= loopToShowTime > 0 || loopToHideTime > 0;
    loopToShowTime = loopToHideTime = 0;
    // A sound that is stopped sends no end event, only the stop event below.
    disPlayEndEvt = false;
    isStop = true;
    isPaused_ = false;
    startTime = 0;
    if (!audioSc) return;
    audioSc->stop();
    stopLip();
    audioSc->setTime(0);
    audioSc->setEnabled(false);
    refreshName();
    tellApp(stopPlayEvent, "stopPlayEvent");
}

bool DorvoSound::isPlaying() const {
    // A sound that is still loading counts as playing.
    if (_isLoading || !clip()) return _isLoading;
    // takeClip sets startTime, while pause, stop and a load error reset it. A sound started by
    // play() alone relies on the source's own answer.
    return (startTime > 0 && Clock::time() - startTime < clip()->length()) || audioSc->isPlaying();
}

// The accessors from here to setTime go straight to the source, so they may be used only while
// audioSc is set.
bool DorvoSound::mute() const { return audioSc->isMuted(); }
void DorvoSound::setMute(bool muted) { audioSc->setMuted(muted); }
float DorvoSound::volume() const { return audioSc->volume(); }
void DorvoSound::setVolume(float volume) {
    audioSc->setVolume(volume);
    // A volume set on purpose is not the remains of a fade. The fades come through here as well,
    // which is why stop() sets the mark only when one is cut short.
    isFaded_ = false;
}
double DorvoSound::time() const { return audioSc->time(); }
void DorvoSound::setTime(double seconds) { audioSc->setTime(seconds); }

void DorvoSound::onUpdate() {
    if (isStop) return;
    checkEnd();
    stepFades();
    if (clip()) soundCurrTime = static_cast<float>(time());
}

void DorvoSound::checkEnd() {
    // disPlayEndEvt is set by expectEnd and cleared below, so each expected end is told once.
    if (!audioSc || !resData || !disPlayEndEvt || Clock::realTime() <= soundEntIME) return;
    if (flag4) stopLip();
    disPlayEndEvt = false;
    // A looping clip reports the end of its first round and plays on, so its source isn't switched
    // off.
    if (clip() && !audioSc->loops()) {
        audioSc->setEnabled(false);
        audioSc->setTime(0);
        refreshName();
    }
    Ref<DorvoEvent> end = event(playEndEvt, "s_playEndEvent", s_flag2);
    end->data = resData;
    dispatchEvent(end);
    // A listener may have unloaded the sound or ended the component just now, so both are tested
    // again.
    if (!audioSc || !resData || !dispatchAppEventEnabled) return;
    // The same event object goes on to the app with other contents: the address in place of the
    // request. A listener that keeps the event will see them change.
    end->data = getURL();
    end->data2 = resData->assetId;
    sendAppEvent(end);
}

// Fades ---------------------------------------------------------------------------------------------------------------

void DorvoSound::fadeInOut(float volume, float seconds) {
    if (audioSc) fade_.start(*audioSc, volume, seconds);
}

// A fade without a length takes one frame, or it would leave the sound silent, or playing, for good.
void DorvoSound::loopToPlay(float seconds) {
    loopToHideTime = 0;
    if (loopToShowTime > 0 || !clip()) return;
    // At 60 frames a second, 2 seconds make 120 frames, and 0 seconds make 1.
    loopToShowTime = std::max(1.0f, framesOf(seconds));
    // Must come before startSource: it clears the mark of an earlier fade, which would otherwise
    // bring the sound in at full volume.
    setVolume(0);
    holdClip();
    expectEnd(clip()->length());
    startSource(0);
    PlayLip();
    tellApp(startPlayEvent, "startPlayEvent");
}

void DorvoSound::loopToStop(float seconds) {
    loopToShowTime = 0;
    if (loopToHideTime > 0) return;
    loopToHideTime = std::max(1.0f, framesOf(seconds));
    // From now on the end is expected when the fade is over, not when the clip is.
    expectEnd(finite(seconds, "the time"));
    if (resData) trace("sound loopToStop", secrets::address(resData->resId()), seconds);
}

void DorvoSound::stepFades() {
    // Without a clip there is nothing to fade, and a leftover count would make loopToPlay refuse
    // the next fade.
    if (resData && !clip()) loopToShowTime = loopToHideTime = 0;
    if (resData && loopToHideTime > 0) stepFadeOut();
    if (resData && loopToShowTime > 0) stepFadeIn();
    if (audioSc) fade_.step(*audioSc);
}

void DorvoSound::stepFadeOut() {
    // The stop comes one update after silence: from volume 1 over 4 frames the steps are 0.75,
    // 0.5, 0.25 and 0, and the fifth update stops the sound.
    if (volume() <= 0) return stop();
    const float loopToHideStep = resData->volume / loopToHideTime;
    // A requested volume of 0 gives a step of 0, which would never bring the volume down, so it is
    // set to 0 at once.
    setVolume(loopToHideStep > 0 ? volume() - loopToHideStep : 0);
    refreshName();
}

void DorvoSound::stepFadeIn() {
    const float loopToShowStep = resData->volume / loopToShowTime;
    setVolume(std::min(volume() + loopToShowStep, resData->volume));
    // A requested volume above 1 counts as reached at 1, so the fade also ends on a source that
    // gets no louder than that.
    if (volume() >= std::min(resData->volume, 1.0f)) loopToShowTime = 0;
    refreshName();
}

// What others see -----------------------------------------------------------------------------------------------------

void DorvoSound::refreshName() {
    if (!owner()) return;
    if (!Platform::isEditor() || !audioSc) return setName(clipName);
    auto hundredths = static_cast<int>(std::round(volume() * 100));
    // Adding 100 and dropping the first digit keeps the leading zero: 7 hundredths become "107",
    // then "07", and the name shows 0.07 instead of 0.7.
    std::string loudness = std::to_string(hundredths / 100) + "." + std::to_string(100 + hundredths % 100).substr(1);
    setName(clipName + (audioSc->isPlaying() ? "_1_" : "_0_") + loudness);
}

Ref<DorvoEvent> DorvoSound::event(Ref<DorvoEvent>& kept, const std::string& name, bool isReused) {
    // Without reuse each call makes a new event, so that a listener can hold on to the last one
    // unchanged.
    if (!kept || !isReused) kept = create<DorvoEvent>(name);
    kept->target = this;
    return kept;
}

void DorvoSound::tellApp(Ref<DorvoEvent>& kept, const std::string& name) {
    // Only sounds with a level above 0 are announced to the whole app.
    if (!resData || resData->soundLevel <= 0) return;
    Ref<DorvoEvent> told = event(kept, name);
    told->data = resData;
    told->data2 = resData->assetId;
    sendAppEvent(told);
}

void DorvoSound::describe(ClassOf<DorvoSound>& it) {
    it.extends<DorvoComponent>();
    it.operation("load", &DorvoSound::load);
    it.operation("playRecord", &DorvoSound::playRecord);
    it.operation("unLoad", &DorvoSound::unLoad);
    it.operation("getURL", &DorvoSound::getURL);
    it.operation("getSceneFlag", &DorvoSound::getSceneFlag);
    it.operation("getAudioClip", &DorvoSound::getAudioClip);
    // Scripts may leave out the delay, which then is 0.
    it.operation("play", +[](DorvoSound& self, std::optional<float> delay) { self.play(delay.value_or(0)); });
    it.operation("pause", &DorvoSound::pause);
    it.operation("unpause", &DorvoSound::unpause);
    it.operation("stop", &DorvoSound::stop);
    it.operation("fadeInOut", &DorvoSound::fadeInOut);
    it.operation("loopToPlay", &DorvoSound::loopToPlay);
    it.operation("loopToStop", &DorvoSound::loopToStop);
    it.operation("PlayLip", &DorvoSound::PlayLip);
    it.operation("stopLip", &DorvoSound::stopLip);
    it.property("isPlaying", &DorvoSound::isPlaying);
    it.property("mute", &DorvoSound::mute, &DorvoSound::setMute);
    it.property("volume", &DorvoSound::volume, &DorvoSound::setVolume);
    it.property("time", &DorvoSound::time, &DorvoSound::setTime);
    it.property("audioSc", &DorvoSound::audioSc);
    it.property("loader", &DorvoSound::loader);
    it.property("autoPlayAfterLoad", &DorvoSound::autoPlayAfterLoad);
    it.property("loadAsync", &DorvoSound::loadAsync);
    it.property("playStartTime", &DorvoSound::playStartTime);
    it.property("_isLoading", &DorvoSound::_isLoading);
    it.property("isStop", &DorvoSound::isStop);
    it.property("startTime", &DorvoSound::startTime);
    it.property("pauseTime", &DorvoSound::pauseTime);
    it.property("soundCurrTime", &DorvoSound::soundCurrTime);
    it.variable("dispatchAppEventEnabled", &DorvoSound::dispatchAppEventEnabled);
    it.variable("s_flag3", &DorvoSound::s_flag3);
    it.variable("s_flag2", &DorvoSound::s_flag2);
    it.variable("delLoader", &DorvoSound::delLoader);
    it.variable("flag4", &DorvoSound::flag4);
    it.holds(&DorvoSound::lip_loader, &DorvoSound::completeEvt, &DorvoSound::playEndEvt, &DorvoSound::startPlayEvent,
             &DorvoSound::stopPlayEvent);
}
DORVO_CLASS(DorvoSound);

}  // namespace dorvo
