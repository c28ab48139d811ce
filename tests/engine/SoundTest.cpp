#include <gtest/gtest.h>

#include <cstring>

#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"
#include "engine/sound/SoundListener.h"
#include "engine/sound/SoundReader.h"
#include "engine/sound/SoundSource.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

/// A WAV file with one channel of 16 bits, whose samples count up.
Bytes countingWave(int samples, int rate) {
    Bytes file(44 + 2 * samples);
    auto put = [&](int at, std::uint32_t value, int bytes) { std::memcpy(file.data() + at, &value, bytes); };
    std::memcpy(file.data(), "RIFF....WAVEfmt ", 16);
    put(4, 36 + 2 * samples, 4), put(16, 16, 4), put(20, 1, 2), put(22, 1, 2), put(24, rate, 4), put(28, 2 * rate, 4);
    put(32, 2, 2), put(34, 16, 2);
    std::memcpy(file.data() + 36, "data", 4);
    put(40, 2 * samples, 4);
    for (int i = 0; i < samples; ++i) put(44 + 2 * i, i, 2);
    return file;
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
