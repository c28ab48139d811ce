/*
 * Checks sound clips, sources and the mixer in two settings. Without a device the clock goes on by
 * 0.1 seconds a frame, so positions and samples can be worked out by hand. With a device, SDL's
 * disk driver writes the mixed sound to a file, and heard() closes the mixer and reads that file
 * back. Nearly all clips are computed in memory from a formula, which tells the tests what each
 * sample should be.
 */
#include <gtest/gtest.h>
#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>

#include "engine/files/Files.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"
#include "engine/sound/SoundListener.h"
#include "engine/sound/SoundMixer.h"
#include "engine/sound/SoundReader.h"
#include "engine/sound/SoundSource.h"
#include "engine/time/Clock.h"
#include "support/Frames.h"
#include "support/Paths.h"
#include "support/Sounds.h"

namespace dorvo {
namespace {

using testing::wave;

// Sample i has the value i, so a sample that was read tells its own position: number 501 comes
// back as 501 / 32768.
Bytes countingWave(int samples, int rate) {
    return wave(samples, rate, [](int i) { return i; });
}
/// At half the largest amplitude.
Bytes tone(double pitch, double seconds, int rate) {
    return wave(int(seconds * rate), rate, [=](int i) { return int(16384 * std::sin(2 * M_PI * pitch * i / rate)); });
}

/// Two seconds of noise as Ogg Vorbis.
Bytes packedNoise() {
    testing::TemporaryFolder folder;
    SF_INFO format{.samplerate = 22050, .channels = 1, .format = SF_FORMAT_OGG | SF_FORMAT_VORBIS};
    SNDFILE* file = sf_open((folder / "noise.ogg").c_str(), SFM_WRITE, &format);
    std::vector<float> samples(44100);
    for (float& sample : samples) sample = Random::between(-0.5f, 0.5f);
    sf_write_float(file, samples.data(), std::ssize(samples));
    // Closing writes out what the encoder still holds, so it has to come before the file is read.
    // The folder lives until the return, after that read.
    sf_close(file);
    return Files::read(folder / "noise.ogg");
}

struct SoundTest : ::testing::Test {
    SoundTest() {
        Clock::setStep(0.1);
        source->setClip(clip);
        World::frame();
    }
    void frames(int count) {
        while (count-- > 0) World::frame();
    }
    // 1000 samples at 1000 a second last one second, or ten frames of the fixture's clock, and a
    // time in milliseconds is also a sample's number.
    Ref<SoundClip> clip = SoundClip::load("bell", countingWave(1000, 1000));
    Ref<SoundSource> source = SceneObject::make("bell")->add<SoundSource>();
};

TEST_F(SoundTest, ClipsSayWhatTheyAreAndReadFromAnywhere) {
    ASSERT_TRUE(clip);
    EXPECT_EQ(clip->length(), 1);
    EXPECT_EQ(clip->sampleRate(), 1000);
    SoundReader reader(clip->file());
    float samples[4];
    reader.seek(500);
    ASSERT_EQ(reader.read(samples, 4), 4);
    EXPECT_EQ(samples[1], 501 / 32768.0f);
    reader.seek(998);
    // Only samples 998 and 999 are left, so a read at the end gives fewer than it was asked for.
    EXPECT_EQ(reader.read(samples, 4), 2);
}

TEST_F(SoundTest, WhatIsNoSoundGivesNoClip) {
    EXPECT_FALSE(SoundClip::load("empty", {}));
    EXPECT_FALSE(SoundClip::load("text", Bytes(100, 'x')));
    Bytes cut = countingWave(1000, 1000);
    cut.resize(30);
    EXPECT_FALSE(SoundClip::load("cut", cut));
    // Rates are refused at both ends: 1 is too low and 192'001 too high, while the fixture loads
    // 1000 and a later test 96'000.
    for (int rate : {1, 192'001, 1'000'000'000}) EXPECT_FALSE(SoundClip::load("odd", countingWave(10, rate))) << rate;
}

TEST_F(SoundTest, WithoutADeviceThePositionGoesOnAndTheClipEnds) {
    source->play();
    EXPECT_TRUE(source->isPlaying());
    frames(3);
    EXPECT_NEAR(source->time(), 0.3, 1e-9);
    Clock::setScale(0);  // a slow game doesn't stretch its music
    frames(4);
    EXPECT_NEAR(source->time(), 0.7, 1e-9);
    source->pause();
    frames(5);
    // The five paused frames don't count. From 0.7 two more frames reach 0.9, still playing, and
    // the next two pass the end at 1.0, which stops the source and sets its time back to 0.
    source->resume();
    frames(2);
    EXPECT_TRUE(source->isPlaying());
    frames(2);
    EXPECT_FALSE(source->isPlaying());
    EXPECT_EQ(source->time(), 0);
}

TEST_F(SoundTest, DelayLoopAndSeeking) {
    source->setTime(0.8);
    source->setLoops(true);
    source->play(0.25);
    // Two frames are 0.2 seconds, still within the delay of 0.25, so the position hasn't moved.
    // After five frames 0.25 seconds have been played, and 0.8 + 0.25 wraps round the one-second
    // clip to 0.05.
    frames(2);
    EXPECT_NEAR(source->time(), 0.8, 1e-9);
    frames(3);
    EXPECT_NEAR(source->time(), 0.05, 1e-9);
    EXPECT_TRUE(source->isPlaying());
    source->setEnabled(false);
    EXPECT_FALSE(source->isPlaying());
    EXPECT_EQ(source->clip(), clip);
    source->play();
    EXPECT_FALSE(source->isPlaying());
}

TEST_F(SoundTest, AnOggFileThatWasCutOffEnds) {
    Bytes file = packedNoise();
    EXPECT_EQ(SoundClip::load("whole", file)->length(), 2);
    file.resize(file.size() * 2 / 3);
    Ref<SoundClip> cut = SoundClip::load("cut", file);
    ASSERT_TRUE(cut);
    // The length has to come from what is really there: two thirds of the file can't give the
    // whole two seconds.
    EXPECT_NEAR(cut->length(), 1.1, 0.5);
}

TEST_F(SoundTest, PlayingAgainBeginsAgainUnlessItWasJustPlaced) {
    EXPECT_FALSE(source->isPlaying());
    source->play();
    frames(3);
    source->play();
    EXPECT_EQ(source->time(), 0);
    frames(3);
    source->setTime(0.5);
    source->play();
    EXPECT_EQ(source->time(), 0.5);
    EXPECT_THROW(source->setVolume(NAN), ArgumentError);
    EXPECT_THROW(source->setTime(NAN), ArgumentError);
    EXPECT_THROW(source->play(NAN), ArgumentError);
}

TEST_F(SoundTest, ItsSamplesAreThoseAtItsPosition) {
    std::vector<float> samples(150, 1);
    // The vector starts out full of ones, so a 0 afterwards shows that a source that isn't playing
    // writes silence and doesn't leave the buffer as it was.
    source->outputData(samples);
    EXPECT_EQ(samples[7], 0);
    source->play();
    for (int first : {0, 100, 300, 50, 900}) {  // on, over a gap, back, and far ahead
        source->setTime(first / 1000.0);
        source->outputData(samples);
        EXPECT_EQ(samples[7] * 32768, first + 7);
        // From 900 the block would reach 1049, past the clip's 1000 samples, so its last sample is
        // silence. From 300 it is 449.
        EXPECT_EQ(samples[149] * 32768, first < 900 ? first + 149 : 0);
    }
}

TEST_F(SoundTest, ItsSpectrumHasATonesPeakInItsBin) {
    // The 1024 bins share the range up to 22050 Hz, about 21.5 Hz each, so this pitch of about 646
    // Hz falls exactly on bin 30.
    source->setClip(SoundClip::load("tone", tone(30 * 22050.0 / 1024, 1, 44100)));
    source->play();
    frames(2);
    std::vector<float> bins(1024), odd(1000);
    source->spectrumData(bins);
    EXPECT_NEAR(bins[30], 0.18, 0.005);
    EXPECT_LT(bins[29] + bins[31], 1.5 * bins[30]);
    EXPECT_LT(*std::max_element(bins.begin() + 35, bins.end()), 1e-4);
    EXPECT_THROW(source->spectrumData(odd), ArgumentError);
    source->pause();
    source->spectrumData(bins);
    EXPECT_EQ(bins[30], 0);
}

/// With a device that writes down what it is given.
struct SoundDeviceTest : SoundTest {
    void SetUp() override {
        Clock::setStep(0);
        // SDL reads these when the audio is opened, so they have to be set before
        // SoundMixer::open().
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", (folder / "heard").c_str(), 1);
        setenv("SDL_DISKAUDIODELAY", "4", 1);
        ASSERT_TRUE(SoundMixer::open());
    }
    // After heard() the mixer is closed already, so closing has to bear being done twice.
    void TearDown() override { SoundMixer::close(); }

