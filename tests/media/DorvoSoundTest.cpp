/*
 * Plays sounds from a local server, the cache folder and the game's resources, and checks what is
 * heard, fetched and reported. A request goes through load or playRecord, frames run until the
 * loading flag falls, and listeners count the events by name. The clips last one second, about 30
 * frames, so the frame counts in the tests are chosen to fall just before or just after an end.
 * The order of steps therefore matters: an added frame can move an event across a check.
 */
#include <gtest/gtest.h>
#include <sndfile.h>

#include <cmath>
#include <numbers>

#include "../../tools/serving/HttpServer.h"
#include "config/CacheFolder.h"
#include "effects/EffectInfoEditor.h"
#include "effects/tweens/DorvoTweenSound.h"
#include "engine/files/Files.h"
#include "engine/platform/Platform.h"
#include "engine/scene/World.h"
#include "engine/sound/Amr.h"
#include "engine/sound/SoundSource.h"
#include "engine/time/Clock.h"
#include "media/DorvoSound.h"
#include "resources/ResTempData.h"
#include "services/DorvoLuaIO.h"
#include "support/Frames.h"
#include "support/UiTest.h"

namespace dorvo {
namespace {

/// One second of speech, and half a frame.
std::string speech() {
    // Each of the 50 frames is a header byte and 31 bytes of noise and stands for 20 ms, which
    // makes exactly one second.
    std::string file = "#!AMR\n";
    for (unsigned frame = 0; frame < 50; ++frame) file += '\x3c' + testing::noise(31, frame + 1);
    // The space ends the hex escape, since the c of "cut" would otherwise be read as a further
    // digit. The tail is too short for a frame and must not lengthen the clip.
    return file + "\x3c cut";
}

/// Writes one second of a tone as Ogg Vorbis, and answers the file.
std::string writeOgg(const std::string& path) {
    SF_INFO format{.samplerate = 16000, .channels = 1, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &format);
    std::vector<float> samples;
    // One turn takes 32 samples, and 16000 / 32 is 500 Hz. Half the full amplitude leaves room for
    // what the lossy encoding adds.
    for (int i = 0; i < 16000; ++i) samples.push_back(float(std::sin(i * std::numbers::pi / 16) / 2));
    sf_write_float(file, samples.data(), std::ssize(samples));
    // Closing writes out what the encoder still holds, so the file may be read only after this.
    sf_close(file);
    return std::string(view(Files::read(path)));
}

Bytes bytesOf(const std::string& text) { return {text.begin(), text.end()}; }

class DorvoSoundTest : public testing::UiTest {
protected:
    void SetUp() override {
        server.answer("/hello.amr", {speech()});
        // This is a WAV file under an Ogg name, so the tests that use it pass only if the content
        // decides the format.
        server.answer("/tune.ogg", {std::string(view(amr::toWav(bytesOf(speech()))))});
        for (const char* name : {"onCompleteEvent", "onErrorEvent", "s_playEndEvent"})
            sound->addEventListener(name, [this](DorvoEvent& event) { ++heard[event.name]; });
    }
    // When insists is set, a sound that is already playing has to start over instead of going on.
    void load(const std::string& url, bool insists = false) {
        Ref<ResTempData> request = create<ResTempData>();
        request->url = url;
        request->forcePlayFromStart = insists;
        request->scene = "sound";
        sound->load(request);
    }
    // Waits for the load to finish and then wants no error so far. Errors add up in the map, so a
    // test that expects one must clear the map before it calls this again.
    bool loads() {
        return testing::framesUntil([&] { return !sound->_isLoading; }, 30) && heard["onErrorEvent"] == 0;
    }
    /// Whether what is heard just now is the tone of `writeOgg`, 500 Hz.
    bool soundsTheTone() {
        // 256 bins up to 8000 Hz, half the tone's sampling rate, are 31.25 Hz wide, so 500 Hz
        // falls into bin 16.
        std::vector<float> spectrum(256);
        sound->audioSc->spectrumData(spectrum);
        return std::ranges::max_element(spectrum) - spectrum.begin() == 16;
    }

