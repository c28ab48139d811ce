/*
 * Checks how a chat line turns one message into rows of text labels and face pictures. A test sets
 * up the line, passes messages through show, which calls setMsg and hands back the label texts,
 * and compares texts, places, counts or events. The line keeps its labels and faces from one
 * message to the next, so a later message in the same test also checks that nothing of the earlier
 * one stays behind.
 */
#include "effects/motions/DorvoMotion.h"
#include "engine/log/Log.h"
#include "engine/object/Text.h"
#include "engine/platform/Platform.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "script/LuaConst.h"
#include "support/Frames.h"
#include "support/UiTest.h"
#include "ui/widgets/chat/ChatFaceManager.h"
#include "ui/widgets/chat/DorvoTextImgAreaBase.h"
#include "ui/widgets/chat/DorvoTextImgItemBase.h"

namespace dorvo {
namespace {

std::string repeated(const std::string& text, int count) {
    std::string all;
    while (count-- > 0) all += text;
    return all;
}

/// Its font is 24 high, so each Chinese character is 24 wide: four fit on a line.
class ChatLineTest : public testing::UiTest {
protected:
    ChatLineTest() {
        // Places count from the top left corner with y going up, so lower rows have smaller y
        // values. Clicks must add this offset of 100 back.
        DorvoTextImgAreaBase::hangTopLeft(*line->rectTransform());
        line->setAnchoredPosition({100, -100});
        // Rows begin at an inset of 10; with four characters and 6 to spare that makes 112, while
        // a fifth character would need 130.
        line->maxWidth = 10 + 4 * 24 + 6;
        line->maxLine = 0;
        give("line", line);
    }
    /// The labels, joined by "|".
    std::string show(const std::string& message) {
        line->setMsg(message);
        std::string shown;
        for (const Ref<Text>& label : line->labels()) shown += (shown.empty() ? "" : "|") + label->text();
        return shown;
    }
    Vector2 middleLeftOf(std::size_t label) {
        const RectTransform& place = line->labels().at(label)->rectTransform();
        // Subtracting half the height gives the middle of the row, which can be compared between
        // labels of different heights.
        return place.anchoredPosition() - Vector2(0, place.rect().height / 2);
    }
    Vector2 placeOfFace(std::size_t face) { return line->faces().at(face)->rectTransform()->anchoredPosition(); }

