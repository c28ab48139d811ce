/*
 * Checks the text widgets from the stepping of markup up to clicks on links. StepTextRoot is
 * tested alone; the widgets sit on a text object made by label or scrolled, are driven mostly from
 * Lua as w, and are judged by what the text in shown displays. Setters may leave their change
 * waiting, so a test lets frames pass, measures, or calls setTextFromQueue before it looks at the
 * result.
 */
#include "engine/ui/Image.h"
#include "engine/ui/controls/ScrollRect.h"
#include "support/UiTest.h"
#include "ui/DorvoCompRenderQueue.h"
#include "ui/widgets/DorvoFadeoutText.h"
#include "ui/widgets/DorvoText.h"
#include "ui/widgets/DorvoTextArea.h"
#include "ui/widgets/DorvoTextLink.h"
#include "ui/widgets/DorvoTextList.h"

namespace dorvo {
namespace {

using Texts = std::vector<std::string>;

TEST(StepTextTest, EveryStepIsWellFormed) {
    // Here whole is the text after setLastStep and steps is what each goStep shows. Colours turn
    // into tags that are closed at every step, while [b] and [i] are kept and closed only if the
    // markup closes them. The two may differ: an empty pair of tags is a step of its own but is
    // missing from the whole text.
    const struct {
        std::string markup, whole;
        Texts steps;
    } cases[] = {
        {"[ff0000]ab[-]c",
         "<color=#ff0000>ab</color>c",
         {"<color=#ff0000>a</color>", "<color=#ff0000>ab</color>", "<color=#ff0000>ab</color>c"}},
        {"[FF000080]好", "<color=#FF000080>好</color>", {"<color=#FF000080>好</color>"}},
        {"[b][i]a[/i]b[/b]", "[b][i]a[/i]b[/b]", {"[b][i]a[/i][/b]", "[b][i]a[/i]b[/b]"}},
        {"[b][-]", "[b][-]", {"[b][", "[b][-", "[b][-]"}},
        {"x[b][/b]y", "xy", {"x", "x[b][/b]", "x[b][/b]y"}},
        {"[url=a]x[/url]", "[url=a]x[/url]", {"[url=a]x[/url]"}},
        {"[80]", "[80]", {"[", "[8", "[80", "[80]"}},
        {"a[url=b", "a", {"a", "a[url=b"}},
        {"", "", {""}},
    };
    StepTextRoot root;
    for (const auto& [markup, whole, steps] : cases) {
        // The root is used for all cases, so the previous markup has to be released before the
        // next is parsed.
        root.release();
        root.parse(markup);
        root.setLastStep();
        EXPECT_EQ(root.getCurText(), whole);
        Texts shown;
        // The loop header collects the text after each goStep in the body, and clear goes back to
        // the start without losing the parsed markup. Even empty markup has one step.
        for (root.clear(); !root.isEnd(); shown.push_back(root.getCurText())) root.goStep();
        EXPECT_EQ(shown, steps) << markup;
    }
}

TEST(StepTextTest, NestingHasNoLimit) {
    std::string markup;
    // Walking this deep a nesting by recursion could exhaust the stack. All openers come with the
    // first visible letter, so one step reaches the end.
    for (int i = 0; i < 100'000; ++i) markup += "[b]";
    StepTextRoot root;
    root.parse(markup + "x");
    root.goStep();
    EXPECT_TRUE(root.isEnd());
    EXPECT_EQ(root.getCurText(), markup + "x");
}

class DorvoTextTest : public testing::UiTest {
protected:
    /// A widget that the scripts know as `w`, on a text that becomes `shown`.
    template <class Widget, class Graphic = Text>
    Ref<Widget> label(Rect place = {100, 100, 200, 200}) {
        Ref<SceneObject> object = box("label", place);
        // The box's own Image must be gone at once, because the new graphic takes its place on the
        // same object.
        object->get<Image>()->destroyNow();
        shown = object->add<Graphic>();
        shown->setFontSize(30);
        Ref<Widget> widget = object->add<Widget>();
        give("w", widget);
        return widget;
    }
    template <class Widget>
    void scrolled() {
        label<DorvoComponent>();
        Ref<SceneObject> view = box("view", {0, 0, 300, 300});
        // The text moves into the view and becomes its content before the widget is added; w then
        // means that widget and no longer the plain component.
        shown->transform().setParent(view->rectTransform());
        view->add<ScrollRect>()->setContent(shown->sceneObject().rectTransform());
        give("w", view->add<Widget>());
    }
    /// The texts of the next frames, each with the number of frames for which it stood.
    std::vector<std::pair<std::string, int>> watch(int count) {
        std::vector<std::pair<std::string, int>> seen;
        // A new run starts at 0 and the loop header counts the current frame, so a text seen for
        // 24 frames ends with 24.
        for (; count > 0; --count, ++seen.back().second) {
            frames(1);
            if (seen.empty() || seen.back().first != shown->text()) seen.emplace_back(shown->text(), 0);
        }
        return seen;
    }

    Ref<Text> shown;
};

TEST_F(DorvoTextTest, ChangesWaitForTheQueueOrAMeasure) {
    DorvoCompRenderQueue::setUpdateTotal(60, 10, 5);
    label<DorvoText>();
    // Nothing has reached the text yet, so reading it back gives the old value. Once applied, a
    // space breaks up the quad tag.
    EXPECT_EQ(lua("w.text = 'a<quad' w.fontSize = 40 w.multiLine = false w.textColor = Color.red return w.text"), "");
    EXPECT_EQ(shown->fontSize(), 30);
    frames(2);
    EXPECT_EQ(shown->text(), "a< quad");
    EXPECT_EQ(shown->fontSize(), 40);
    EXPECT_EQ(shown->color(), Color(1, 0, 0, 1));
    EXPECT_EQ(shown->horizontalOverflow(), HorizontalOverflow::overflow);

    // Measuring applies the waiting text at once, so both widths come from the same chunk without
    // a frame between them.
    EXPECT_EQ(lua("w.text = 'ii' local a = w:getTextWidth() w.text = 'iiii' return w:getTextWidth() / a"), "2");
    EXPECT_EQ(lua("w.text = 'i\\ni' return w:getTextHeight() / (w:getFontHeight() * 2) > 1"), "True");
    EXPECT_EQ(lua("w.text = 'ii' return w:getTextStrWidth() == w:getTextWidth()"), "True");
    lua("w.text = '<color=red>x</color>' w:setTextFromQueue()");
    EXPECT_EQ(shown->color(), Color(1, 0, 0, 1));
    lua("w.textColor = Color.blue w.text = '<color=red>y</color>' w:setTextFromQueue()");
    // A new colour that comes with tagged text leaves the graphic white, whereas tagged text alone
    // kept the red.
    EXPECT_EQ(shown->color(), Color(1, 1, 1, 1));

    // The cases build on each other: 75 stays hidden behind 07 until the queue is applied. After
    // checkSpace, ordinary spaces become no-break spaces.
    const std::pair<const char*, const char*> cases[] = {
        {"w:setTextByIndex(7, true)", "07"},
        {"w:setTextByIndex(75, true)", "07"},
        {"w:setTextFromQueue()", "75"},
        {"w:setTextByIndex(7, false)", "7"},
        {"w.text = nil w:setTextFromQueue()", ""},
        {"w:checkSpace() w.text = 'a b' w:setTextFromQueue()", "a\u00a0b"},
    };
    for (auto [chunk, text] : cases) EXPECT_EQ(lua(chunk + std::string(" return w.text")), text) << chunk;
    lua("w.alignment = 2 w.alignment = 5 w.customerLayout = true w.multiLine = true w:setTextFromQueue()");
    EXPECT_EQ(shown->alignment(), TextAnchor::middleCenter);
    // With customerLayout on, asking for several lines does not bring back wrapping.
    EXPECT_EQ(shown->horizontalOverflow(), HorizontalOverflow::overflow);
}

TEST_F(DorvoTextTest, TheTypewriterKeepsItsPacePausesAndEndsWithItsWidget) {
    label<DorvoText>();
    lua("w:playDirect('abc', 0.8)");
    auto seen = watch(60);
    ASSERT_EQ(seen.size(), 4u);
    // At 30 frames a second, 0.8 seconds are 24 frames. The run before it is what stood before the
    // first letter.
    EXPECT_EQ(seen[1], std::pair(std::string("a"), 24));
    EXPECT_EQ(seen[3].first, "abc");

    lua("w:playDirect('[ff0000]xyz', 0.1)");
    frames(2);
    lua("w:pause()");
    EXPECT_EQ(watch(20), (decltype(seen){{"<color=#ff0000>x</color>", 20}}));
    lua("w:resume()");
    EXPECT_EQ(watch(4).back().first, "<color=#ff0000>xy</color>");
    // Stopping shows the whole text, also out of a pause.
    EXPECT_EQ(lua("w:pause() w:stop() return w.text"), "<color=#ff0000>xyz</color>");
    // The widget goes while its typewriter still runs, and the following frames must pass without
    // it.
    lua("w:playDirect('gone', 0) w:Dispose()");
    frames(5);
}

TEST_F(DorvoTextTest, AreasAndListsCollectTheirText) {
    scrolled<DorvoTextArea>();
    // The emoji and the nil add nothing to the area.
    EXPECT_EQ(lua("w:appendText('a😀') w:appendText(nil) w:appendText('b') return w:getText()"), "ab");
    EXPECT_EQ(shown->text(), "ab");
    EXPECT_EQ(lua("w.labelField = 'xy' w.speed = 0.01 w:play() return tostring(w:checkStop())"), "false");
    frames(6);
    EXPECT_EQ(lua("return tostring(w:checkStop())") + shown->text(), "truexy");

    scrolled<DorvoTextList>();
    lua("w:appendText('') w:appendList({'x', 'y'})");
    // The empty first entry keeps its line, hence the leading line feed.
    EXPECT_EQ(shown->text(), "\nx\ny");
    lua("w:clear() w:appendText('z')");
    EXPECT_EQ(shown->text(), "z");
}

TEST_F(DorvoTextTest, AWaitingTextGoesRoundAlsoAfterAShorterOneWasSet) {
    label<DorvoFadeoutText>();
    auto texts = [&](int count) {
        std::string all;
        for (const auto& [text, frames] : watch(count)) all += text + "|";
        return all;
    };
    lua("w.offsetTimer = 0.32 w.text = 'a😀c'");
    // The emoji takes four bytes but counts as one step. After the full text comes a blank, then
    // the letters return one by one.
    EXPECT_EQ(texts(76), "a😀c|a|a😀|a😀c||a|a😀|a😀c|");
    lua("w.text = 'x'");
    // The position reached in the longer text must not carry over, or it would lie beyond the
    // single letter.
    EXPECT_EQ(texts(36), "x||x||");
    lua("w:clearAllInterval()");
    EXPECT_EQ(texts(30), "|");
}

TEST_F(DorvoTextTest, ALinkIsClickedOnEachOfItsLinesAndNowhereElse) {
    Ref<DorvoText> widget = label<DorvoText, DorvoTextLink>();
    Ref<DorvoTextLink> link = as<DorvoTextLink>(shown);
    lua("log = '' w:addEventListener('onTextLinkEvent', function(event) log = log .. event.data .. ' ' end)");
    widget->setText("<a href=item_12>shining sword of dawn</a> 好 <a href=no good>x</a><a href=b>B</a>");
    widget->setTextFromQueue();
    frames(1);
    // The middle tag has a space in its address and is no link, which leaves two; the first one
    // wraps and so has two boxes.
    ASSERT_EQ(link->hrefs().size(), 2u);
    ASSERT_EQ(link->hrefs()[0].boxes.size(), 2u);
    // The loop walks over its own copy of the list while the clicks are handled.
    for (const DorvoTextLink::HrefInfo& href : std::vector(link->hrefs()))
        for (const Rect& box : href.boxes) click(Vector2(100 + box.x + box.width / 2, 100 + box.y + box.height / 2));
    // This point is on no link, so the log gains nothing.
    click({290, 110});
    EXPECT_EQ(lua("return log"), "item_12 item_12 b ");
    const Vector2 onFirst = Vector2(100) + link->hrefs()[0].boxes[0].center();
    press(onFirst);
    release(Vector2(100) + link->hrefs()[1].boxes[0].center());
    EXPECT_EQ(lua("return log"), "item_12 item_12 b item_12 ") << "the one that was pressed counts";

    lua("w:setLinkColor(255, 0, 0)");
    frames(1);
    // The underlines come last in the mesh, so its final vertex shows their colour.
    EXPECT_EQ(link->mesh().vertices.back().color, Color32(255, 0, 0, 255)) << "the underline";
    // The height of 36 leaves no room for the row of the second link, which must then have no area
    // to click.
    link->rectTransform().setSizeDelta({200, 36});
    frames(1);
    EXPECT_TRUE(link->hrefs()[1].boxes.empty()) << "it is cut off";
}

}  // namespace
}  // namespace dorvo
