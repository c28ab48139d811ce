#include "engine/drawing/Picture.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Files.h"
#include "engine/input/Input.h"
#include "engine/object/Text.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/events/EventSystem.h"
#include "support/Frames.h"
#include "support/GalleryTest.h"
#include "support/Program.h"

namespace dorvo {
namespace {

class WidgetPagesTest : public testing::GalleryTest {
protected:
    void type(const std::string& text) { Input::type(text), frames(2); }
    bool spriteComes(const std::string& path) {
        return testing::framesUntil([&] { return part(path)->get<Image>()->sprite() != nullptr; }, 30);
    }
};

TEST_F(WidgetPagesTest, TextsAndTheWayBack) {
    open("texts");
    touch("skip");
    click(middleOf("link") + Vector2(-240, 0));
    EXPECT_EQ(status(), "The link leads to player_7");
    EXPECT_TRUE(pageLooksLike("widgets_texts"));
    click(middleOf(screen->transform().find("back")->owner()));
    frames(1);
    EXPECT_FALSE(screen);
    EXPECT_TRUE(EventSystem::objectAt({526, 1056})->path().ends_with("surprise/label"));
}

TEST_F(WidgetPagesTest, Buttons) {
    open("buttons");
    ASSERT_TRUE(spriteComes("icon"));
    for (const char* path : {"count", "lock", "count", "icon"}) touch(path);
    settle(), press(middleOf("hold")), frames(20), release(middleOf("hold"));
    for (const char* expected : {"The music is off", "The music is on", "The music is off"}) {
        touch("music");
        EXPECT_EQ(status(), expected);
    }
    settle();
    EXPECT_EQ(lua("return page.get('count', 'DorvoButton').label"), "Taps: 1");
    EXPECT_TRUE(pageLooksLike("widgets_buttons"));
}

TEST_F(WidgetPagesTest, Dialogs) {
    open("dialogs");
    touch("ask");
    ASSERT_TRUE(testing::framesUntil([] { return SceneObject::find("okBtn") != nullptr; }, 30));
    frames(30);
    EXPECT_TRUE(pageLooksLike("widgets_dialogs"));
    click(middleOf(SceneObject::find("okBtn")));
    EXPECT_EQ(status(), "Bought");
}

TEST_F(WidgetPagesTest, Images) {
    open("images");
    for (const char* path : {"star", "heart", "gem"}) ASSERT_TRUE(spriteComes(path));
    ASSERT_TRUE(testing::framesUntil([&] { return part("cat")->get<RawImage>()->texture() != nullptr; }, 30));
    touch("liked");
    touch("ring");
    EXPECT_TRUE(testing::framesUntil([&] { return status() == "The ring is full"; }, 30));
    lua("page.get('spinner', 'DorvoImageFrame'):play()");
    frames(1);
    EXPECT_TRUE(pageLooksLike("widgets_images"));
}

TEST_F(WidgetPagesTest, Inputs) {
    open("inputs");
    touch("name"), type("Mei 美😀 Chen-Watanabe");
    EXPECT_EQ(status(), "Hello, Mei 美 Chen");
    touch("age"), type("1x7"), touch("password"), type("secret");
    EXPECT_EQ(status(), "Age: 17");
    touch("search/input"), type("straw hat"), touch("search/button");
    EXPECT_EQ(status(), "Looking for straw hat");
    settle();
    EXPECT_TRUE(pageLooksLike("widgets_inputs"));
}

TEST_F(WidgetPagesTest, Choices) {
    open("choices");
    const std::pair<const char*, const char*> taps[] = {
        {"hat", "Hat off"}, {"gloves", "Gloves on"}, {"size/large", "Size: Large"}};
    for (auto [path, expected] : taps) {
        touch(path);
        EXPECT_EQ(status(), expected);
    }
    touch("season");
    settle();
    EXPECT_TRUE(pageLooksLike("widgets_choices"));
    click(middleOf("season") - Vector2(0, 178));
    EXPECT_EQ(status(), "Season 3: Autumn");
}

TEST_F(WidgetPagesTest, Bars) {
    open("bars");
    touch("load"), frames(50);
    EXPECT_EQ(status(), "Loaded");
    const Vector2 handle = middleOf("volume/Handle Area/Handle"), quarter = middleOf("volume") - Vector2(123, 0);
    drag(handle, quarter), release(quarter);
    EXPECT_EQ(status(), "Volume 25");
    for (int i = 0; i < 3; ++i) touch("pages/btnNext");
    settle();
    EXPECT_TRUE(pageLooksLike("widgets_bars"));
}

TEST_F(WidgetPagesTest, Views) {
    open("views");
    frames(2);
    EXPECT_EQ(lua("page.get('letter', 'DorvoTextArea'):stop()"), "");
    auto slide = [&](const char* path, Vector2 way) {
        const Vector2 from = middleOf(path);
        settle(), drag(from, from + way), frames(10), release(from + way), frames(2);
    };
    auto shown = [&] { return part("album")->get<RawImage>()->texture(); };
    const Ref<Texture> first = shown();
    press(middleOf("album")), frames(1), release(middleOf("album"));
    EXPECT_EQ(shown(), first);
    drag(middleOf("album"), middleOf("album") + Vector2(60, 0), 1), frames(2), release(middleOf("album"));
    EXPECT_TRUE(first && shown() && shown() != first);

    slide("diary", {0, 70});
    EXPECT_GT(part("diary/content")->rectTransform()->anchoredPosition().y, 40);
    slide("map", {-80, 0});
    EXPECT_TRUE(status().starts_with("The room is at 0.")) << status();

    const Vector2 photo = middleOf("photo");
    for (float apart = 20; apart < 80; apart += 10, frames(1)) {
        auto finger = apart == 20 ? Input::fingerDown : Input::fingerMove;
        finger(1, photo - Vector2(apart)), finger(2, photo + Vector2(apart));
    }
    Input::releaseAll();
    EXPECT_GT(part("photo/content")->transform().localScale().x, 1);

    touch("walk"), frames(8), touch("walk");
    const float walked = part("lawn/cat")->rectTransform()->anchoredPosition().x;
    EXPECT_GT(walked, 30);
    frames(5);
    EXPECT_EQ(part("lawn/cat")->rectTransform()->anchoredPosition().x, walked);
    EXPECT_TRUE(pageLooksLike("widgets_views"));
}

TEST_F(WidgetPagesTest, Radar) {
    open("radar");
    touch("next"), settle();
    EXPECT_TRUE(pageLooksLike("widgets_radar"));
}

TEST_F(WidgetPagesTest, Joysticks) {
    open("joysticks");
    auto turnOf = [&](const char* path) {
        return std::remainder(part(path)->transform().localEulerAngles().z, 360.0f);
    };
    const Vector2 dial = middleOf("dial"), stick = middleOf("stick");
    drag(dial + Vector2(0, 80), dial + Vector2(-80, 0)), release(dial + Vector2(-80, 0));  // by a cell
    EXPECT_NEAR(turnOf("dial"), 90, 0.1);
    drag(dial + Vector2(0, 120), dial + Vector2(120, 120)), release(dial + Vector2(120, 120));  // by itself
    EXPECT_NEAR(turnOf("dial"), 45, 0.1);
    EXPECT_NEAR(turnOf("dial/qcard_star"), -45, 0.1);

    drag(stick, stick + Vector2(200, 60)), frames(45);  // which ends on the dial
    EXPECT_NEAR(turnOf("dial"), 45, 0.1);
    EXPECT_TRUE(pageLooksLike("widgets_joysticks"));
    release(stick + Vector2(200, 60));
    EXPECT_LT(glm::distance(middleOf("stick/knob"), stick), 0.1f);
}

TEST_F(WidgetPagesTest, Guide) {
    open("guide");
    for (const char* path : {"start", "third", "first", "third"}) touch(path);  // the third is covered both times
    settle();
    EXPECT_TRUE(pageLooksLike("widgets_guide"));
    touch("second");
    EXPECT_NE(status(), "Well done!");
    touch("third");
    EXPECT_EQ(status(), "Well done!");
}

TEST_F(WidgetPagesTest, Tips) {
    open("tips");
    touch("peek"), touch("peek"), touch("earn"), frames(30);
    EXPECT_FALSE(part("float")->isActive());
    press(middleOf("heart")), frames(3);
    EXPECT_TRUE(pageLooksLike("widgets_tips"));
    release(middleOf("heart")), frames(2);
    EXPECT_FALSE(part("tooltip")->isActive());
}

TEST(WidgetTourTest, ARecordedWalkThroughThePagesLogsNoErrorAndLeavesNothingLiving) {
    testing::TemporaryFolder folder;
    std::string touches;
    int taps = 0;
    auto tap = [&](int x, int y) {
        touches += R"({"at": )" + text::of(1 + 0.25 * taps++) + R"(, "tap": [)" + std::to_string(x) + ", " +
                   std::to_string(y) + "]}\n";
    };
    tap(526, 988);  // "Widgets"
    for (int tab = 0; tab < 15; ++tab) tap(76 + 122 * (tab % 5), 1010 - 58 * (tab / 5));
    tap(320, 952);  // "Radar", where the walk ends
    Files::write(folder / "touches", touches);
    testing::ProgramRun run =
        testing::runProgram({"--headless", "--step", "0.05", "--frames", "110", "--size", "640x1136", "--living",
                             "--data", folder / "data", "--scripts", testing::contentFolder() + "/game", "--input",
                             folder / "touches", "--screenshot", folder / "end.png"});
    EXPECT_EQ(run.status, 0);
    for (const char* fault : {"error:", "exception:"}) EXPECT_EQ(run.log.find(fault), run.log.npos) << run.log;
    EXPECT_NE(run.log.find("nothing is left living"), run.log.npos) << run.log;
    const Picture end = Picture::decode(Files::read(folder / "end.png")).value();
    EXPECT_LT(end.at(320, 935).g, end.at(442, 935).g - 30) << "its tab is the pink one";
}

/// What a listener does to the widget that it hears.
class EndingInsideEventsTest : public WidgetPagesTest, public ::testing::WithParamInterface<const char*> {
protected:
    void afresh(const std::string& page) {
        ASSERT_EQ(lua("local gallery = require 'widgets.gallery' gallery.show('" + page + "') page = gallery.page"),
                  "");
        frames(1);
    }
};

TEST_P(EndingInsideEventsTest, BreaksNothing) {
    const struct {
        std::string page, path, widget, event;
        const char *touched, *script;
    } cases[] = {{"choices", "hat", "DorvoCheckBox", "onChangeEvent", "hat"},
                 {"choices", "size/small", "DorvoCheckBox", "onChangeEvent", "size/small"},
                 {"choices", "size", "DorvoCheckGroup", "onChangeEvent", "size/large"},
                 {"choices", "season", "DorvoComboBox", "onChangeEvent", nullptr, "w.selectedIndex = 4"},
                 {"buttons", "music/btn1", "DorvoButton", "onClickEvent", "music"},
                 {"inputs", "name", "DorvoInput", "onChangeEvent", "name"},
                 {"inputs", "name", "DorvoInput", "t_onEndEvent", "name", "w:DeactivateInputField()"},
                 {"inputs", "search", "DorvoSearch", "onClickEvent", "search/button"},
                 {"bars", "volume", "DorvoProgressBar", "onChangeEvent", "volume"},
                 {"bars", "volume", "DorvoProgressBar", "onChangeEvent", nullptr, "w:tweenToVal(0, 0.2)"},
                 {"bars", "volume", "DorvoProgressBar", "onProgressEvent", nullptr, "w:tweenToVal(0, 0.2)"},
                 {"bars", "volume", "DorvoProgressBar", "onCompleteEvent", nullptr, "w:tweenToVal(0, 0.1)"},
                 {"bars", "pages", "DorvoPageBar", "onChangeEvent", "pages/btnNext"},
                 {"images", "cat", "DorvoImage", "onCompleteEvent", nullptr, "w.source = 'dressup/card'"},
                 {"images", "ring", "DorvoImage", "onFillAmountEndEvent", nullptr, "w:playFillAmount(0, 1, 0.1)"},
                 {"images", "liked", "DorvoToggleAssImage", "selectedEvent", nullptr, "w:setSelected(false)"}};
    for (auto& one : cases) {
        SCOPED_TRACE(one.widget + " " + one.event);
        afresh(one.page);
        ASSERT_EQ(lua("heard, w = false, page.get('" + one.path + "', '" + one.widget +
                      "') w:removeAllEventListener('" + one.event + "') w:addEventListener('" + one.event +
                      "', function() if heard then return end heard = true " + GetParam() + " end)"),
                  "");
        if (one.touched) touch(one.touched), type("a");
        if (one.script) {
            EXPECT_EQ(lua(one.script), "");
        }
        EXPECT_TRUE(testing::framesUntil([&] { return lua("return heard") == "True"; }, 30));
        frames(3);
        EXPECT_EQ(std::exchange(errors, {}), "");
    }
}

INSTANTIATE_TEST_SUITE_P(Ways, EndingInsideEventsTest,
                         ::testing::Values("w:Dispose()", "SceneObject.DestroyImmediate(w.sceneObject)",
                                           "w.sceneObject:SetActive(false)",
                                           "require('widgets.gallery').show('radar')"));

}  // namespace
}  // namespace dorvo
