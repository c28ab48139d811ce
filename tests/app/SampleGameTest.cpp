/*
 * Runs the sample game in this process with loose scripts, drives it by finger and judges it by
 * single pixels, the worn mesh, animator states and saved preferences. The constructor waits until
 * the first clothes are on, so each test begins with a dressed girl. A log listener sets
 * `isFaulty` on errors and exceptions, which three of the tests check at their end. One test also
 * starts the program separately on the same data folder, to see that the choice was saved.
 */
#include <gtest/gtest.h>

#include <atomic>

#include "engine/animation/Animator.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/files/Preferences.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/models/SkinnedMeshRenderer.h"
#include "engine/scene/World.h"
#include "script/LuaConst.h"
#include "support/Frames.h"
#include "support/Game.h"
#include "support/Program.h"

namespace dorvo {
namespace {

constexpr int framesToShow = 12;

/// The game that ships with the framework, as `./run` opens it.
struct SampleGameTest : ::testing::Test {
    SampleGameTest() {
        LuaConst::looseScripts = testing::contentFolder() + "/game";
        Screen::setSize(640, 1136);
        listener = log::listen([this](const log::Line& line) {
            if (line.kind == log::Kind::error || line.kind == log::Kind::exception) isFaulty = true;
        });
        // The scripts' folder, the screen's size and the listener are set before the first frame,
        // so errors at the start are noted too.
        game.frames(framesToShow);
        waitForHerClothes();
    }
    ~SampleGameTest() override { log::stopListening(listener); }

    void drag(Vector2 from, Vector2 to) {
        Input::fingerDown(0, from);
        game.frames(1);
        // Four moves of a quarter of the way, each in its own frame: 45 pixels go in steps of
        // 11.25.
        for (int step = 1; step <= 4; ++step) {
            Input::fingerMove(0, from + (to - from) * (step / 4.0f));
            game.frames(1);
        }
        Input::fingerUp(0, to);
        game.frames(5);  // until nothing glides or fades any more
    }
    void tap(Vector2 point) { drag(point, point); }
    void waitForHerClothes(Ref<Mesh> before = nullptr) {
        EXPECT_TRUE(testing::framesUntil([&] { return worn() && worn() != before; }, 60));
        game.frames(2);
    }
    static Ref<Mesh> worn() {
        Ref<SceneObject> skin = SceneObject::find("CombinedMesh");
        return skin ? skin->get<SkinnedMeshRenderer>()->sharedMesh : nullptr;
    }
    void change(Vector2 card) {
        // Read before the tap; read after it, the new mesh could be taken for the old one and the
        // wait would run out.
        const Ref<Mesh> before = worn();
        tap(card);
        waitForHerClothes(before);
    }
    Color32 pixel(Vector2 point) { return Screen::picture().at(int(point.x), int(point.y)); }

    testing::Game game;
    std::atomic<bool> isFaulty = false;  // lines come from workers too
    int listener;
};

constexpr Vector2 secondCard{255, 110}, skirt{320, 600}, cat{120, 360}, rug{470, 330};
constexpr Vector2 thirdCard{420, 110}, firstKind{70, 247}, lastKind{570, 247};

TEST_F(SampleGameTest, TheCatIsUnderTheFingerAgainWhenItComesBackFromBeyondTheWall) {
    Input::fingerDown(0, cat);
    game.frames(1);
    for (Vector2 way : {Vector2(-3, 0), Vector2(-110, -300), Vector2(100, 50)}) {
        Input::fingerMove(0, cat + way);
        game.frames(1);
    }
    Input::fingerUp(0, cat + Vector2(100, 50));
    game.frames(2);
    // Only the whole way of the finger counts, (100, 50): a cat that starts at (-200, -190) ends
    // at (-100, -140), whatever the detour.
    EXPECT_NEAR(Preferences::getInt("dressup.catX"), -100, 1);
    EXPECT_NEAR(Preferences::getInt("dressup.catY"), -140, 1);
}

TEST_F(SampleGameTest, WhatIsChosenIsWornAndIsThereTheNextTime) {
    Color32 blue = pixel(skirt);
    change(secondCard);
    Color32 red = pixel(skirt);
    EXPECT_GT(blue.b, blue.r);
    EXPECT_GT(red.r, red.b);
    Color32 empty = pixel(rug);
    drag(cat, rug);
    EXPECT_NE(pixel(rug), empty);

    std::string scripts = game.folder / "game";
    std::filesystem::copy(testing::contentFolder() + "/game", scripts, std::filesystem::copy_options::recursive);
    // Wraps the game's own `Start`, so that the added call comes before anything it does.
    Files::append(scripts + "/GameMain.lua", R"(
        local start = GameMain.Start
        function GameMain.Start(main) DorvoLuaIO.enabledDebug(false) start(main) end)");
    std::string again = game.folder / "again.png";
    // 30 frames of 0.0333 seconds, about one second of the game, on the data folder of this run.
    testing::ProgramRun run =
        testing::runProgram({"--headless", "--step", "0.0333", "--frames", "30", "--living", "--data",
                             game.folder.path(), "--scripts", scripts, "--screenshot", again});
    EXPECT_EQ(run.status, 0);
    EXPECT_NE(run.log.find("nothing is left living"), std::string::npos) << run.log;
    std::optional<Picture> picture = Picture::decode(Files::read(again));
    ASSERT_TRUE(picture);
    // She breathes, so only the rest is the same to the pixel.
    for (Vector2 point : {secondCard - Vector2(60, 0), rug})
        EXPECT_EQ(picture->at(int(point.x), int(point.y)), pixel(point));
    EXPECT_GT(picture->at(int(skirt.x), int(skirt.y)).r, picture->at(int(skirt.x), int(skirt.y)).b);
    EXPECT_FALSE(isFaulty);
}

TEST_F(SampleGameTest, SheTurnsByADegreeAPixelAndWavesWhenSheIsTouched) {
    const Ref<SceneObject> girl = SceneObject::find("stage(Clone)/holder/girl");
    const Animator& animator = *girl->getBelow<Animator>().at(0);
    drag(skirt, skirt - Vector2(45, 0));
    // 45 pixels to the left give 45 degrees, and a drag must not set off the wave that a tap does.
    EXPECT_NEAR(girl->transform().localEulerAngles().y, 45, 0.01);
    EXPECT_EQ(animator.currentState(), "idle");
    tap(skirt);
    EXPECT_EQ(animator.currentState(), "show");
    EXPECT_FALSE(isFaulty);
}

TEST_F(SampleGameTest, HerMakeUpStaysWhenSheChangesClothes) {
    auto yellowOnHerFace = [this] {
        int count = 0;
        // Looks at 160 by 55 pixels, 8800 in all, and counts those with much red and little blue.
        for (float y = 755; y < 810; ++y)
            for (float x = 240; x < 400; ++x) count += pixel({x, y}).r > 230 && pixel({x, y}).b < 110;
        return count;
    };
    EXPECT_EQ(yellowOnHerFace(), 0);
    tap(lastKind), change(thirdCard);
    EXPECT_GT(yellowOnHerFace(), 60);
    // A card of another kind brings a new mesh, and the yellow must outlast it.
    tap(firstKind), change(secondCard);
    EXPECT_GT(yellowOnHerFace(), 60);
    EXPECT_FALSE(isFaulty);
}

}  // namespace
}  // namespace dorvo
