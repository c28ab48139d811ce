#include <gtest/gtest.h>

#include <atomic>

#include "app/GameMain.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "config/PackConfig.h"
#include "core/DorvoEventEnum.h"
#include "core/DorvoTimeUtils.h"
#include "core/TimeManager.h"
#include "engine/assets/AssetPackage.h"
#include "engine/drawing/Camera.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "launch/UILoading.h"
#include "media/DorvoVideoPlayer.h"
#include "script/LuaScriptMgr.h"
#include "support/Game.h"
#include "ui/DorvoInputManager.h"
#include "ui/DorvoUIRoot.h"

namespace dorvo {
namespace {

using Dir = DorvoInputManager::Dir;
using testing::Game;

/// What the scripts have left in a global.
std::string global(const std::string& name) {
    return LuaScriptMgr::Instance->getLuaState()->run("return tostring(" + name + ")", "=test").text();
}

TEST(StartTest, TheScriptsStartOnceBehindTheLoginScreen) {
    Game game;
    game.script("GameMain", R"(
        GameMain = GameMain or {}
        order = ''
        function GameMain.Start(main) order = order .. 'start with ' .. tostring(main == GameMain.Instance()) .. '; ' end
        DorvoLuaHooks = {logEnabled = function(on) order = order .. 'log ' .. tostring(on) .. '; ' end})");
    Ref<UILoading> screen;
    for (int frame = 1; frame <= 2; ++frame) {
        game.frames(1);
        screen = DorvoUIRoot::Instance()->getUILoading();
        EXPECT_EQ(screen && screen->sceneObject().isActiveInHierarchy(), frame == 2) << frame;
    }
    game.frames(20);
    EXPECT_EQ(global("order"), "start with true; log 1; ");
    EXPECT_TRUE(ToolUtils::isEditor());
}

TEST(StartTest, ADesktopThatPlaysAPhoneReadsTheLoginScreenFromItsPackage) {
    Game game;
    PackConfig::GetInstance()->is_Simulate_Mobile = true;
    std::string screen = Files::readText(testing::contentFolder() + "/resources/gui/scene/uiloadinglogin.template");
    Files::write(game.folder / "app/res/ui/gui/scene/uiloadinglogin.resbundle",
                 AssetPackage::pack({{"uiloadinglogin.template", screen}}));
    Folders::set({testing::contentFolder(), game.folder / "files", game.folder / "app", game.folder / "settings"});
    game.frames(2);
    EXPECT_TRUE(DorvoUIRoot::Instance()->getUILoading());
}

TEST(StartTest, WithoutTheVideoPlayerNothingStarts) {
    Game game;
    game.script("GameMain", "started = true\nfunction GameMain.Start() end");
    std::atomic<bool> isSaid = false;  // lines come from workers too
    int listener = log::listen([&](const log::Line& line) {
        if (line.message.find("video not find") != std::string::npos) isSaid = true;
    });
    game.frames(1);
    DorvoVideoPlayer::videoPlayer->sceneObject().destroy();
    game.frames(20);
    log::stopListening(listener);
    EXPECT_TRUE(isSaid);
    EXPECT_EQ(global("started"), "nil");
}

TEST(StartTest, AScriptThatCallsTheQuitHookQuits) {
    Game game;
    game.script("GameMain", "function GameMain.Start() GameMain.Instance():onQuit() end");
    game.frames(5);
    EXPECT_TRUE(World::isQuitting());
}

TEST(StartTest, AStartWhileTheStateIsLentFailsAndCanBeRepeated) {
    Game game;
    game.script("GameMain", "function GameMain.Start() length = Vector2(3, 4).magnitude end");
    game.frames(1);
    Ref<LuaState> state = LuaScriptMgr::Instance->getLuaState();
    state->lend();
    EXPECT_THROW(GameMain::Instance()->StartLuaLoading(), Error);
    EXPECT_THROW(GameMain::Instance()->loadMainLua(), Error);
    EXPECT_THROW(LuaScriptMgr::Instance->loadLuas(), Error);
    EXPECT_THROW(state->Start(), Error);
    state->takeBack();
    game.frames(5);
    EXPECT_EQ(global("length"), "5");

    Ref<ScriptFunction> lend = state->native("lend", +[] { ScriptState::running()->lend(); });
    EXPECT_THROW(state->compile("local lend = ... lend()", "=test")->call({lend}), ScriptError);
    EXPECT_FALSE(state->isLent());
}

TEST(StartTest, ScriptsReachTheServicesThroughTheMainComponent) {
    Game game;
    game.script("GameMain", "function GameMain.Start(main) _G.main = main end");
    SceneObject::make("lightCamera")->add<Camera>();
    Ref<SceneObject> box = SceneObject::make("box");
    box->add<BoxCollider>();
    game.frames(6);
    const char* ray = "main:cameraRaycastAllHit2(0, Vector3(0, 0, -5), Vector3(0, 0, 0), 10, ";
    struct {
        std::string before, expression, answer;
    } cases[] = {
        {"", "main:isSelectServerSceneLoad()", "true"},
        {"main:unloadSelectServerScene()", "main:isSelectServerSceneLoad() or main:get_dengluAB().activeSelf", "false"},
        {"main:setRenderLevel(nil, 1)", "main.bShadow or main:getLightCamera().activeSelf", "false"},
        {"main.bShadow = true", "main._bShadow and main:getLightCamera().activeSelf", "true"},
        {"main.bRealTimeShadowCamera = true", "main._bRealTimeShadowCamera", "true"},
        {"main:ssetPlatType(3)", "GameMain.loginSDKfromPC() and GameMain.platType", "3"},
        {"", "main.gameuiPanel ~= nil and main:getSDK() == main.m_Sdk and GameMain.InitLuased", "true"},
        {"GameMain.flag6 = false", ray + std::string("1).Count"), "1"},
        {"", ray + std::string("32).Count"), "0"},
    };
    for (auto& [before, expression, answer] : cases) {
        LuaScriptMgr::Instance->DoString(before, "=test");
        EXPECT_EQ(global(expression), answer) << expression;
    }
}

struct TouchTest : ::testing::Test {
    void SetUp() override {
        game.frames(6);
        DorvoGame::touchEnabled = true;
    }
    /// Notes every event of a name.
    void listen(const std::string& name) {
        DorvoCore::game->addEventListener(
            name, [this](DorvoEvent& event) { heard.push_back(Ref<DorvoEvent>(&event)); }, "test");
    }
    Game game;
    std::vector<Ref<DorvoEvent>> heard;
};

TEST_F(TouchTest, AFingersSlidesHaveTheirMainDirection) {
    listen(DorvoEventEnum::touchMoveEvent);
    struct Case {
        Vector2 way;
        std::int32_t direction;
    } cases[] = {
        {{30, 4}, Dir::Right},   {{-30, 4}, Dir::Left},   {{4, 30}, Dir::Top},
        {{4, -30}, Dir::Bottom}, {{20, 20}, Dir::Bottom}, {{0.05f, 0.05f}, 0},
    };
    for (const Case& one : cases) {
        heard.clear();
        Input::fingerDown(1, {300, 300});
        game.frames(1);
        Input::fingerMove(1, Vector2(300) + one.way);
        game.frames(1);
        Input::fingerUp(1, Vector2(300) + one.way);
        game.frames(2);
        ASSERT_EQ(heard.size(), one.direction ? 1 : 0) << one.way.x << " " << one.way.y;
        if (one.direction) {
            EXPECT_EQ(heard[0]->data.int32(), one.direction);
        }
    }
}

TEST_F(TouchTest, TwoFingersAreReportedInEveryFrame) {
    listen(DorvoEventEnum::twoTouchMoveEvent);
    Input::fingerDown(1, {100, 100});
    Input::fingerDown(2, {400, 400});
    game.frames(1);
    Input::fingerMove(1, {60, 100});
    Input::fingerMove(2, {440, 400});
    game.frames(1);
    DorvoGame::touchEnabled = false;
    game.frames(1);
    ASSERT_EQ(heard.size(), 3);
    EXPECT_EQ(heard[1]->data2.int32(), Dir::Left);
    EXPECT_EQ(heard[1]->data5.int32(), Dir::Right);
    EXPECT_EQ(heard[2]->data2.int32(), 0);
}

TEST_F(TouchTest, NoWayJumpsWhenFingersLandAndLeave) {
    listen(DorvoEventEnum::touchMoveEvent);
    listen(DorvoEventEnum::twoTouchMoveEvent);
    // clang-format off
    struct { const char* what; void (*happen)(); Vector2 way; } steps[] = {
        {"one lands", [] { Input::fingerDown(1, {100, 100}); }, {0, 0}},
        {"another lands", [] { Input::fingerDown(2, {400, 400}); }, {0, 0}},
        {"the first pinches", [] { Input::fingerMove(1, {150, 100}); }, {50, 0}},
        {"the second leaves", [] { Input::fingerUp(2, {400, 400}); }, {0, 0}},
        {"the first rests", [] {}, {0, 0}},
        {"the second is back", [] { Input::fingerDown(2, {300, 500}); }, {0, 0}},
        {"the first leaves", [] { Input::fingerUp(1, {150, 100}); }, {0, 0}},
        {"a third takes its place", [] { Input::fingerDown(3, {50, 50}); }, {0, 0}},
        {"the third leaves", [] { Input::fingerUp(3, {50, 50}); }, {0, 0}},
        {"the second rests", [] {}, {0, 0}},
        {"the second slides", [] { Input::fingerMove(2, {300, 520}); }, {0, 20}},
    };
    // clang-format on
    for (auto& step : steps) {
        heard.clear();
        step.happen();
        game.frames(1);
        Vector2 way(0);
        for (const Ref<DorvoEvent>& event : heard) {
            bool isSingle = event->name == DorvoEventEnum::touchMoveEvent;
            way += isSingle ? event->data2.vector2() : event->data3.vector2() + event->data6.vector2();
        }
        EXPECT_EQ(way, step.way) << step.what;
    }
}

TEST_F(TouchTest, AShakeIsAJumpOfTheVerticalAcceleration) {
    listen(DorvoEventEnum::shakePhoneEvent);
    AppPanels::setShakePhoneEnabled(true, 2, false);
    game.frames(1);
    struct {
        float acceleration;
        std::size_t shakes;
    } cases[] = {{1.5f, 0}, {-0.5f, 1}, {-0.5f, 1}, {1, 1}, {3, 2}};
    for (auto& one : cases) {
        Input::accelerate({9, one.acceleration, 9});
        game.frames(1);
        EXPECT_EQ(heard.size(), one.shakes) << one.acceleration;
    }
    AppPanels::setShakePhoneEnabled(false, 2, false);
    Input::accelerate({0, -3, 0});
    game.frames(1);
    EXPECT_EQ(heard.size(), 2);
}

TEST_F(TouchTest, LosingTheFocusAndThenPausingIsOnePause) {
    listen("ApplicationPause");
    listen("ApplicationFocus");
    World::setFocused(false);
    World::setPaused(true);
    game.frames(1);
    World::setPaused(false);
    World::setFocused(true);
    game.frames(1);
    ASSERT_EQ(heard.size(), 2);
    EXPECT_EQ(heard[0]->name, "ApplicationPause");
    EXPECT_EQ(heard[1]->name, "ApplicationFocus");
}

TEST_F(TouchTest, WhoHearsOfTheReturnFindsTheServersClockUpToDate) {
    TimeManager::Instance()->startServerTime();
    DorvoTimeUtils::setServerTime(1'000'000);
    std::int64_t found = 0;
    DorvoCore::game->addEventListener(
        "ApplicationFocus", [&](DorvoEvent&) { found = DorvoTimeUtils::serverTime(); }, "test");
    World::setPaused(true);
    Clock::skip(600);
    World::setPaused(false);
    EXPECT_EQ(found, 1'600'000);
}

}  // namespace
}  // namespace dorvo
