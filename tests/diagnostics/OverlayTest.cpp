/*
 * Works the profiler overlay as a player would, by tapping its drawn controls, and checks what it
 * shows through the "name:value" lines it hands out. The fixture switches drawing on and runs one
 * frame, so each test starts with the overlay up. Much of the state lives in statics that the
 * panel and the game share, such as the log switch, the clock and the target frame rate, so tests
 * set them before the frames that should notice. Figures are read after enough frames have passed,
 * and a recording is checked by parsing the file it leaves.
 */
#include <fstream>

#include "../../tools/serving/HttpServer.h"
#include "config/CacheFolder.h"
#include "config/DorvoEngConfig.h"
#include "config/PackConfig.h"
#include "core/DorvoDebug.h"
#include "diagnostics/ProfilerPanel.h"
#include "diagnostics/ProfilerRecord.h"
#include "engine/data/Json.h"
#include "engine/files/Files.h"
#include "engine/object/Text.h"
#include "engine/panels/Panel.h"
#include "engine/time/Clock.h"
#include "engine/time/Profiler.h"
#include "engine/ui/controls/Button.h"
#include "support/Frames.h"
#include "support/PanelControls.h"
#include "support/UiTest.h"

namespace dorvo {
namespace {

using testing::panelControl;

class OverlayTest : public testing::UiTest {
protected:
    OverlayTest() {
        // Members are initialised before this body runs, so ProfilerPanel::profile has to be set
        // by the time the UiTest base is built.
        ProfilerPanel::isDrawn = true;
        frames(1);
    }

    /// What stands behind "name:".
    std::string counter(const std::string& name) const {
        // The colon is part of the match, so a name that merely begins another name does not find
        // it; the first matching line wins.
        for (const std::string& line : panel->getGUIStr())
            if (line.starts_with(name + ":")) return line.substr(name.size() + 1);
        // This text holds no number, so count() throws in std::stoi and a renamed line cannot pass
        // for a zero.
        return "no such line";
    }
    // std::stoi stops at the first character that is no digit, so a value such as "120/7" counts
    // as 120.
    int count(const std::string& name) const { return std::stoi(counter(name)); }
    // The caption of the button is made of live figures, so it is put together at the moment of
    // the tap.
    void openWindow() { tap(panelControl(panel->memory + "/" + counter("framerate"))); }

