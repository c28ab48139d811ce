#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cstring>
#include <thread>

#include "engine/files/Files.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"
#include "engine/sound/SoundListener.h"
#include "engine/sound/SoundReader.h"
#include "engine/sound/SoundSource.h"
#include "engine/time/Clock.h"
#include "support/Paths.h"

namespace dorvo {
namespace {

/// A WAV file with one channel of 16 bits.
Bytes wave(int samples, int rate, int (*sample)(int)) {
    Bytes file(44 + 2 * samples);
    auto put = [&](int at, std::uint32_t value, int bytes) { std::memcpy(file.data() + at, &value, bytes); };
    std::memcpy(file.data(), "RIFF....WAVEfmt ", 16);
    put(4, 36 + 2 * samples, 4), put(16, 16, 4), put(20, 1, 2), put(22, 1, 2), put(24, rate, 4), put(28, 2 * rate, 4);
    put(32, 2, 2), put(34, 16, 2);
    std::memcpy(file.data() + 36, "data", 4);
    put(40, 2 * samples, 4);
    for (int i = 0; i < samples; ++i) put(44 + 2 * i, sample(i), 2);
    return file;
}
Bytes countingWave(int samples, int rate) {
    return wave(samples, rate, [](int i) { return i; });
}

struct SoundTest : ::testing::Test {
    SoundTest() {
        Clock::setStep(0.1);
        source->setPlaysOnCreate(false);
        World::frame();
        source->setClip(clip);
    }
    void frames(int count) {
        while (count-- > 0) World::frame();
    }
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
    EXPECT_EQ(reader.read(samples, 4), 2);
}

TEST_F(SoundTest, WhatIsNoSoundGivesNoClip) {
    EXPECT_FALSE(SoundClip::load("empty", {}));
    EXPECT_FALSE(SoundClip::load("text", Bytes(100, 'x')));
    Bytes cut = countingWave(1000, 1000);
    cut.resize(30);
    EXPECT_FALSE(SoundClip::load("cut", cut));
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

TEST_F(SoundTest, TheDeviceHearsItAsLoudAsItIsSet) {
    testing::TemporaryFolder folder;
    setenv("SDL_AUDIODRIVER", "disk", 1);  // a device that writes down what it is given
    setenv("SDL_DISKAUDIOFILE", (folder / "heard").c_str(), 1);
    setenv("SDL_DISKAUDIODELAY", "1", 1);
    ASSERT_TRUE(SoundMixer::open());
    Ref<SoundListener> listener = SceneObject::make("ears")->add<SoundListener>();
    source->setClip(SoundClip::load("steady", wave(8000, 8000, [](int) { return 16384; })));
    source->setVolume(0.5f);
    source->play();
    std::this_thread::sleep_for(std::chrono::milliseconds(300));
    SoundMixer::close();

    std::string heard = Files::readText(folder / "heard");
    std::vector<float> samples(heard.size() / sizeof(float));
    std::memcpy(samples.data(), heard.data(), samples.size() * sizeof(float));
    auto loud = std::count(samples.begin(), samples.end(), 0.25f), silent = std::count(samples.begin(), samples.end(), 0.0f);
    EXPECT_GT(loud, 1000);
    EXPECT_LE(loud, 2 * 44100);                    // two channels, one second at the device's own rate
    EXPECT_LE(samples.size() - loud - silent, 12);  // nothing else but the step up to its first sample
}

TEST_F(SoundTest, OneThatPlaysOnCreateStartsWithItsClip) {
    Ref<SceneObject> copy = source->sceneObject().copy();
    frames(2);
    EXPECT_FALSE(copy->get<SoundSource>()->isPlaying());
    source->setPlaysOnCreate(true);
    copy = source->sceneObject().copy();
    frames(2);
    EXPECT_TRUE(copy->get<SoundSource>()->isPlaying());
}

}  // namespace
}  // namespace dorvo
