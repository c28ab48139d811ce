/*
 * Checks how text becomes quads, from line breaks, alignment and tags to the glyphs in the font's
 * texture. A test changes the shared settings, calls generate(), and reads the vertices, lines or
 * size that the generator then holds. The vertices point into the font's texture, so when that is
 * rearranged for more glyphs the generator counts as outdated and has to generate again. Widths
 * are compared with the font's own advances wherever exact numbers would depend on the font.
 */
#include <gtest/gtest.h>

#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextGenerator.h"
#include "engine/time/Clock.h"
#include "engine/ui/Text.h"

namespace dorvo {
namespace {

class TextGeneratorTest : public testing::Test {
protected:
    TextGeneratorTest() {
        settings.font = Font::standard();
        settings.size = 20;
        settings.extents = {200, 100};
    }
    /// The box of what was made of one 16-bit unit.
    Rect box(std::size_t unit) {
        // Of the four corners, 3 is the one with the lowest x and y and 1 is opposite to it, so
        // their difference is the size. A unit past the end makes at() throw.
        const Vertex* corner = &generator.vertices().at(unit * 4);
        return {corner[3].position.x, corner[3].position.y, corner[1].position.x - corner[3].position.x,
                corner[1].position.y - corner[3].position.y};
    }
    float width(std::string_view text) { return TextGenerator::preferredWidth(text, settings); }

