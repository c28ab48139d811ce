/*
 * Drives the repair panel by taps and by Lua, and checks which windows show, which cached files
 * are left and what reaches a local server. The fixture fills the cache with small files, points
 * the log upload at that server and counts repairs by a line in the log. `shown` and `cached` give
 * names in a fixed order, so one string comparison covers a whole state.
 */
#include "../../tools/serving/HttpServer.h"
#include "app/GameMain.h"
#include "app/GameuiPanel.h"
#include "config/CacheFolder.h"
#include "config/DorvoEngConfig.h"
#include "config/DorvoLang.h"
#include "config/DorvoVer.h"
#include "engine/drawing/Screen.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/object/Text.h"
#include "engine/scene/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "support/Frames.h"
#include "support/Pictures.h"
#include "support/RecordingSDK.h"
#include "support/UiTest.h"
#include "ui/DorvoComponent.h"

namespace dorvo {
namespace {

class RepairPanelTest : public testing::UiTest {
protected:
    RepairPanelTest() {
        give("panel", panel);
        lua("panel:show(false)");
        server.answer("/log", {"ok"});
        DorvoVer::setUpdatelog_url(server.url("/log"));
        for (const char* file :
             {"outLog.txt", "config/a.xml", "update/1.pkg", "lua.zip", "exp/1/exp.pkg", "photos/me.png"})
            Files::write(CacheFolder::path + "/" + file, "x");
        // The listener owns a share of the counter, so a line that comes after the fixture is gone
        // still has a valid number to raise.
        log::listen([count = repairs](const log::Line& line) { *count += line.message == "quitttttttttttttttt"; });
    }

    // `path` must lead to an object, as the result of `find` is used unchecked.
    SceneObject& part(const std::string& path) { return panel->transform().find(path)->sceneObject(); }
    std::string textOf(const std::string& path) { return part(path).get<Text>()->text(); }
    // Taps the middle of the button's rectangle. The matrix brings it into the panel's space,
    // whose origin is taken to be the middle of the screen, with one unit to a pixel: on a 640 by
    // 1136 screen, (0, -100) is tapped at (320, 468).
    void push(const std::string& path) {
        settle();
        RectTransform& button = *part(path).rectTransform();
        Rect rect = button.rect();
        Vector4 middle(rect.x + rect.width / 2, rect.y + rect.height / 2, 0, 1);
        tap(Vector2(button.matrixTo(panel->transform()) * middle) + Vector2(Screen::width(), Screen::height()) / 2.0f);
        frames(2);
    }
    /// The names of what shows directly below an object.
    std::string shown(const std::string& path = "") {
        Transform& parent = path.empty() ? panel->transform() : part(path).transform();
        std::string names;
        for (std::int32_t i = 0; i < parent.childCount(); ++i)
            if (SceneObject& child = parent.child(i)->sceneObject(); child.isActiveInHierarchy())
                names += (names.empty() ? "" : " ") + child.name();
        return names;
    }
    // Says nothing of `outLog.txt`, which the constructor writes too.
    static std::string cached() {
        std::string names;
        for (const char* file : {"config/a.xml", "update/1.pkg", "lua.zip", "exp/1/exp.pkg", "photos/me.png"})
            if (Files::isFile(CacheFolder::path + "/" + file)) names += (names.empty() ? "" : " ") + std::string(file);
        return names;
    }
    bool isUploaded() {
        return testing::framesUntil([&] { return !server.questions().empty(); });
    }