    Ref<ProfilerPanel> panel = ProfilerPanel::profile;
};

TEST_F(OverlayTest, ItRulesTheLogWhileItShowsAndTakesOnlyItsOwnTouches) {
    int gameClicks = 0;
    box("game", {0, 0, 640, 1136})->add<Button>()->onClick().add([&](const Value&) { ++gameClicks; });
    DorvoDebug::enabled = true;
    frames(1);
    // The overlay has switched the log off within one frame, although the test had just switched
    // it on.
    EXPECT_TRUE(panel->cpu && !DorvoDebug::enabled);
    tap(panelControl("cpu"));
    EXPECT_TRUE(DorvoDebug::enabled);
    // Of these taps just this one misses the overlay's controls and reaches the full-screen game
    // button, hence the single click expected below.
    tap({90, 1114});  // beside it
    openWindow();
    tap(panelControl("renderLevel:3"));
    EXPECT_EQ(gameClicks, 1);

    // The hook leaves a global behind, which shows that the tap on "gc" got through to the
    // scripts.
    lua("DorvoLuaHooks = DorvoLuaHooks or {} function DorvoLuaHooks.leftBtnClick2() collected = true end");
    tap(panelControl("gc"));
    EXPECT_EQ(lua("return collected"), "True");

    testing::HttpServer server;
    server.answer("/log", {"ok"});
    PackConfig::GetInstance()->Log_Report_URL = server.url("/log");
    // The address and the log file are both in place before the tap that starts the upload.
    Files::write(CacheFolder::path + "/outLog.txt", "a line");
    tap(panelControl("upload"));
    EXPECT_TRUE(testing::framesUntil([] { return ProfilerPanel::uploadProValue == 100; }, 20));

    tap(panelControl("disabled"));
    frames(1);
    EXPECT_TRUE(!panel->isEnabled() && !DorvoDebug::enabled && Panels::pieces().empty());
}

TEST_F(OverlayTest, ItsFiguresFollowTheGameAndAgreeWithTheSystem) {
    // The 7 comes back as the end of the memory line. Garbage is collected here and again below,
    // so that dead objects do not blur the counts.
    lua("LuaToolUtils = {getMem = function() return 7 end} DorvoLuaIO.profilerLuaStr = 'hi' collectgarbage()");
    frames(100);
    int timers = count("timeCount"), objects = count("objects"), children = count("uiChilds");
    give("canvas", canvas);
    lua(R"(kept = {}
           for i = 1, 40 do kept[i] = SceneObject.New('kept') kept[i].transform:SetParent(canvas.transform) end
           DorvoCore.game:setInterval(function() end, 50) collectgarbage())");
    frames(100);
    EXPECT_EQ(count("timeCount"), timers + 1);
    // The tolerance leaves room for a few objects that come or go by themselves.
    EXPECT_NEAR(count("objects"), objects + 41, 4);
    EXPECT_EQ(count("uiChilds"), children + 40);
    EXPECT_NEAR(count("framerate"), 30, 1);
    EXPECT_EQ(counter("lua out"), "hi");
    EXPECT_TRUE(counter("memory").ends_with("/7"));

    std::string word;
    // The word after "VmRSS:" is the resident size in kB, and the break leaves it in `word`;
    // dividing by 1024 gives the megabytes the panel shows.
    for (std::ifstream status("/proc/self/status"); status >> word;)
        if (word == "VmRSS:" && status >> word) break;
    EXPECT_NEAR(count("memory") / (std::stod(word) / 1024), 1, 0.15);

    // Progress does not run backwards: 0.125 after 0.5 leaves 50 standing.
    for (auto [progress, shown] : {std::pair{0.5f, 50}, {0.125f, 50}, {1.0f, 100}}) {
        ProfilerPanel::onPress(progress);
        EXPECT_EQ(ProfilerPanel::uploadProValue, shown);
    }
}

TEST_F(OverlayTest, TheRateIsOfRealFramesAndNoneWhileTimeStandsStill) {
    DorvoEngConfig::targetFrameRate = 45;
    const struct {
        double scale, step;
        int measured, forBudgets;
    } cases[] = {{1, 0.016, 62, 62}, {0, 0.016, 0, 45}, {0.01, 0.048, 20, 20}, {3, 0.19, 5, 45}, {1, 0.16, 6, 6}};
    for (const auto& one : cases) {
        Clock::setScale(one.scale);
        Clock::setStep(one.step);
        // At least 0.4 s of real time passes in each case, whatever the scale: a step of 0.19
        // makes 2 + 3 = 5 frames.
        frames(int(0.4 / one.step) + 3);
        EXPECT_EQ(count("framerate"), one.measured) << one.scale;
        EXPECT_EQ(lua("return ProfilerPanel.getFps()"), std::to_string(one.forBudgets)) << one.scale;
        EXPECT_TRUE(counter("timeScale").starts_with(text::of(float(one.scale)) + "/"));
    }
}

TEST_F(OverlayTest, ItHidesObjectsByPathAndListsTheRoots) {
    Ref<SceneObject> root = SceneObject::make("zoo");
    // The trailing spaces matter. An exact name goes first, so "zoo/cat" leaves "cat " alone,
    // while "zoo/dog" has no exact match and hides "dog ".
    Ref<SceneObject> plain = box("cat", {}, root), twin = box("cat ", {}, root), padded = box("dog ", {}, root);
    EXPECT_EQ(lua("for _, path in ipairs{'zoo/cat', 'zoo/dog', 'zoo/none'} do ProfilerPanel.hideObj(path) end"), "");
    EXPECT_TRUE(!plain->isActive() && twin->isActive() && !padded->isActive() && root->isActive());

    // A second root of the same name is listed by printTopUI as well, but adds no second "zoo" to
    // getCurrentHierarchy.
    SceneObject::make("zoo");
    Panel window({300, 80, 200, 0}, "roots");
    ProfilerPanel::printTopUI(window);
    EXPECT_EQ(std::ranges::count(Panels::pieces(), "zoo", &Panels::Piece::text), 2);
    EXPECT_EQ(std::ranges::count(Panels::pieces(), "cat", &Panels::Piece::text), 0);
    EXPECT_EQ(Panels::pieces().back().look.size, 15);
    EXPECT_EQ(std::ranges::count(ProfilerPanel::getCurrentHierarchy(), "zoo"), 1);
}

TEST_F(OverlayTest, ARecordingHasFiveSecondsOfFramesWhoseStepsFillThem) {
    openWindow();
    tap(panelControl("profier"));
    // The second tap must not add a second recorder.
    tap(panelControl("profier"));
    ASSERT_EQ(panel->sceneObject().getAll<ProfilerRecord>().size(), 1u);
    Ref<ProfilerRecord> record(panel->sceneObject().get<ProfilerRecord>());
    EXPECT_EQ(record->m_DebugInfo, "<color=blue>5s后开始保存Profiler日志</color>");
    panel->showPanel = false;
    // 170 frames are about 5.7 s, past the five seconds of waiting; the 150 after them lead past
    // the five of recording.
    frames(170);
    EXPECT_EQ(record->m_DebugInfo, "<color=red>5s后结束保存Profiler日志</color>");
    frames(150);
    std::vector<std::string> shown = text::split(record->m_DebugInfo, "保存完毕:");
    ASSERT_EQ(shown.size(), 2u);

    int recorded = 0, drawings = 0;
    std::int64_t inFrames = 0, inSteps = 0;
    Ref<List> events = json::parse(Files::readText(shown[1])).as<List>();
    for (const Value& entry : events->items) {
        Ref<Dictionary> event = entry.as<Dictionary>();
        // Events named "frame N" span whole frames and the others are steps inside them, so the
        // two sums of durations can be compared.
        std::string name = event->get("name").text();
        (name.starts_with("frame ") ? inFrames : inSteps) += event->get("dur").int64();
        recorded += name.starts_with("frame ");
        drawings += name == "layout and drawing";
    }
    EXPECT_NEAR(recorded, 152, 4);
    EXPECT_EQ(drawings, recorded);
    // Equal sums mean that the steps leave no gap in a frame and do not overlap.
    EXPECT_TRUE(inFrames > 0 && inSteps == inFrames);
    frames(300);
    // The reference turns false once the recorder has removed itself.
    EXPECT_FALSE(record || Profiler::isLogging());
}

}  // namespace
}  // namespace dorvo
