/*
 * Brings the app to a state in which a test can act on it, and opens a way into its script state.
 * The constructor runs frames until the scripts have started and the loading UI exists, clears
 * away what would cover the screen, and only then begins to collect logged errors, which TearDown
 * expects to be empty. startSampleGame needs give before lua, since the chunk it runs names the
 * global that give has set.
 */
#include "support/UiTest.h"

#include "app/GameMain.h"
#include "app/GameuiPanel.h"
#include "config/DorvoEngConfig.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/script/ScriptFunction.h"
#include "engine/script/ScriptState.h"
#include "resources/ResManager.h"
#include "script/LuaScriptMgr.h"
#include "script/LuaState.h"
#include "support/Frames.h"
#include "ui/DorvoUIRoot.h"

namespace dorvo::testing {

UiTest::UiTest() {
    if (canvas) canvas->destroyNow();
    Screen::setSize(DorvoUIRoot::c_DesignScreenWidth, DorvoUIRoot::c_DesignScreenHeight);
    EXPECT_TRUE(framesUntil([] { return DorvoEngConfig::scriptsStarted; }, 30));
    EXPECT_TRUE(framesUntil([] { return DorvoUIRoot::Instance()->getUILoading() != nullptr; }, 30));
    ResManager::laterDisposeResBool = false;  // what is let go goes at once, unless a test wants the countdown
    LoginScreens::hideLoadingScreen();
    GameMain::Instance()->login.hideAnimation();
    GameMain::Instance()->panels.repairPanel->hide();
    canvas = SceneObject::makeRect("canvas", DorvoUIRoot::Instance()->sceneContainer->rectTransform());
    canvas->rectTransform()->setSizeDelta({Screen::width(), Screen::height()});
    frames(1);
    // Listening begins last, so what the app logs while it starts up doesn't count against the
    // test here.
    listener_ = log::listen([this](const log::Line& line) {
        if (line.kind >= log::Kind::error) errors += line.message + "\n";
    });
}

void UiTest::TearDown() {
    TouchScreen::TearDown();
    // The listener holds this fixture's address, so it has to go before the fixture does.
    log::stopListening(listener_);
    EXPECT_EQ(errors, "");
}

void UiTest::startSampleGame() {
    using Copy = std::filesystem::copy_options;
    std::filesystem::copy(contentFolder() + "/game", game.folder / "scripts",
                          Copy::recursive | Copy::overwrite_existing);
    give("main", GameMain::Instance());
    EXPECT_EQ(lua(std::string(view(Files::read(game.folder / "scripts/GameMain.lua"))) + "\nGameMain.Start(main)"), "");
    EXPECT_TRUE(framesUntil([] { return SceneObject::find("dressingRoom(Clone)") != nullptr; }, 60));
    frames(2);
}

std::string UiTest::lua(const std::string& chunk) {
    try {
        return LuaScriptMgr::Instance->getLuaState()->run(chunk, "=test").toText();
    } catch (const ScriptError& error) {
        return error.what();
    }
}

void UiTest::give(const std::string& name, const Value& value) {
    // rawset passes over a __newindex that the globals' metatable may have.
    Value setter = LuaScriptMgr::Instance->getLuaState()->run("return function(k, v) rawset(_G, k, v) end", "=test");
    setter.as<ScriptFunction>()->call({name, value});
}

}  // namespace dorvo::testing