    TextSettings settings;
    TextGenerator generator;
};

TEST_F(TextGeneratorTest, MakesFourVerticesForEachUnitAndFourAtTheEnd) {
    for (std::string_view text :
         {"", "abc", "a b\nc", "<b>x</b>", "中文", "😀!", "<color=#ff0000>red", "\xed\xa0\xbd!"}) {
        generator.generate(text, settings);
        // Tags have quads as well, so "<b>x</b>" with its 8 units gives 36 vertices. An emoji
        // outside the basic plane counts as two units, which makes 16 for "😀!".
        EXPECT_EQ(generator.vertices().size(), (text::length(text) + 1) * 4) << text;
    }
    generator.generate("<b>x</b>", settings);
    EXPECT_EQ(box(0).width, 0);
    EXPECT_GT(box(3).width, 0);
    // Unit 4 begins the closing tag. It has no width, but still stands after the x, so positions
    // go on through a tag.
    EXPECT_EQ(box(4).width, 0);
    EXPECT_GT(box(4).x, box(3).x);
}

TEST_F(TextGeneratorTest, AdvancesAddUpToThePreferredWidth) {
    std::string words = "Widgets 测量 text.";
    float sum = 0;
    for (std::size_t at = 0; at < words.size();) sum += settings.font->advance(text::next(words, at), 20);
    // The sums can be compared exactly because no kerning is added between letters. Of several
    // lines the widest counts, which is why "first\n" in front changes nothing.
    EXPECT_EQ(width(words), sum);
    EXPECT_EQ(width("<i>" + words + "</i>"), sum);
    EXPECT_EQ(width("first\n" + words), sum);
    EXPECT_EQ(width(""), 0);
    settings.style = FontStyle::bold;
    EXPECT_GT(width(words), sum);
}

TEST_F(TextGeneratorTest, BreaksLinesWhereReadersWould) {
    struct {
        std::string_view text;
        std::vector<int> starts;
    } cases[] = {
        {"aaaa bbbb", {0, 5}},    {"aaaa\u00a0bbbb", {0, 6}},   // kept together, until the line is full
        {"一二三四五六", {0, 3}}, {"一二三，四五", {0, 2, 5}},  // a comma takes its neighbour along
        {"aa\n\nb", {0, 3, 4}},   {"aaaaaaaaa", {0, 6}},
    };
    // The box takes three of the Chinese characters and a little more. In "一二三，四五" the comma would
    // have to begin the second line, so 三 goes down with it and the lines start at 0, 2 and 5.
    settings.extents = {width("一二三") + 3, 200};
    ASSERT_GE(settings.extents.x, width("aaaaa"));
    for (auto& [text, starts] : cases) {
        generator.generate(text, settings);
        std::vector<int> found;
        for (const TextGenerator::Line& line : generator.lines()) found.push_back(line.start);
        // This picks the two cases without a plain space, whose breaks fall inside a run of
        // letters. Only the number of their lines is compared.
        if (text.starts_with("aaaa") && text.find(' ') == text.npos) {  // depends on the letters' width
            EXPECT_EQ(found.size(), starts.size()) << text;
            continue;
        }
        EXPECT_EQ(found, starts) << text;
    }
}

TEST_F(TextGeneratorTest, StandsWhereItIsAligned) {
    for (int anchor = 0; anchor < 9; ++anchor) {
        settings.anchor = static_cast<TextAnchor>(anchor);
        generator.generate("Middle", settings);
        Rect box = generator.box();
        // The anchor counts row by row: the remainder by 3 is left, centre or right, and the
        // quotient is top, middle or bottom. Anchor 5 is right and middle, so the right edge lies
        // at 100 and the middle of the height at 0.
        EXPECT_NEAR(box.x + box.width * (anchor % 3) / 2, -100 + 100 * (anchor % 3), 1) << anchor;
        EXPECT_NEAR(box.top() - box.height * (anchor / 3) / 2, 50 - 50 * (anchor / 3), 1) << anchor;
    }
}

TEST_F(TextGeneratorTest, LeavesOutLinesThatDontFitUnlessTheyMayOverflow) {
    std::string text = "one\ntwo\nthree\nfour\nfive\nsix";
    generator.generate(text, settings);
    EXPECT_EQ(generator.lines().size(), 3);
    // The line breaks count among the visible characters, which makes 4 + 4 + 6 = 14 here.
    EXPECT_EQ(generator.visibleCharacters(), std::string_view("one\ntwo\nthree\n").size());
    settings.vertical = VerticalOverflow::overflow;
    generator.generate(text, settings);
    EXPECT_EQ(generator.lines().size(), 6);
    EXPECT_EQ(generator.visibleCharacters(), text.size());
    settings.vertical = VerticalOverflow::truncate;
    settings.extents = {0, 0};
    generator.generate(text, settings);
    // Characters that were left out get no quads; only the four vertices of the end remain.
    EXPECT_EQ(generator.vertices().size(), 4);
}

TEST_F(TextGeneratorTest, BestFitTakesTheLargestSize) {
    settings.bestFit = true;
    settings.minimumSize = 8, settings.maximumSize = 60;
    generator.generate("It fits", settings);
    int size = generator.fontSize();
    EXPECT_GT(size, 20);
    EXPECT_LE(generator.box().height, 100);
    // With the limit one below the size just found, the search must stop exactly there. So it
    // takes the largest size allowed, not just one that fits.
    settings.maximumSize = size - 1;
    generator.generate("It fits", settings);
    EXPECT_EQ(generator.fontSize(), size - 1);
}

TEST_F(TextGeneratorTest, ReadsTagsAndShowsWhatIsNone) {
    struct {
        std::string_view text;
        std::size_t unit;
        Color32 color;
    } cases[] = {
        {"<color=#ff8000>a</color>b", 15, {255, 128, 0}},
        {"<color=#ff8000>a</color>b", 24, {255, 255, 255}},
        {"<color=red>a", 11, {255, 0, 0}},
        {"<color=\"#00ff0080\">a", 19, {0, 255, 0, 128}},
        {"<color=nothing>a", 0, {255, 255, 255}},
    };
    for (auto& [text, unit, color] : cases) {
        generator.generate(text, settings);
        // Units count from the start of the text with its tags: "<color=#ff8000>" fills 0 to 14,
        // the a is 15, "</color>" fills 16 to 23, and the b at 24 is white again. An unknown
        // colour is no tag, so there unit 0 is a visible bracket.
        EXPECT_EQ(generator.vertices().at(unit * 4).color, color) << text;
        EXPECT_GT(box(unit).width, 0) << text;
    }
    EXPECT_EQ(width("<size=40>a</size>"), settings.font->advance('a', 40));
    for (std::string_view plain : {"a < b", "</b>", "<b", "<size=x>", "<quad name=x>", "<a href=x>"}) {
        TextSettings without = settings;
        without.richText = false;
        // What isn't a complete, known tag has to measure the same as with rich text off, so it is
        // shown as it was typed.
        EXPECT_EQ(width(plain), TextGenerator::preferredWidth(plain, without)) << plain;
    }
}

TEST_F(TextGeneratorTest, ATextMeasuresItselfRightAfterAChange) {
    Ref<Text> text = SceneObject::makeRect("text")->add<Text>();
    text->setText("ab");
    float before = text->preferredWidth();
    text->setText("abab");
    EXPECT_EQ(text->preferredWidth(), before * 2);
    text->setFontSize(text->fontSize() * 2);
    EXPECT_GT(text->preferredWidth(), before * 3);
    // The text now needs about four times the old width but gets two, so it wraps and grows
    // higher. Letting it overflow sideways puts it back on one line, which has to lower the height
    // at once, without a rebuild.
    text->rectTransform().setSizeDelta({before * 2, 10});
    float high = text->preferredHeight();
    text->setHorizontalOverflow(HorizontalOverflow::overflow);
    EXPECT_LT(text->preferredHeight(), high);

    text->setFont(nullptr);
    EXPECT_EQ(text->preferredWidth(), 0);
    EXPECT_EQ(text->preferredHeight(), 0);
    text->rebuild();
    EXPECT_TRUE(text->mesh().vertices.empty());
}

TEST_F(TextGeneratorTest, GlyphsStayRightWhenTheirTextureGrows) {
    generator.generate("Early", settings);
    std::string many;
    for (char32_t character = 0x4e00; character < 0x4e00 + 600; ++character) text::append(many, character);
    settings.font->prepare(many, 40);
    // Making room for 600 more glyphs changes the texture, so the coordinates made before no
    // longer point at the right places.
    ASSERT_TRUE(generator.isOutdated());
    generator.generate("Early", settings);
    EXPECT_FALSE(generator.isOutdated());
    const Picture& picture = settings.font->texture()->picture();
    Vector2 low = generator.vertices()[3].uv,
            high = generator.vertices()[1].uv;  // of the E, which has a full left edge
    // Looks one and a half pixels in from the left edge at half height, where the stem of the E
    // must be. Stale coordinates would most likely hit something else.
    int x = int(low.x * picture.width() + 1.5f), y = int((low.y + high.y) / 2 * picture.height());
    EXPECT_GT(picture.at(x, y).a, 100);
}

TEST_F(TextGeneratorTest, AFontThatIsNotThereIsNoneWithALineInTheLog) {
    std::string logged;
    int id = log::listen([&](const log::Line& line) { logged += line.message; });
    EXPECT_FALSE(Font::load({"/nowhere/none.ttf"}));
    // The listener writes into a local string, so it has to stop before that goes away. Lines are
    // appended, so a second message would spoil the comparison too.
    log::stopListening(id);
    EXPECT_EQ(logged, "there is no font in /nowhere/none.ttf");
}

TEST_F(TextGeneratorTest, WhatChatIsFullOfHasGlyphsOfItsOwn) {
    Font& font = *settings.font;
    // This code point is for private use, so its glyph serves as the picture of a missing one,
    // which the others must not share.
    Font::Glyph missing = font.glyph(0x10fffd, 40);
    for (char32_t character : std::u32string_view(U"한글ไทย🥰🦄"))
        EXPECT_TRUE(font.glyph(character, 40).box.width > 0 && font.glyph(character, 40).box != missing.box)
            << int(character);
    // The variation selector and the skin tone only modify the sign before them, so they must add
    // no width.
    EXPECT_EQ(width("❤\ufe0f👍🏽"), width("❤👍"));
    EXPECT_EQ(width("a\tb"), width("a    b"));

    settings.color = {0, 0, 0, 0.2f};  // an emoji keeps its colours, and fades with its text
    generator.generate("🥰", settings);
    // The text's black is ignored in favour of white, which leaves the emoji's own colours
    // unchanged, while the alpha is kept: 0.2 * 255 = 51.
    EXPECT_EQ(generator.vertices()[0].color, Color32(255, 255, 255, 51));
    Vector2 forehead = font.glyph(U'🥰', 40).place.center() + Vector2(0, 12);
    Color32 color = font.texture()->picture().at(int(forehead.x), int(forehead.y));
    EXPECT_TRUE(color.r > 200 && color.b < 120 && color.a == 255);
}

TEST_F(TextGeneratorTest, MoreLettersThanTheTextureHoldsAreDrawnSmaller) {
    std::string many;
    for (char32_t character = 0x4e00; character < 0x4e00 + 700; ++character) text::append(many, character);
    settings.size = 200;
    settings.horizontal = HorizontalOverflow::overflow;
    settings.vertical = VerticalOverflow::overflow;
    // These characters take three bytes each in UTF-8, so 900 bytes are the first 300 of them.
    generator.generate(many.substr(0, 3 * 300), settings);  // fits once the texture has grown
    EXPECT_FALSE(generator.isOutdated());
    Font::Glyph sharp = settings.font->glyph(0x4e01, 200);
    EXPECT_EQ(sharp.place.width, sharp.box.width);

    generator.generate(many, settings);
    Font::Glyph blurred = settings.font->glyph(0x4e01, 200);
    EXPECT_FALSE(generator.isOutdated());
    // The place in the texture is now half as wide as the box that is drawn. Glyphs lose
    // sharpness, but the text keeps its size on the screen to within a few units.
    EXPECT_EQ(blurred.place.width * 2, blurred.box.width);
    EXPECT_NEAR(box(1).width, sharp.box.width, 4);

    // The smaller scale mustn't stay for good: after 400 clock samples without such a text, a new
    // letter is stored at full size again.
    for (int frame = 0; frame < 400; ++frame) Clock::sample();
    Font::Glyph later = settings.font->glyph(U'A', 200);
    EXPECT_EQ(later.place.width, later.box.width);
}

TEST_F(TextGeneratorTest, ANewLetterOnlyMendsItsPartOfTheSmallerPictures) {
    const Texture& texture = *settings.font->texture();
    settings.font->prepare("abc", 21);
    const Color32* before = texture.reduced(2).pixels.data();
    settings.font->prepare("WM", 33);
    // The same address means that the smaller picture was changed in place and not built anew. The
    // comparison with one made afresh then shows that no changed part was missed.
    ASSERT_EQ(texture.reduced(2).pixels.data(), before);
    Ref<Texture2D> afresh = create<Texture2D>(texture.picture());
    EXPECT_TRUE(texture.reduced(2).pixels == afresh->reduced(2).pixels);
}

TEST_F(TextGeneratorTest, AbsurdSizesAreTheLargestOrSmallestThereAre) {
    settings.bestFit = true;
    settings.extents = {1e6f, 1e6f};
    for (auto [asked, taken] : {std::pair(INT32_MAX, 500), std::pair(INT32_MIN, 1)}) {
        // Half of the asked value is far out of range as well, and for INT32_MIN the minimum even
        // lies above the maximum. The box is huge, so only the limits of 500 and 1 decide.
        settings.maximumSize = asked, settings.minimumSize = asked / 2;
        generator.generate("a", settings);
        EXPECT_EQ(generator.fontSize(), taken);
    }
}

}  // namespace
}  // namespace dorvo