    const std::string everything = "config/a.xml update/1.pkg lua.zip exp/1/exp.pkg photos/me.png";
    Ref<GameuiPanel> panel = GameMain::Instance()->panels.repairPanel;
    testing::HttpServer server;
    std::shared_ptr<int> repairs = std::make_shared<int>(0);
};

TEST_F(RepairPanelTest, WindowsOpenAndCloseAlsoWithoutScripts) {
    // The same path must work before and after the scripts have started.
    for (bool scripts : {false, true}) {
        DorvoEngConfig::scriptsStarted = scripts;
        push("btnXF");
        EXPECT_EQ(shown(), "bg btnXF confirmWin2");
        EXPECT_EQ(shown("confirmWin2"), "bg txtTitle c xf txtInfo btnClose");
        EXPECT_EQ(textOf("confirmWin2/txtInfo"), DorvoLang::s33);
        EXPECT_TRUE(testing::screenLooksLike("repair_first"));
        push("confirmWin2/c");
        EXPECT_EQ(shown(), "btnXF");

        push("btnXF");
        // In spite of its name this button leads on to the confirmation; `c` is the one that
        // closes the window.
        push("confirmWin2/btnClose");
        EXPECT_EQ(shown(), "bg btnXF confirmWin");
        EXPECT_EQ(shown("confirmWin"), "bg bg2 txtTitle txtInfo btnClose btnOK");
        EXPECT_EQ(textOf("confirmWin/txtInfo"), DorvoLang::s92);
        EXPECT_TRUE(testing::screenLooksLike("repair_confirmation"));
        push("confirmWin/btnClose");
        EXPECT_EQ(shown(), "btnXF");
    }
    push("btnXF");
    DorvoBehaviour::sendAppEvent("quitGameEvent");
    EXPECT_EQ(shown(), "btnXF");

    // Hidden while a window is open, it works as before when it comes back.
    push("btnXF");
    lua("panel:showUploadLog() panel:hide() panel:show(false)");
    push("btnXF");
    EXPECT_EQ(shown(), "bg btnXF confirmWin2");
    // Opening and closing windows alone must neither delete nor upload anything.
    EXPECT_EQ(cached(), everything);
    EXPECT_TRUE(server.questions().empty());
}

TEST_F(RepairPanelTest, AnOpenWindowKeepsTouchesFromTheGame) {
    int clicks = 0;
    box("game", {0, 0, 100, 100})->add<DorvoComponent>()->addEventListener("onClickEvent", [&](DorvoEvent&) {
        ++clicks;
    });
    click({50, 50});
    push("btnXF");
    // The open window takes this click, so the count stays at the one from before.
    click({50, 50});
    EXPECT_EQ(clicks, 1);
}

TEST_F(RepairPanelTest, TheRepairCountsDownOnceAndEmptiesOnlyTheDownloads) {
    for (const char* button : {"btnXF", "confirmWin2/btnClose", "confirmWin/btnOK"}) push(button);
    EXPECT_EQ(shown(), "bg btnXF uploadWin");
    EXPECT_TRUE(testing::screenLooksLike("repair_countdown"));
    std::string counted;
    // The last `push` has already run two frames of the countdown.
    int frame = 2;
    for (; *repairs == 0 && frame < 300; ++frame, frames(1)) {
        // Calling this on the button in mid-count must not stop the countdown.
        if (frame == 40) part("confirmWin/btnOK").get<DorvoComponent>()->disposeClickEvt();
        std::string text = textOf("uploadWin/txtInfo");
        // Adds a digit only when it changes: texts that end in 5, 5, 4 make "54".
        if (!counted.ends_with(text.back())) counted += text.back();
        EXPECT_EQ(text, DorvoLang::s32 + " ... " + counted.back());
        ASSERT_EQ(cached(), everything);
    }
    EXPECT_EQ(counted, "54321");
    // Five digits of about 30 frames each.
    EXPECT_NEAR(frame, 150, 8);
    EXPECT_EQ(cached(), "photos/me.png");
    ASSERT_TRUE(isUploaded());
    // Time enough for a second repair or upload to show, if one were started.
    frames(70);
    EXPECT_EQ(*repairs, 1);
    EXPECT_EQ(server.questions().size(), 1u);
}

TEST_F(RepairPanelTest, ScriptsOpenTheUploadWhoseButtonsDoWhatTheySay) {
    lua("panel:hide() panel:showUploadLog()");
    frames(2);
    EXPECT_EQ(shown(), "uploadWin");
    EXPECT_EQ(textOf("uploadWin/btnXiuFu/Label"), DorvoLang::s200);
    EXPECT_EQ(textOf("uploadWin/btnClose2/Label"), DorvoLang::s22);
    push("uploadWin/btnXiuFu");
    EXPECT_EQ(shown(), "");
    ASSERT_TRUE(isUploaded());
    EXPECT_EQ(server.questions()[0].fields().at(1).fileName, "outLog.txt");
    EXPECT_EQ(cached(), everything);

    lua("GameMain.Instance():removeAllCache()");
    EXPECT_EQ(cached(), "exp/1/exp.pkg photos/me.png") << "scripts keep the expansion";
    lua("panel:showUploadLog()");
    push("uploadWin/btnClose2");
    // The repair also takes the expansion, which `removeAllCache` had left.
    EXPECT_EQ(*repairs, 1);
    EXPECT_EQ(cached(), "photos/me.png");
}

TEST_F(RepairPanelTest, TheNetworkCheckNamesEachAddressOnce) {
    testing::RecordingSDK& sdk = testing::RecordingSDK::install();
    // Without the backslashes, JSON that is nested as text reads like the patterns below.
    auto sent = [&] { return text::replace(sdk.take(), "\\", ""); };
    // The lists belong to the class, not to the panel, and may hold addresses from before.
    lua("GameuiPanel.clearReport() GameuiPanel.clearSocket()");
    push("btnXF");
    panel->onXFclickHandle123();
    push("confirmWin2/btnClose2");
    EXPECT_EQ(part("confirmWin2/xf").get<Image>()->sprite()->name(), "denglu-003");
    std::string record = sent();
    EXPECT_NE(record.find(R"({"url":[],"socket":[],"game":{"projectId":"30",)"), record.npos) << record;
    EXPECT_NE(record.find(R"("channelVersion":"","userId":"","serverId":""}})"), record.npos) << record;

    lua(R"(for _, url in ipairs{"http://a/b?t=1", "http://a/b?t=2", "", "http://c"} do GameuiPanel.addReportURL(url) end
           for _, host in ipairs{"h", "h", ""} do GameuiPanel.addSocket(host, 80) end
           panel:netCheck("ann", "s7"))");
    record = sent();
    // Of four addresses two are left: what follows the question mark is dropped, so the first two
    // are one, and the empty one is skipped. The two equal hosts give a single "h:80".
    EXPECT_NE(record.find(R"({"url":["http://a/b","http://c"],"socket":["h:80"],)"), record.npos) << record;
    EXPECT_NE(record.find(R"("userId":"ann","serverId":"s7"}})"), record.npos) << record;
}

TEST_F(RepairPanelTest, InAPlayerTheRepairEndsTheApp) {
    DorvoDebug::isEditor = false;
    lua("panel:hide() panel:showUploadLog()");
    EXPECT_FALSE(World::isQuitting());
    // Elsewhere a repair is counted by its log line; outside the editor the app itself must quit.
    push("uploadWin/btnClose2");
    EXPECT_TRUE(World::isQuitting());
    EXPECT_EQ(cached(), "photos/me.png");
}

}  // namespace
}  // namespace dorvo
