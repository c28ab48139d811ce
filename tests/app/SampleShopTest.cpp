/*
 * Plays the sample shop against a game server inside the test: login, a purchase, a lost
 * connection and a refused account. The fixture copies the sample into the game's folder and runs
 * that copy. For a purchase the test plays the server's part by hand, reading each message and
 * sending the reply before it waits for the status text. The last test does without the fixture
 * and gives the game a script of its own.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <filesystem>

#include "config/DorvoCore.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/platform/NativeSide.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/SoundClip.h"
#include "engine/ui/Text.h"
#include "media/DorvoSound.h"
#include "script/LuaConst.h"
#include "support/Frames.h"
#include "support/Game.h"
#include "support/GameServer.h"
#include "support/Pictures.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {
namespace {

using Server = testing::GameServer;

/// A copy of it, as somebody takes who begins a game with it.
struct SampleShopTest : ::testing::Test {
    SampleShopTest() {
        using Copy = std::filesystem::copy_options;
        // The scripts learn the port from the environment, so it is set before the first frame
        // runs.
        setenv("SHOP_PORT", std::to_string(server.port()).c_str(), 1);
        LuaConst::looseScripts = game.folder / "shop";
        std::filesystem::copy(testing::contentFolder() + "/samples/shop", LuaConst::looseScripts,
                              Copy::recursive | Copy::copy_symlinks);
        Screen::setSize(640, 1136);
    }
    void tap(Vector2 point) {
        Input::fingerDown(0, point);
        game.frames(1);
        Input::fingerUp(0, point);
        game.frames(20);
    }
    bool comesToSay(const std::string& words) {
        auto says = [&] {
            Ref<SceneObject> status = SceneObject::find("status");
            // The status object may not exist yet, which counts as not said.
            return status && status->get<Text>()->text() == words;
        };
        return testing::framesUntil(says, 20);
    }

    // Declared before `game`, so it is there first and goes last.
    Server server;
    testing::Game game;
};

TEST_F(SampleShopTest, APlayerLogsInAndBuysThroughAWindowAndADialog) {
    ASSERT_TRUE(server.accept());
    EXPECT_EQ(server.receive().value().body, Server::text("1") + Server::text("1")) << "the account and its token";
    server.send(server.frame(1000, Server::number(500, 4)));
    ASSERT_TRUE(comesToSay("Welcome!"));

    constexpr Vector2 secondRow{320, 750}, buy{440, 358}, yes{440, 420};
    for (Vector2 point : {secondRow, buy, yes}) tap(point);
    Server::Message order = server.receive().value();
    EXPECT_EQ(std::pair(order.id, order.body), std::pair(2000, Server::number(2, 4)));
    // Window and dialog are both closed before the server has answered the order.
    EXPECT_EQ(DorvoPopupwinManager::Instance()->getShowPopupTotal(), 0);

    // The reply repeats the 2 of the order and gives 488, which is 12 less than the 500 sent at
    // login.
    server.send(server.frame(2000, Server::number(2, 4) + Server::number(488, 4)));
    ASSERT_TRUE(comesToSay("Bought: Lucky gem 2"));
    Ref<DorvoSound> sound(DorvoCore::soundObj->transform().child(0)->sceneObject().get<DorvoSound>());
    EXPECT_TRUE(testing::framesUntil([&] { return sound->getAudioClip() != nullptr; }, 20));
    game.frames(20);
    EXPECT_TRUE(testing::screenLooksLike("shop"));

    server.hangUp();
    EXPECT_TRUE(comesToSay("The connection is lost"));
}

TEST_F(SampleShopTest, AnAccountThatIsRefusedIsTold) {
    const std::string phone = game.folder / "sdk.json";
    Files::write(phone, R"({"replies": {"doLogin": {"code": "101", "msg": "wrong password"}}})");
    // Loaded before any frame has run, so the login already meets this reply.
    NativeSide::load(phone);
    EXPECT_TRUE(comesToSay("Not logged in: wrong password"));
}

TEST(ForgottenSceneTest, TheAuthorIsToldWhyNothingWasLoaded) {
    testing::Game game;
    game.script("GameMain", R"(function GameMain.Start()
        local request = ResTempData.New()
        request.url, request.scene = "samples/shop/coin", "forgotten"
        DorvoLuaIO.addAudioSource():load(request)
    end)");
    std::atomic<bool> isTold = false;
    int listener = log::listen([&](const log::Line& line) {
        if (line.message.find("scene 'forgotten' isn't registered") != std::string::npos) isTold = true;
    });
    EXPECT_TRUE(testing::framesUntil([&] { return isTold.load(); }, 20));
    // The listener refers to `isTold`, so it must end before that variable does.
    log::stopListening(listener);
}

}  // namespace
}  // namespace dorvo