    void playToTheEnd() {
        source->play();
        ASSERT_TRUE(testing::framesUntil([&] { return !source->isPlaying(); }, 60));
    }
    /// Until the device has taken some more blocks.
    void listen() {
        auto written = [&] { return std::filesystem::file_size(folder / "heard"); };
        // A stereo frame of two floats takes 8 bytes, so this is 4096 frames, about 93 ms at 44100
        // a second.
        std::uintmax_t enough = written() + 4 * 8192;
        ASSERT_TRUE(testing::framesUntil([&] { return written() >= enough; }, 60));
        frames(1);
    }
    /// The left side, from the first sound to the last.
    std::vector<float> heard() {
        // The file is complete only once the mixer has been closed. A test can therefore listen
        // once, at its end.
        SoundMixer::close();
        Bytes file = Files::read(folder / "heard");
        std::vector<float> left(file.size() / 8);
        for (std::size_t i = 0; i < left.size(); ++i) std::memcpy(&left[i], &file[8 * i], 4);
        while (!left.empty() && left.back() == 0) left.pop_back();
        left.erase(left.begin(), std::ranges::find_if(left, [](float sample) { return sample != 0; }));
        return left;
    }

    testing::TemporaryFolder folder;
    Ref<SoundListener> listener = SceneObject::make("ears")->add<SoundListener>();
};

TEST_F(SoundDeviceTest, ItHearsAllOfAClipAsLoudAsItIsSet) {
    source->setClip(SoundClip::load("steady", wave(8000, 44100, [](int) { return 16384; })));
    source->setVolume(0.5f);
    playToTheEnd();
    // 16384 is half of full scale, and half the volume makes it 0.25. The clip already has the
    // output's rate, so all 8000 samples must come through exactly, with no fade at either end.
    EXPECT_TRUE(heard() == std::vector<float>(8000, 0.25f));
}

TEST_F(SoundDeviceTest, AnotherRateBringsNoFalseTones) {
    source->setClip(SoundClip::load("high", tone(10'000, 0.5, 48'000)));
    playToTheEnd();
    std::vector<float> left = heard();
    ASSERT_NEAR(left.size(), 22050, 200);
    // In a pure tone each sample follows from its neighbours.
    double factor = 2 * std::cos(2 * M_PI * 10'000 / 44100), worst = 0;
    // For a pure tone, left[i - 1] + left[i + 1] equals 2 cos(w) times left[i], where w is the
    // angle from one sample to the next; here the factor is about 0.291. Any other tone leaves a
    // remainder. The ends are left out, and the length was asserted first because the indexes go
    // up to 21500.
    for (int i = 500; i < 21500; ++i) worst = std::max(worst, std::abs(left[i - 1] + left[i + 1] - factor * left[i]));
    EXPECT_LT(worst, 0.002);
    EXPECT_NEAR(*std::max_element(&left[500], &left[21500]), 0.5, 0.01);
}

TEST_F(SoundDeviceTest, AnotherRateLosesNothingOfItsEnd) {
    for (int rate : {8000, 11025, 22050, 48000, 96000}) {
        source->setClip(SoundClip::load("hum", tone(200, 0.3, rate)));
        playToTheEnd();
        listen();
    }
    // Silence parts them; a hum crosses zero only for a moment.
    std::vector<float> left = heard();
    std::vector<int> lengths;
    int quiet = 1000;
    for (float sample : left) {
        if (std::abs(sample) > 0.02f) {
            // More than 200 quiet samples begin a new hum; fewer are a zero crossing and count as
            // part of the current one. At 200 Hz a crossing stays under 0.02 for only about three
            // samples. Since quiet starts at 1000, the first loud sample opens the first entry.
            if (quiet > 200)
                lengths.push_back(0);
            else
                lengths.back() += quiet;
            quiet = 0;
            ++lengths.back();
        } else {
            ++quiet;
        }
    }
    ASSERT_EQ(lengths.size(), 5u);
    for (int length : lengths) EXPECT_NEAR(length, 0.3 * 44100, 30);
}

TEST_F(SoundDeviceTest, NoChangeClicks) {
    source->setClip(SoundClip::load("hum", tone(100, 1, 44100)));
    source->setLoops(true);
    // The clip holds 100 whole periods, so its loop has no seam of its own. At 0.3025 seconds the
    // tone is 30.25 periods in, at a peak, so a hard jump there would be a large step.
    const std::function<void()> changes[] = {[&] { source->play(); },         [&] { source->pause(); },
                                             [&] { source->resume(); },       [&] { source->setTime(0.3025); },
                                             [&] { source->setMuted(true); }, [&] { source->setMuted(false); },
                                             [&] { World::setPaused(true); }, [&] { World::setPaused(false); },
                                             [&] { source->play(); },         [&] { source->stop(); }};
    for (const auto& change : changes) change(), listen();
    std::vector<float> left = heard();
    ASSERT_GT(left.size(), 20000);
    // heard() cut the silence off the end, so one zero is put back to let the step from the last
    // sample into silence count too.
    left.push_back(0);
    float steepest = 0;
    for (std::size_t i = 1; i < left.size(); ++i) steepest = std::max(steepest, std::abs(left[i] - left[i - 1]));
    EXPECT_LT(steepest, 0.02);  // the tone's own is 0.007
}

TEST_F(SoundDeviceTest, ASourceIsWhereItsVoiceIsAndWaitsWithTheGame) {
    source->setClip(SoundClip::load("long", tone(100, 60, 1000)));
    source->play();
    listen();
    World::setPaused(true);
    listen();
    // The position is taken only after listening in the pause, when what was already under way has
    // been played. From then on it must stand still.
    double paused = source->time();
    EXPECT_GT(paused, 0);
    listen();
    EXPECT_EQ(source->time(), paused);
    World::setPaused(false);
    listen();
    EXPECT_GT(source->time(), paused);
}

TEST_F(SoundTest, OneThatPlaysOnCreateStartsWithItsClip) {
    Ref<SceneObject> copy = source->sceneObject().copy();
    // Two frames are only 0.2 seconds of the one-second clip, so a copy that had started would
    // still be playing.
    frames(2);
    EXPECT_FALSE(copy->get<SoundSource>()->isPlaying());
    source->setPlaysOnCreate(true);
    copy = source->sceneObject().copy();
    frames(2);
    EXPECT_TRUE(copy->get<SoundSource>()->isPlaying());
}

}  // namespace
}  // namespace dorvo
