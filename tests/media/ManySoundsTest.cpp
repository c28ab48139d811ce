#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <numbers>
#include <numeric>
#include <thread>

#include "../../tools/serving/HttpServer.h"
#include "engine/files/Files.h"
#include "engine/sound/SoundMixer.h"
#include "engine/sound/SoundSource.h"
#include "media/DorvoSound.h"
#include "resources/ResTempData.h"
#include "services/DorvoLuaIO.h"
#include "support/Frames.h"
#include "support/Sounds.h"
#include "support/UiTest.h"

namespace dorvo {
namespace {

constexpr int count = 64;

/// 64 sounds, each 0.05 s longer than the one of the rank before, and made in another order. The parameter says
/// whether there is a device, which writes what it is given to a file.
class ManySoundsTest : public testing::UiTest, public ::testing::WithParamInterface<bool> {
protected:
    void SetUp() override {
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIOFILE", mix.c_str(), 1);
        setenv("SDL_DISKAUDIODELAY", "20", 1);
        for (int i = 0; i < count; ++i) add(i * 37 % count);
        auto isLoading = [](const Ref<DorvoSound>& sound) { return sound->_isLoading; };
        ASSERT_TRUE(testing::framesUntil([&] { return std::ranges::none_of(sounds, isLoading); }, 60));
        ASSERT_TRUE(!GetParam() || SoundMixer::open());
    }
    void TearDown() override {
        SoundMixer::close();
        UiTest::TearDown();
    }

    /// A hum that never goes below 0, so that no sound's click could make up for another's.
    void add(int rank) {
        const std::string path = "/hum" + std::to_string(rank) + ".ogg";
        const Bytes file = testing::wave(8000 + 400 * rank, 8000, [](int i) {
            return int(250 * (1 - std::cos(2 * std::numbers::pi * 100 * i / 8000)));
        });
        server.answer(path, {std::string(view(file))});
        Ref<ResTempData> request = create<ResTempData>();
        request->url = server.url(path);
        request->scene = "sound";
        request->soundLoop = false;
        Ref<DorvoSound> sound = sounds.emplace_back(DorvoLuaIO::addAudioSource());
        sound->addEventListener("s_playEndEvent", [this, rank](DorvoEvent&) { ended.push_back(rank); });
        sound->load(request);
        sound->stop();
    }
    /// Does something to all, and lets the device take some blocks of what follows.
    void all(const std::function<void(DorvoSound&)>& change) {
        for (const Ref<DorvoSound>& sound : sounds) change(*sound);
        if (!GetParam()) return;
        const std::uintmax_t enough = std::filesystem::file_size(mix) + 3 * 8192;
        for (int i = 0; i < 6000 && std::filesystem::file_size(mix) < enough; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    std::int64_t playing() const {
        return std::ranges::count_if(sounds, [](const Ref<DorvoSound>& one) { return one->audioSc->isPlaying(); });
    }

    testing::HttpServer server;
    const std::string mix = game.folder / "mix";
    std::vector<Ref<DorvoSound>> sounds;
    std::vector<int> ended;
};

TEST_P(ManySoundsTest, TheyPauseFadeAndEndInTheirOrderWithoutAClick) {
    all([](DorvoSound& sound) { sound.play(0); });
    frames(5);
    ASSERT_EQ(playing(), count);
    all([](DorvoSound& sound) { sound.pause(); });
    frames(40);  // longer than the shortest ones
    EXPECT_EQ(playing(), 0);
    all([](DorvoSound& sound) { sound.unpause(); });
    all([](DorvoSound& sound) { sound.fadeInOut(0.5f, 0.5f); });
    frames(20);
    all([](DorvoSound& sound) { EXPECT_NEAR(sound.volume(), 0.5, 0.034); });
    EXPECT_EQ(playing(), count);
    EXPECT_TRUE(ended.empty());

    frames(102);  // the longest has 4.15 s
    std::vector<int> ranks(count);
    std::iota(ranks.begin(), ranks.end(), 0);
    EXPECT_EQ(ended, ranks);
    all([](DorvoSound& sound) { EXPECT_FALSE(sound.isPlaying()); });
    if (!GetParam()) return;

    SoundMixer::close();
    const Bytes file = Files::read(mix);
    float before = 0, loudest = 0, steepest = 0;
    for (std::size_t at = 0; at + 8 <= file.size(); at += 8) {
        float left;
        std::memcpy(&left, &file[at], 4);
        loudest = std::max(loudest, left);
        steepest = std::max(steepest, std::abs(left - std::exchange(before, left)));
    }
    EXPECT_GT(loudest, 0.45);  // which only all of them together reach
    EXPECT_EQ(before, 0);
    EXPECT_LT(steepest, 0.015);  // the hum's own is 0.007
}

INSTANTIATE_TEST_SUITE_P(, ManySoundsTest, ::testing::Bool(),
                         [](const auto& one) { return one.param ? "WithADevice" : "WithoutADevice"; });

}  // namespace
}  // namespace dorvo
