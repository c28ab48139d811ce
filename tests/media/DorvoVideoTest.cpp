/*
 * Drives the movie player from Lua, as scripts do, and checks when a movie covers the screen and
 * when it reports its end. Off the phone the tests count frames after a load. On the phone a
 * native player takes over and holds the game for the length of the movie, which the test reads
 * from the clock and the log.
 */
#include <gtest/gtest.h>

#include "engine/drawing/Drawing.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/platform/NativeSide.h"
#include "engine/platform/Platform.h"
#include "engine/time/Clock.h"
#include "media/DorvoVideo.h"
#include "support/UiTest.h"

namespace dorvo {
namespace {

class DorvoVideoTest : public testing::UiTest {
protected:
    void SetUp() override {
        box("game", {0, 0, 640, 1136});
        // Both names are Lua globals, so the later snippets and the query for the count see the
        // same movie player and counter.
        ASSERT_EQ(lua(R"(
            video, ends = GameMain.Instance():getVideo(), 0
            video:addEventListener("onCompleteEvent", function() ends = ends + 1 end, "test"))"),
                  "");
    }
    // Runs a frame before it looks, so each call moves the movie on by one. It reads one pixel
    // near a corner and takes a red part of 0 for the cover.
    bool isCovered() {
        frames(1);
        Screen::draw();
        return Drawing::read(nullptr, {5, 5, 1, 1}).at(0, 0).r == 0;
    }
    std::string ends() { return lua("return ends"); }
};

TEST_F(DorvoVideoTest, OffThePhoneAMovieEndsTwoFramesLaterUnlessItWasStopped) {
    EXPECT_FALSE(isCovered());
    lua("video:load('intro.mp4', 10); video:unload()");
    // This look is the first frame after the load and the next one is the second, when the movie
    // ends. The unload before did not cancel that end.
    EXPECT_TRUE(isCovered());
    EXPECT_EQ(ends(), "0");
    EXPECT_FALSE(isCovered());
    EXPECT_EQ(ends(), "1");

    for (const char* then : {"stop()", "pause()", "load('other.mp4', 1)"}) {
        lua(std::string("video:load('intro.mp4', 10); video:") + then);
        // Twice the usual wait, so an end that was still pending would have raised the count to 2.
        frames(4);
        EXPECT_EQ(ends(), "1") << then;
    }
    lua("video:load('intro.mp4', 10); video:Dispose(); video:Dispose()");
    EXPECT_FALSE(isCovered());
    EXPECT_FALSE(DorvoVideo::video);
}

TEST_F(DorvoVideoTest, AnyOtherTypeStaysUntilATouchMaySkipIt) {
    lua("video:load('intro.mp4', 1); video:loop(true); video:SetVolume(0.5)");
    click({300, 300});
    EXPECT_TRUE(isCovered());
    // The same click did nothing before this flag was set. Skipping takes the cover away without
    // reporting an end.
    lua("DorvoVideo.flag11 = true");
    click({300, 300});
    EXPECT_FALSE(isCovered());
    EXPECT_EQ(ends(), "0");
}

TEST_F(DorvoVideoTest, OnAPhoneTheMoviePlayerHoldsTheGame) {
    Files::write(game.folder / "sdk.json", R"({"movie": {"seconds": 12}})");
    NativeSide::load(game.folder / "sdk.json");
    Platform::current = Platform::Kind::android;
    std::string played;
    const int listener = log::listen([&](const log::Line& line) {
        if (line.message.starts_with("movie player")) played += line.message;
    });
    // Twelve seconds must pass on this clock within two frames, because the player keeps the game
    // from running meanwhile.
    const double before = Clock::realTime();
    lua("DorvoVideo.flag11 = true; video:load('http://cdn/intro.mp4?token=1', 10)");
    frames(2);
    // The listener writes to a local string, so it must be gone before the test returns.
    log::stopListening(listener);
    EXPECT_EQ(played, "movie player: http://cdn/intro.mp4, until a touch");
    EXPECT_NEAR(Clock::realTime() - before, 12, 0.1);
    EXPECT_EQ(ends(), "1");
}

}  // namespace
}  // namespace dorvo