    testing::HttpServer server;
    Ref<DorvoSound> sound = DorvoLuaIO::addAudioSource();
    std::map<std::string, int> heard;
};

TEST_F(DorvoSoundTest, AVoiceMessageIsFetchedOnceAndEndsLaterByItsPause) {
    sound->playRecord(server.url("/hello.amr"), "sound");
    ASSERT_TRUE(loads());
    ASSERT_TRUE(sound->getAudioClip());
    EXPECT_EQ(sound->getAudioClip()->length(), 1);
    frames(10);
    sound->unpause();  // without a pause it changes nothing
    // Ten frames before the pause and 17 after make 27, short of the 30 that the clip lasts; six
    // more go past its end. The 40 frames of the pause must not count.
    sound->pause();
    frames(40);
    sound->unpause();
    frames(17);
    EXPECT_EQ(heard["s_playEndEvent"], 0);
    frames(6);
    EXPECT_EQ(heard["s_playEndEvent"], 1);

    // Unloading drops the sound, so the second play needs the file again. The server still counts
    // one question, which shows that it came from the disk.
    sound->unLoad(true);
    sound->playRecord(server.url("/hello.amr"), "sound");
    ASSERT_TRUE(loads());
    EXPECT_TRUE(sound->audioSc->isPlaying());
    EXPECT_EQ(server.questions().size(), 1u);
}

TEST_F(DorvoSoundTest, AnOggMessageIsHeardUnderEitherNameFromTheServerAndFromTheDisk) {
    const std::string ogg = writeOgg(game.folder / "tone.ogg");
    // The same Ogg bytes go out under a fitting ending, a wrong one and none.
    for (const char* path : {"/first.ogg", "/second.amr", "/third"}) {
        server.answer(path, {ogg});
        // The first turn fetches the file and the second has to find it in the cache, query string
        // and all.
        for (int time = 0; time < 2; ++time) {
            SCOPED_TRACE(path + std::to_string(time));
            heard.clear();
            sound->playRecord(server.url(path) + "?key=1", "sound");
            ASSERT_TRUE(loads());
            // The tone has to last nearly to its end: 28 frames are just inside the second, and
            // four more are past it.
            frames(28);
            EXPECT_TRUE(soundsTheTone());
            EXPECT_EQ(heard["s_playEndEvent"], 0);
            frames(4);
            EXPECT_EQ(heard["s_playEndEvent"], 1);
            sound->unLoad(true);
        }
    }
    // Six plays of three addresses, and one question for each address.
    EXPECT_EQ(server.questions().size(), 3u);
}

TEST_F(DorvoSoundTest, AFilePlaysByItsPathWhenItLiesInTheCacheFolder) {
    using enum Platform::Kind;
    const std::string ogg = writeOgg(game.folder / "outside.ogg");
    for (Platform::Kind platform : {windowsEditor, windowsPlayer, android, iphone}) {
        SCOPED_TRACE(int(platform));
        // Each platform gets a file of its own, so no turn can pass on what an earlier one has
        // loaded.
        const std::string path = CacheFolder::path + "/sounds/Tone" + std::to_string(int(platform)) + ".ogg";
        Files::write(path, ogg);
        Platform::current = platform;
        load(path);
        ASSERT_TRUE(loads());
        frames(10);
        EXPECT_TRUE(soundsTheTone());
    }
    // The same bytes outside the cache folder must end in an error, here with the last platform of
    // the loop still set.
    load(game.folder / "outside.ogg");
    EXPECT_TRUE(testing::framesUntil([&] { return heard["onErrorEvent"] == 1; }, 30));
}

TEST_F(DorvoSoundTest, TheSameSoundBeginsAgainOnlyWhenItIsOverOrTheRequestInsists) {
    const std::string kept = CacheFolder::path + "/img/audio/kept.amr";
    Files::write(kept, speech());
    // One sound from the server, one from the cache folder and one by its resource path, since all
    // three must follow the same rule.
    for (const std::string& url : {server.url("/tune.ogg"), kept, std::string("samples/shop/coin")}) {
        SCOPED_TRACE(url);
        load(url);
        ASSERT_TRUE(loads());
        frames(3);
        // After three frames about 0.1 seconds have been played, so a time above 0.05 means that
        // this request left the sound running.
        load(url);
        EXPECT_GT(sound->time(), 0.05);
        // No frame runs between the request and the check, so the restart must happen within the
        // call itself.
        load(url, true);
        EXPECT_EQ(sound->time(), 0);
        sound->stop();
        load(url);
        EXPECT_TRUE(sound->audioSc->isPlaying());
    }
}

TEST_F(DorvoSoundTest, AMessagesNameStaysInTheCacheAndACopyOfNineBytesIsNone) {
    const std::string folder = CacheFolder::path + "/img/audio/";
    server.answer("/a\\..\\..\\out.amr", {speech()});
    sound->playRecord(server.url("/a\\..\\..\\out.amr"), "sound");
    // The result is not looked at, because only the place of the copy matters here.
    testing::framesUntil([&] { return !sound->_isLoading; }, 30);
    EXPECT_TRUE(sound->resData->clientURL.starts_with(folder));
    // The search starts behind the folder's own path, so finding no slash means that the file lies
    // directly in it and not in a folder below.
    EXPECT_EQ(sound->resData->clientURL.find('/', folder.size()), std::string::npos);
    heard.clear();

    // Nine bytes are the six of the header and three of the first frame, so nothing in them can be
    // played. The length of one second below proves that the file was fetched anew instead of
    // being taken from this stub.
    Files::write(folder + "hello.amr", speech().substr(0, 9));
    sound->playRecord(server.url("/hello.amr"), "sound");
    ASSERT_TRUE(loads());
    EXPECT_EQ(sound->getAudioClip()->length(), 1);
}

TEST_F(DorvoSoundTest, AVoiceMessageThatFailedIsFetchedAgainAndKeptWhateverItsFormat) {
    // The 404 must not be remembered as the result for this address, or the later plays would fail
    // too.
    server.answerInTurn("/late.ogg", {{.status = 404}});
    sound->playRecord(server.url("/late.ogg"), "sound");
    ASSERT_TRUE(testing::framesUntil([&] { return heard["onErrorEvent"] == 1; }, 30));
    heard.clear();
    errors.clear();

    server.answer("/late.ogg", {std::string(view(amr::toWav(bytesOf(speech()))))});
    // Counted only now, so the check does not depend on how often the failed address was asked
    // for.
    const std::size_t asked = server.questions().size();
    for (int time = 0; time < 2; ++time) {
        sound->playRecord(server.url("/late.ogg"), "sound");
        ASSERT_TRUE(loads());
        EXPECT_TRUE(sound->audioSc->isPlaying()) << time;
        sound->unLoad(true);
    }
    // Two plays cost one question: the first fetches the file, and the second finds the copy
    // although its bytes are WAV.
    EXPECT_EQ(server.questions().size(), asked + 1);
}

TEST_F(DorvoSoundTest, OneThatIsStoppedWhileItLoadsWaitsAndFadesCountFrames) {
    load(server.url("/tune.ogg"));
    // The stop comes before the data. The load still completes and reports it, but the sound must
    // not start by itself.
    sound->stop();
    ASSERT_TRUE(loads());
    EXPECT_EQ(heard["onCompleteEvent"], 1);
    EXPECT_FALSE(sound->isPlaying());

    // Rising from silence to full volume in one second, it is at a half after 15 frames.
    sound->loopToPlay(1);
    frames(15);
    EXPECT_NEAR(sound->volume(), 0.5, 1e-4);
    frames(20);
    // This fade takes 0.0167 a frame and ends with the first step at or below its goal: 29 steps
    // leave 0.5157 and 30 leave 0.499, where it stays for the last ten frames.
    sound->fadeInOut(0.5f, 1);
    frames(40);
    EXPECT_NEAR(sound->volume(), 1 - 30 * 0.0167, 1e-4);
    Ref<DorvoTweenSound> tween = create<DorvoTweenSound>(sound->owner(), 2.0f);
    tween->setToPos({0.5f, 0, 0});
    tween->play();
    // About half of the tween's two seconds. A value of 0.25 is halfway from 0 to 0.5, so the
    // tween starts from silence and not from the volume it finds.
    frames(31);
    EXPECT_NEAR(sound->volume(), 0.25, 0.01);
    // Stopped first, so that the tween and the fade don't both set the volume.
    tween->stop();
    // The time given is that of a fade from full volume, a thirtieth a frame. From about 0.25 it
    // therefore takes around eight frames, which lies between the two checks.
    sound->loopToStop(1);
    frames(6);
    EXPECT_TRUE(sound->isPlaying());
    frames(4);
    EXPECT_FALSE(sound->isPlaying());
}

TEST_F(DorvoSoundTest, TheTimeInTheBackgroundMovesItsEnd) {
    load(server.url("/tune.ogg"));  // of one second
    ASSERT_TRUE(loads());
    for (bool gamePausesIt : {false, true}) {
        // Looping is switched off in the request and in the source, so that one play has a single
        // end to wait for.
        sound->resData->soundLoop = false;
        sound->audioSc->setLoops(false);
        sound->play(0);
        heard.clear();
        frames(10);
        World::setPaused(true);
        if (gamePausesIt) sound->pause();
        // Twenty seconds are far longer than the clip, so an end reckoned from the clock alone
        // would come at once. The frames on both sides add up to 27 before the first check and 34
        // before the second.
        Clock::skip(20);
        if (gamePausesIt) sound->unpause();
        World::setPaused(false);
        frames(17);
        EXPECT_TRUE(sound->audioSc->isPlaying() && heard["s_playEndEvent"] == 0);
        frames(7);
        EXPECT_EQ(heard["s_playEndEvent"], 1);
    }
}

TEST_F(DorvoSoundTest, AfterAFadeItIsAsLoudAsItWasAskedForAgain) {
    const std::string url = server.url("/tune.ogg");
    load(url);
    ASSERT_TRUE(loads());
    // The fade takes 30 frames, so 40 run past it and 10 break it off at about two thirds of the
    // volume. In both cases a fade that lived on would lower the new play within the 20 frames
    // that follow.
    for (int count : {40, 10}) {  // after its end, and from its middle
        sound->loopToStop(1);
        frames(count);
        sound->stop();
        frames(3);
        load(url);
        frames(20);
        EXPECT_TRUE(sound->audioSc->isPlaying());
        EXPECT_EQ(sound->volume(), 1) << count;
    }
    sound->setVolume(0.5f);
    sound->stop();
    load(url);
    EXPECT_EQ(sound->volume(), 0.5f) << "what somebody has set stays";
}

TEST_F(DorvoSoundTest, OneWithALevelTellsTheAppAndItsLipDataComesWithIt) {
    server.answer("/tune.txt", {"0,A"});
    std::string told;
    for (const char* name : {"startPlayEvent", "stopPlayEvent", "s_playEndEvent"})
        sound->listenerAppEvent(name, [&](DorvoEvent& event) { told += event.name + " "; });
    Ref<ResTempData> request = create<ResTempData>();
    request->url = server.url("/tune.ogg");
    request->url2 = server.url("/tune.txt");
    request->scene = "sound";
    request->soundLevel = 1;
    sound->load(request);
    ASSERT_TRUE(loads());
    // The lip data comes from a request of its own, so the wait is for both that text and the end
    // of the sound.
    ASSERT_TRUE(testing::framesUntil([&] { return sound->resData->lip_s == "0,A" && heard["s_playEndEvent"]; }, 30));
    // Stopping after the natural end still reports a stop, which is why that event comes last in
    // the expected order.
    sound->stop();
    EXPECT_EQ(told, "startPlayEvent s_playEndEvent stopPlayEvent ");
}

TEST_F(DorvoSoundTest, ALineWhoseLipDataDoesNotComeIsSpokenAllTheSame) {
    Ref<ResTempData> request = create<ResTempData>();
    request->url = server.url("/tune.ogg");
    request->url2 = server.url("/missing.txt");
    request->scene = "sound";
    sound->load(request);
    ASSERT_TRUE(loads());
    // The failed text request must neither hold back the sound nor count as an error of the sound;
    // the data just stays unset.
    EXPECT_TRUE(testing::framesUntil([&] { return heard["s_playEndEvent"] == 1; }, 30));
    EXPECT_FALSE(sound->resData->lip_s);
    EXPECT_EQ(heard["onErrorEvent"], 0);
}

TEST_F(DorvoSoundTest, AnEffectPlaysItsSoundAfterItsDelayEachTimeItIsShown) {
    Ref<SceneObject> effect = box("effect", {});
    Ref<SoundSource> source = effect->add<SoundSource>();
    source->setClip(SoundClip::load("bang", bytesOf(speech())));
    // Each entry is a clip name and a delay in seconds. At frame 14, or 0.47 seconds, nothing may
    // be heard, although the last entry has no delay and its clip would still be sounding; at
    // frame 18, or 0.6, the first entry has started.
    effect->add<EffectInfoEditor>()->sounds = {"bang,0.5", "absent,1", "bang,0"};
    for (int play = 0; play < 2; ++play) {
        effect->setActive(true);
        frames(14);
        EXPECT_FALSE(source->isPlaying());
        frames(4);
        EXPECT_TRUE(source->isPlaying());
        // Hiding the effect has to silence the source and reset the delays, or the next turn would
        // fail its first check.
        effect->setActive(false);
    }
    effect->get<EffectInfoEditor>()->preCacheDisTime = 40;
    effect->setActive(true);
    // The effect has to hide itself. The bound of 40 turns a loop that would never end into a
    // failure.
    for (int i = 0; effect->isActive(); ++i) {
        frames(1);
        ASSERT_FALSE(source->isPlaying() || i > 40) << "this one only warms the caches";
    }
}

}  // namespace
}  // namespace dorvo
