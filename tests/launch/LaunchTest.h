#pragma once
#include <gtest/gtest.h>

#include <algorithm>

#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "config/DorvoLang.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/object/Text.h"
#include "engine/platform/NativeSide.h"
#include "engine/scene/World.h"
#include "engine/threads/Worker.h"
#include "engine/time/Clock.h"
#include "engine/ui/Text.h"
#include "host/Start.h"
#include "script/LuaScriptMgr.h"
#include "support/ContentServer.h"
#include "support/Frames.h"
#include "support/Program.h"
#include "ui/popups/DorvoPopupwin.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo::testing {

inline const HttpAnswer loginPage{"<html>Welcome to our hotel</html>"};

/// The launch in the test's own process, with a server that can be made to misbehave.
struct LaunchTest : ::testing::Test {
    LaunchTest() {
        server.leaveOutSamples();
        publish("first");
    }
    ~LaunchTest() override {
        Platform::current = Platform::Kind::windowsPlayer;  // a phone would end the process
        World::callQuitHooks();
        Worker::joinAll(5);
    }

    /// The game's only script says which edition it is.
    void write(const std::string& edition) {
        server.script("GameMain", "function GameMain.Start() edition = '" + edition + "' end");
    }
    void publish(const std::string& edition) {
        write(edition);
        published = server.publish();
    }
    /// The same in a package, which the app must fetch.
    void patch(const std::string& edition) {
        write(edition);
        published = server.publishPatch();
    }
    /// An earlier run of the app, until its scripts had started.
    void installAndPlay() {
        server.script("GameMain", "function GameMain.Start(main) main:quitGame() end");
        published = server.publishPatch();
        runProgram({"--headless", "--frames", "1800", "--content", server.app(), "--data", data.path()});
    }
    void launch(const std::string& platform = "windows") {
        log::setPrinting(false);
        start(Options::read({"--content", server.app(), "--data", data.path(), "--platform", platform}));
        Screen::setSize(640, 1136);
    }
    void phoneSays(const std::string& json) {
        Files::write(data / "sdk.json", json);
        NativeSide::load(data / "sdk.json");
    }

    static Ref<DorvoPopupwin> dialog() { return DorvoPopupwinManager::Instance()->getMaxConfirmPopId(); }
    static std::string textAt(const SceneObject& object, const std::string& name) {
        for (const Ref<Text>& text : object.getBelow<Text>(false))
            if (text->sceneObject().name() == name) return text->text();
        return "";
    }
    /// Runs until the game has started or a dialog waits. Answers the edition or the dialog's text.
    static std::string outcome() {
        auto words = [] { return DorvoCore::uiRoot && dialog() ? textAt(dialog()->sceneObject(), "txt") : ""; };
        if (!framesUntil([&] { return DorvoEngConfig::scriptsStarted || !words().empty(); }, 60)) return "nothing";
        if (!words().empty()) return words();
        return LuaScriptMgr::Instance->getLuaState()->run("return tostring(edition)", "=test").text();
    }
    static void runFor(double seconds) {
        const double end = Clock::realTime() + seconds;
        const std::int64_t lastFrame = Clock::frame() + 12;
        framesUntil([&] { return Clock::realTime() > end && Clock::frame() > lastFrame; }, 60);
    }
    /// With a finger, once the widget has come to rest.
    static void tap(const SceneObject& object, const std::string& name) {
        runFor(0.5);
        for (const Ref<RectTransform>& place : object.getBelow<RectTransform>(false)) {
            if (place->sceneObject().name() != name) continue;
            const Vector2 point(DorvoCore::uiCamera->worldToScreen(place->position()));
            Input::fingerDown(1, point);
            World::frame();
            Input::fingerUp(1, point);
            return World::frame();
        }
        ADD_FAILURE() << "there is no " << name;
    }
    static void answer(const std::string& button) {
        Ref<DorvoPopupwin> asking = dialog();
        tap(asking->sceneObject(), button);
        EXPECT_TRUE(framesUntil([&] { return !asking || World::isQuitting(); }, 30));
    }
    /// Lets the time-outs of so many seconds run out.
    static void skip(int seconds) {
        Clock::setStep(1);
        while (seconds-- > 0) World::frame();
        Clock::setStep(0);
    }
    std::size_t asked(const std::string& ending, const HttpServer* other = nullptr) const {
        return std::ranges::count_if((other ? *other : server.http).questions(),
                                     [&](const HttpQuestion& one) { return one.path.ends_with(ending); });
    }
    static std::string addressOf(const HttpServer& one) { return "127.0.0.1:" + std::to_string(one.port()); }
    /// Some attributes more in the app's configuration.
    void configure(const std::string& attributes) {
        const std::string path = server.app() + "/resources/config/AppConfig.xml";
        Files::write(path, text::replace(Files::readText(path), "<AppConfig ", "<AppConfig " + attributes + " "));
    }
    /// Some fields more in its pack configuration.
    void pack(const std::string& fields) {
        const std::string path = server.app() + "/resources/PackConfig.data";
        Files::write(path, text::replace(Files::readText(path), "\"Product_Name\"", fields + ", \"Product_Name\""));
    }

    ContentServer server;
    packing::Publication::Outcome published;
    TemporaryFolder data;
};

}  // namespace dorvo::testing