    Ref<DorvoTextImgItemBase> line =
        SceneObject::makeRect("line", canvas->rectTransform())->add<DorvoTextImgItemBase>();
};

TEST_F(ChatLineTest, EachLabelClosesWhatItOpens) {
    // A tag still open at a row's end is closed there and opened again in the next label, so each
    // label is valid markup alone. Wrongly nested tags are untangled the same way, closers without
    // an opener vanish, and an incomplete tag or face code stays as plain text. A backtick becomes
    // a space.
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {" a`b ", "a b"},
        {"一二三四五", "一二三四|五"},
        {"一二三四  五 ", "一二三四 |五"},
        {"一<color=#ff0000>二三四五</color>六", "一<color=#ff0000>二三四</color>|<color=#ff0000>五</color>六"},
        {"<b>一二三四五</b>", "<b>一二三四</b>|<b>五</b>"},
        {"<size=48>一二三</size>", "<size=48>一二</size>|<size=48>三</size>"},
        {"<a`href=x>一二三<i>四五</i></a>", "<a href=x>一二三<i>四</i></a>|<a href=x><i>五</i></a>"},
        {"<color=red>a[1_1]b</color>c", "<color=red>a</color>|<color=red>b</color>c"},
        {"<color=red>a<color=blue>b</color>c</color>", "<color=red>a</color><color=blue>b</color><color=red>c</color>"},
        {"<b>a<i>b</b>c</i>", "<b>a<i>b</i></b><i>c</i>"},
        {"<i>a", "<i>a</i>"},
        {"a</b></color>", "a"},
        {"<3一二三四", "<3一二三|四"},
        {"[1_][a]", "[1_][a]"},
        {"a\nb", "a b"},
    };
    for (const auto& [message, labels] : cases) EXPECT_EQ(show(message), labels) << message;
    // From here a line feed starts a new row instead of becoming a space; one at the very end adds
    // no label.
    line->bLineFeed = true;
    EXPECT_EQ(show("<b>a\n</b>b\n"), "<b>a</b>|b");
    EXPECT_EQ(show("a\n`\nb"), "a|b");
    // The first row is 30 high and the empty second one 22, so the third lies 52 below the first.
    EXPECT_EQ(middleLeftOf(0).y - middleLeftOf(1).y, 30 + 22) << "there is an empty line between them";
    EXPECT_EQ(lua("return line:check_ColorStandard('<color=#ff0000>a</color>')"), "True");
    EXPECT_EQ(lua("return line:check_ColorStandard('<color=#ff0000>a')"), "False");
}

TEST_F(ChatLineTest, CharactersWithoutWidthDoNotMakeALineEndless) {
    line->maxLine = 2;
    // The message has about 21,000 bytes. Opening the long link again after each of the 1000 inner
    // links would add about a million.
    const std::string longLink = "<a`href=" + std::string(1000, 'x') + ">";
    EXPECT_LT(show(longLink + repeated("<a`href=y>\u200b</a>\u200b", 1000)).size(), 40'000u);
}

TEST_F(ChatLineTest, RowsAndFacesHaveTheirPlaces) {
    show("一二");
    EXPECT_EQ(middleLeftOf(0), Vector2(10, -25));
    // The width is the inset plus two characters: 10 + 2 * 24 = 58.
    EXPECT_EQ(line->getSize(), Vector2(58, 30));

    show(repeated("字", 9));
    EXPECT_EQ(middleLeftOf(1), Vector2(10, -55));
    EXPECT_EQ(middleLeftOf(2), Vector2(10, -77));
    // Three rows take 30 + 22 + 22 = 74.
    EXPECT_EQ(line->getSize(), Vector2(112, 74));

    // No room behind the face, and none for the third.
    EXPECT_EQ(show("一二[1_1]三[1_1][1_1]"), "一二|三");
    // The face stands right behind two characters, at 10 + 48, and the next one behind a single
    // character, at 10 + 24.
    EXPECT_EQ(placeOfFace(0), Vector2(58, -2));
    EXPECT_EQ(middleLeftOf(1), Vector2(10, -55));
    EXPECT_EQ(placeOfFace(1), Vector2(34, -32));
    EXPECT_EQ(placeOfFace(2), Vector2(10, -62));

    line->maxLine = 2;
    EXPECT_EQ(show(repeated("字", 20)), "字字字字|字字字字");
    // Faces beyond the second row are not shown: the fifth exists but is inactive.
    show(repeated("[1_1]", 9));
    frames(10);
    ASSERT_EQ(line->faces().size(), 5u);
    EXPECT_FALSE(line->faces()[4]->isActive());
    // Three labels remain from the nine characters above and are kept for reuse, though this
    // message of faces uses none of them.
    EXPECT_EQ(line->getChildCount(), 3 + 5) << "no more than the longest messages needed";
    EXPECT_EQ(lua("return line:get_labelCaches_num() .. tostring(line:get_labelCur(0))"), "3nil");
}

TEST_F(ChatLineTest, AHighFirstRowMakesRoomForTheSecond) {
    line->cellHeight = 80;
    // A single row is centred on the height of 80 or so given by the cell; once a second row
    // follows, the first moves back up to -25.
    show("一[1_1]");
    EXPECT_EQ(middleLeftOf(0), Vector2(10, -50));
    show("一[1_1]二三四");
    EXPECT_EQ(middleLeftOf(0), Vector2(10, -25));
    EXPECT_EQ(placeOfFace(0), Vector2(34, -2));
    EXPECT_EQ(middleLeftOf(2), Vector2(10, -55));
}

TEST_F(ChatLineTest, AGlyphWiderThanTheLineIsDroppedAndTheLogDoesNotQuoteIt) {
    // The listener is not taken off again, so it shares ownership of the string instead of
    // referring to a local variable.
    auto logged = std::make_shared<std::string>();
    log::listen([logged](const log::Line& entry) { *logged += entry.message; });
    // A character of 24 does not fit behind the inset of 10, so no row could ever take it.
    line->maxWidth = 30;
    EXPECT_EQ(show("i密i"), "ii");
    EXPECT_NE(logged->find("errrrrrrrr,"), std::string::npos);
    EXPECT_EQ(logged->find("密"), std::string::npos);
}

TEST_F(ChatLineTest, FacesLoopAndUnknownOnesAreTheDefault) {
    lua("DorvoLuaIO.setFace('[3_4]', 'atlas2/face/faceatlas.f1-2')");
    auto spriteOf = [&](std::size_t face) {
        Ref<Sprite> sprite = line->faces()[face]->get<Image>()->sprite();
        // A face whose sprite has not come yet must be inactive, or it would show as a blank
        // square.
        EXPECT_TRUE(sprite || !line->faces()[face]->isActive()) << "a white square";
        return sprite && line->faces()[face]->isActive() ? sprite->name() : "";
    };
    show("[3_4][7_7]");
    ASSERT_TRUE(testing::framesUntil([&] { return !spriteOf(0).empty() && !spriteOf(1).empty(); }));
    EXPECT_EQ(spriteOf(1), "f1-1_0");
    int changes = 0;
    for (int frame = 0; frame < 60; ++frame) {
        const std::string before = spriteOf(0);
        frames(1);
        changes += spriteOf(0) != before;
        ASSERT_TRUE(spriteOf(0).starts_with("f1-2_"));
    }
    EXPECT_GE(changes, 6);

    // The first face is used again here and must drop its film for the default picture.
    show("[7_7]");
    frames(1);
    EXPECT_EQ(spriteOf(0), "f1-1_0");
    EXPECT_EQ(line->sceneObject().getBelow<Image>().size(), 1u);
}

TEST_F(ChatLineTest, APhoneWithLooseScriptsNeedsNoPackages) {
    Platform::current = Platform::Kind::android;
    LuaConst::looseScripts = game.folder / "scripts";
    EXPECT_EQ(show("a[1_1]"), "a");
    EXPECT_TRUE(testing::framesUntil([&] { return line->faces().at(0)->get<Image>()->sprite() != nullptr; }, 30));
}

TEST_F(ChatLineTest, LinksAreHeardOnEachLineAndOnlyWhenWanted) {
    const std::string message = "<a href=shop>一二三四五六</a>";
    // The canvas is 1136 high and clicks count from its bottom, so the line's corner is at 1136 -
    // 100.
    const Vector2 corner(100, 1136 - 100);
    lua("heard = '' line:addEventListener('onTextLinkEvent', function(event) heard = heard .. event.data end)");
    show(message);
    click(corner + middleLeftOf(0) + Vector2(30, 0));
    EXPECT_EQ(lua("return heard"), "");

    // Labels made while links were off are thrown away, so that the next message builds new ones
    // with links.
    line->removeAllChilds();
    line->enabledTextLink = true;
    show(message);
    for (std::size_t label : {0, 1}) click(corner + middleLeftOf(label) + Vector2(30, 0));
    EXPECT_EQ(lua("return heard"), "shopshop");
}

TEST_F(ChatLineTest, AClickOnPlainWordsReachesWhatTheLineIsIn) {
    // Plain words must not swallow the click, which is meant for the listener on the line itself.
    lua("line:addEventListener('onClickEvent', function() clicked = true end)");
    show("一二三");
    click(Vector2(100, 1136 - 100) + middleLeftOf(0) + Vector2(30, 0));
    EXPECT_EQ(lua("return clicked"), "True");
}

TEST_F(ChatLineTest, HostileTextStaysInItsLines) {
    line->maxWidth = 300;
    line->maxLine = 3;
    // Among these are deep nesting, endless openers, huge numbers, broken characters, and tags
    // that would only form once an inner tag is taken out.
    const std::string messages[] = {
        repeated("<b><i><color=#ff0000><a href=x>", 10'000) + "deep" + repeated("</a></color></i></b>", 10'000),
        repeated("<", 10'000),
        repeated("<a href=", 10'000),
        repeated("[1", 10'000) + repeated("[99999999999_1]", 10'000),
        repeated("x\n", 1000),
        "<size=500>huge</size><size=99999999999>x<size=-1><quad size=900>",
        "<si<b></b>ze=500>x <<i></i>size=500>x <a hr</b>ef=x>y</a>",
        "<color=#gggggg>no colour, <color=>none, <b >neither",
        text::fromUnits(u"half \xd83d and \xde00 of an emoji") + "\xff\xc0",
        "\u202eright to left\u200f\u2067",
    };
    for (const std::string& message : messages) {
        show(message);
        frames(1);
        EXPECT_FALSE(line->labels().empty());
        EXPECT_LE(line->labels().size() + line->faces().size(), 30u);
        for (const Ref<Text>& label : line->labels()) {
            EXPECT_LE(label->rectTransform().anchoredPosition().x + label->preferredWidth(), 300) << label->text();
            // However large a size the message asks for, a label grows no higher than a row of
            // size 48.
            EXPECT_LE(label->preferredHeight(), label->font()->lineHeight(48)) << label->text();
            EXPECT_LT(label->text().size(), 200u);
        }
    }
    // Direction marks must take no room and leave no trace in the width.
    show("\u202eab\u2067");
    const float marked = line->width();
    show("ab");
    EXPECT_EQ(marked, line->width());
}

}  // namespace
}  // namespace dorvo
