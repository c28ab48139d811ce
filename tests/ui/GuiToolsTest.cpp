/*
 * Checks the text helpers: markup symbols, colour codes, emoji filters, object paths and text
 * widths. Most are plain functions fed with tables of input and expected output; scan() runs the
 * markup parser until it stops and packs its whole state into one string, so that a table row can
 * hold it.
 */
#include <gtest/gtest.h>

#include "engine/object/Text.h"
#include "engine/ui/Text.h"
#include "ui/DorvoImageUtils.h"
#include "ui/DorvoTextUtils.h"
#include "ui/GuiTools.h"

namespace dorvo {
namespace {

/// Where the symbols at the beginning of a text end, and what they have set.
std::string scan(const std::string& markup, std::vector<Color> colors = {}, bool premultiply = false) {
    MarkupState state{&colors, premultiply};
    std::size_t index = 0;
    // ParseSymbol moves the index past each symbol and gives false at the first thing that isn't
    // one, which ends the loop.
    while (GuiTools::ParseSymbol(text::toUnits(markup), index, state)) {
    }
    std::string found = std::to_string(index);
    bool flags[] = {state.bold, state.italic, state.underline, state.strike, state.ignoreColor};
    for (int i = 0; i < 5; ++i)
        if (flags[i]) found += "biusc"[i];
    if (state.sub) found += " sub" + std::to_string(state.sub);
    for (Color color : colors) found += " " + GuiTools::EncodeColor32(color);
    return found;
}

TEST(GuiToolsTest, MarkupSymbols) {
    // The number counts UTF-16 units, so the emoji takes two: 5 + 1 + 2 + 1 = 9. A colour without
    // alpha takes over the alpha before it, and "[-]" doesn't remove the last colour left. An
    // unclosed link runs to the end unless it is empty.
    std::pair<const char*, const char*> cases[] = {
        {"[b]x", "3b"},
        {"[b][i][u][s][c][/i][/s]", "23buc"},
        {"[sub]", "5 sub1"},
        {"[sub][/sup][sup]", "16 sub2"},
        {"[80][/url]", "10"},
        {"[url=衣😀]x", "9"},
        {"[url=abc", "8"},
        {"[ff0000]", "8 FF0000FF"},
        {"[00Ff0080][0000ff]", "18 00FF0080 0000FF80"},
        {"[ff0000][00ff00][-][-]", "22 FF0000FF"},
        {"[url=", "0"},
        {"[b", "0"},
        {"[B]", "0"},
        {"[gg0000]", "0"},
        {"[ff0000ff", "0"},
        {"[fff]", "0"},
        {"", "0"},
    };
    for (auto [markup, found] : cases) EXPECT_EQ(scan(markup), found) << markup;
    // The alpha of 0.5 is inherited and multiplied into each channel: red becomes 80, and alpha
    // 0.5 * 0.5 becomes 40.
    EXPECT_EQ(scan("[ff0000]", {{1, 1, 1, 0.5f}}, true), "8 FFFFFF80 80000040");
}

TEST(GuiToolsTest, ColorCodes) {
    EXPECT_EQ(GuiTools::ColorToInt({1, 0, 0, 1}), std::int32_t(0xFF0000FF));
    EXPECT_EQ(GuiTools::EncodeColor24({0.5f / 255, 1.5f / 255, 2.5f / 255, 1}), "000202") << "a half goes to even";
    // The 1 skips the "#", and a character that is no hex digit counts as F here, while HexToColor
    // throws.
    EXPECT_EQ(GuiTools::ParseColor24(u"#gg0000", 1), (Color{1, 0, 0, 1}));
    // Eight digits are needed after the start, and only six are there.
    EXPECT_THROW(GuiTools::ParseColor32(u"#ff0000", 1), ArgumentError);
    EXPECT_EQ(DorvoImageUtils::ColorToHex(DorvoImageUtils::HexToColor("0a9Bfe77")), "0A9BFE");
    EXPECT_THROW(DorvoImageUtils::HexToColor("gg0000"), FormatError);
}

TEST(GuiToolsTest, Emoji) {
    // The enclosing keycap counts only together with the character before it; alone it is in the
    // list below.
    for (const char* with : {"a😀", "1\u20E3", "\u2764", "\u00A9", "\u3299", "\U0001F9FF"})
        EXPECT_TRUE(GuiTools::containsEmoji(with)) << with;
    for (const char* without : {"", "衣a", "\u20E3", "\u2605", "\U0001FA00", "\U00020000"})
        EXPECT_FALSE(GuiTools::containsEmoji(without)) << without;
    // A surrogate takes the unit after it along, whatever that is: the lone \xDE00 removes the
    // "c", while the one at the end has nothing to take.
    EXPECT_EQ(GuiTools::filterEmoji(text::fromUnits(u"a\xD83D\xDE00"
                                                    u"b\xDE00"
                                                    u"cd\xD83D")),
              "abd");
    // The emoji go first, so a tag that was split by one is caught as well.
    EXPECT_EQ(GuiTools::replaceIllegalText("<quad a/>😀<qu😀ad b/>"), "< quad a/>< quad b/>");
    EXPECT_EQ(GuiTools::replaceIllegalTextWithoutEmoji("<quad😀"), "< quad😀");
    EXPECT_TRUE(DorvoTextUtils::haveChinaChar("a衣") && !DorvoTextUtils::haveChinaChar("aあ"));
}

TEST(GuiToolsTest, PathsAndWidths) {
    // A slash within a name is kept; levels are joined by a backslash.
    Ref<SceneObject> top = SceneObject::makeRect("a/b"), below = SceneObject::makeRect("c", top->rectTransform());
    EXPECT_EQ(GuiTools::GetHierarchy(below), "a/b\\c");
    Ref<Text> label = below->add<Text>();
    label->setFontSize(30);
    label->setText("Hat 衣");
    EXPECT_NEAR(GuiTools::calcTextWidth(*label, "Hat 衣"), label->preferredWidth(), 1);
}

}  // namespace
}  // namespace dorvo
