/*
 * Turns a text into lines and textured quads. The text becomes one record for each 16-bit unit,
 * with tags applied through a stack of looks; these are broken into lines by their advances, if
 * wanted at the largest size that fits, and then placed in the room around the pivot. Each unit on
 * a line that is shown gets four vertices, visible or not, so vertices can be found from an index
 * in the text. Glyphs are drawn during placing, which may change the font's texture, and then
 * placing is repeated.
 */
#include "engine/text/TextGenerator.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "engine/object/Text.h"
#include "engine/text/TagColor.h"

namespace dorvo {
namespace {

/// In pixels. Larger ones are drawn this large and stretched.
constexpr float largestGlyph = 200;
// Counts both brackets. Without a '>' among so many units, the '<' is an ordinary character.
constexpr std::size_t longestTag = 41;

int allowedSize(int size) { return std::clamp(size, 1, 500); }

/// One 16-bit unit of the text. Tags, and the second half of a pair, have no character.
struct Unit {
    // Units with 0 have no advance and are passed over by the layout, but keep their index, so
    // lines can refer to the text by unit.
    char32_t character = 0;
    std::uint16_t size = 0;
    FontStyle style = FontStyle::normal;
    Color32 color;
    float advance = 0;
};

// Tags ----------------------------------------------------------------------------------------------------------------

struct Look {
    // The look at the bottom of the stack has 0 here, which no closing tag matches.
    char16_t tag;  // b, i, s(ize) or c(olor)
    std::uint16_t size;
    FontStyle style;
    Color32 color;
};

/// Reads the tag at the start of a text into the looks that hold from there on. Its length; 0 when there is none.
std::size_t readTag(std::u16string_view text, std::vector<Look>& looks, std::uint8_t alpha) {
    // The text has to start with '<'. Where 0 is returned, the looks are unchanged and the tag
    // shows as plain text.
    std::size_t end = text.substr(0, longestTag).find(u'>');
    if (end == text.npos) return 0;
    std::u16string_view tag = text.substr(1, end - 1);
    if (tag.starts_with(u'/')) {
        tag.remove_prefix(1);
        char16_t kind = tag == u"b" || tag == u"i" ? tag[0] : tag == u"size" ? u's' : tag == u"color" ? u'c' : 0;
        // Only the tag opened last can be closed: in "<b><i></b>" the closing one is plain text.
        if (looks.size() < 2 || kind == 0 || looks.back().tag != kind) return 0;
        looks.pop_back();
        return end + 1;
    }
    Look look = looks.back();
    // Without a '=' the search gives npos, and npos + 1 is 0: the value is then the whole tag,
    // which b and i don't use.
    std::u16string_view value = tag.substr(std::min(tag.find(u'=') + 1, tag.size()));
    if (value.size() > 1 && value.front() == value.back() && (value[0] == u'"' || value[0] == u'\''))
        value = value.substr(1, value.size() - 2);
    if (tag == u"b" || tag == u"i") {
        // The styles count 0 to 3 in the order of the enum, so bold (1) and italic (2) combine to
        // both (3). Changing that order would break this.
        look.style =
            static_cast<FontStyle>(int(look.style) | (tag == u"b" ? int(FontStyle::bold) : int(FontStyle::italic)));
        look.tag = tag[0];
    } else if (tag.starts_with(u"size=")) {
        int size = 0;
        for (char16_t digit : value) {
            // Tested before the next digit is added, so the largest size is 1009: at 101 another
            // digit is refused. That keeps it within 16 bits.
            if (digit < u'0' || digit > u'9' || size > 100) return 0;
            size = size * 10 + digit - u'0';
        }
        // Also catches a tag with no digits.
        if (size == 0) return 0;
        look.size = static_cast<std::uint16_t>(size);
        look.tag = u's';
    } else if (tag.starts_with(u"color=")) {
        std::optional<Color32> color = tagColor(value);
        if (!color) return 0;
        look.color = *color;
        // An alpha of 128 in the tag and 128 in the text give 64.
        look.color.a = static_cast<std::uint8_t>(look.color.a * alpha / 255);  // a faded text fades as a whole
        look.tag = u'c';
    } else {
        return 0;
    }
    // A copy of the look before with one thing changed, so closing the tag brings back the rest as
    // it was.
    looks.push_back(look);
    return end + 1;
}

std::vector<Unit> readUnits(std::string_view text, const TextSettings& settings, int size) {
    std::u16string units = text::toUnits(text);
    std::vector<Unit> read(units.size());
    Color32 color = settings.color;
    std::vector<Look> looks{{0, static_cast<std::uint16_t>(size), settings.style, color}};
    for (std::size_t i = 0; i < units.size(); ++i) {
        if (units[i] == u'<' && settings.richText)
            if (std::size_t length = readTag(std::u16string_view(units).substr(i), looks, color.a)) {
                // One less than the tag, as the loop adds one. The units of the tag keep their
                // zeros.
                i += length - 1;
                continue;
            }
        const Look& look = looks.back();
        Unit& unit = read[i];
        unit = {units[i], look.size, look.style, look.color};
        if (unit.character >= 0xd800 && unit.character < 0xdc00 && i + 1 < units.size() && units[i + 1] >= 0xdc00 &&
            units[i + 1] < 0xe000) {
            // The units d83d and de00 give 0x10000 + 0xf400 + 0x200 = 0x1f600. The second unit is
            // skipped and stays without a character.
            unit.character = 0x10000 + ((unit.character - 0xd800) << 10) + (units[i + 1] - 0xdc00);
            ++i;
        } else if (unit.character >= 0xd800 && unit.character < 0xe000) {
            unit.character = 0xfffd;  // half a pair
        }
        unit.advance = settings.font->advance(unit.character, look.size, look.style);
    }
    return read;
}

// Lines ---------------------------------------------------------------------------------------------------------------

bool isIdeographic(char32_t character) {
    return (character >= 0x2e80 && character < 0xd7b0) || (character >= 0xf900 && character < 0xfb00) ||
           (character >= 0xff00 && character < 0xffe0) || character >= 0x1f000;
}
/// A line may end between these two.
bool mayBreak(char32_t before, char32_t after) {
    constexpr std::u32string_view neverFirst = U"!%),.:;?]}¢°’”…、。々〉》」』】〕！％），．：；？］｝～";
    constexpr std::u32string_view neverLast = U"([{‘“〈《「『【〔（［｛";
    if (before == U' ' || before == U'\t') return true;
    // A line may end after the hyphen of "well-known", but not in "-5" or "3-4".
    if (before == U'-' && after != U' ') return !(after >= U'0' && after <= U'9');
    // No line starts with a space by choice: it stays with the word before it. Otherwise one of
    // the two has to be ideographic, so Latin words hold together.
    if (after == U' ' || (!isIdeographic(before) && !isIdeographic(after))) return false;
    return neverFirst.find(after) == neverFirst.npos && neverLast.find(before) == neverLast.npos;
}

}  // namespace

struct TextLayout {
    struct Line {
        // From the first unit up to, but not including, the last index; a newline belongs to the
        // line it ends.
        std::size_t start, end;
        float width, height, ascent;
    };
    std::vector<Unit> units;
    std::vector<Line> lines;
    int size;

    float width() const {
        float widest = 0;
        for (const Line& line : lines) widest = std::max(widest, line.width);
        return widest;
    }
    float height(float spacing) const {
        float sum = 0;
        // Spacing counts from line to line, not below the last: three lines of 20 at 1.5 make 30 +
        // 30 + 20 = 80.
        for (const Line& line : lines) sum += &line == &lines.back() ? line.height : line.height * spacing;
        return sum;
    }
};

namespace {

void addLine(TextLayout& layout, const Font& font, std::size_t start, std::size_t end) {
    TextLayout::Line line{start, end, 0, 0, 0};
    float pen = 0;
    int size = 0;
    for (std::size_t i = start; i < end; ++i) {
        const Unit& unit = layout.units[i];
        if (!unit.character) continue;
        pen += unit.advance;
        // Spaces at the end move the pen but don't widen the line, so they don't disturb centring.
        if (unit.character != U' ' && unit.character != U'\n') line.width = pen;
        size = std::max<int>(size, unit.size);
    }
    // A line with nothing but tags, or after a final newline, is as high as the text's own size.
    if (size == 0) size = layout.size;
    line.height = font.lineHeight(size);
    line.ascent = font.ascent(size);
    layout.lines.push_back(line);
}

// Needs a font; the public functions check for it. Lines follow each other without gaps and
// together cover the units.
TextLayout layOut(std::string_view text, const TextSettings& settings, int size, float room) {
    size = allowedSize(size);
    TextLayout layout{readUnits(text, settings, size), {}, size};
    const std::vector<Unit>& units = layout.units;
    // breakAt is the last index where the line may end, penAtBreak the pen's position there. While
    // breakAt equals start, no such place was found.
    std::size_t start = 0, breakAt = 0;
    char32_t before = 0;
    float pen = 0, penAtBreak = 0;
    for (std::size_t i = 0; i < units.size(); ++i) {
        char32_t character = units[i].character;
        if (!character) continue;
        if (character == U'\n') {
            addLine(layout, *settings.font, start, i + 1);
            start = breakAt = i + 1;
            pen = penAtBreak = 0;
            before = 0;
            continue;
        }
        // Nothing is split off before a character without width, such as a joiner.
        if (before && units[i].advance > 0 && mayBreak(before, character)) breakAt = i, penAtBreak = pen;
        pen += units[i].advance;
        // With 10 for each character and a room of 50, "abc def" overflows at 'e' with the pen at
        // 60. The line ends before 'd', where it stood at 40, and the new one begins with 20. The
        // loop runs again if what moved down is still too wide. Spaces may hang over the edge.
        while (settings.horizontal == HorizontalOverflow::wrap && pen > room && before && character != U' ') {
            if (breakAt == start) breakAt = i, penAtBreak = pen - units[i].advance;  // a word longer than a line
            addLine(layout, *settings.font, start, breakAt);
            start = breakAt;
            pen -= penAtBreak;
            penAtBreak = 0;
            if (start == i) before = 0;  // it stands first, and stays however wide it is
        }
        before = character;
    }
    // After a newline at the end this adds an empty line; an empty text has no lines.
    if (!units.empty()) addLine(layout, *settings.font, start, units.size());
    return layout;
}

TextLayout layOutBest(std::string_view text, const TextSettings& settings) {
    if (!settings.bestFit) return layOut(text, settings, settings.size, settings.extents.x);
    // Should the limits be the wrong way round, the smaller one wins.
    int low = allowedSize(settings.minimumSize), high = std::max(allowedSize(settings.maximumSize), low);
    auto fits = [&](const TextLayout& layout) {
        return layout.height(settings.lineSpacing) <= settings.extents.y && layout.width() <= settings.extents.x;
    };
    // The smallest size is the answer even when it doesn't fit.
    TextLayout best = layOut(text, settings, low, settings.extents.x);
    while (low < high) {
        // Halves the range and rounds up: with 10 and 11 left it tries 11. Rounding down would try
        // 10 again and, if that fits, never end.
        int middle = (low + high + 1) / 2;
        TextLayout layout = layOut(text, settings, middle, settings.extents.x);
        if (fits(layout))
            best = std::move(layout), low = middle;
        else
            high = middle - 1;
    }
    return best;
}

}  // namespace

// Measures and vertices -----------------------------------------------------------------------------------------------

float TextGenerator::preferredWidth(std::string_view text, const TextSettings& settings) {
    if (!settings.font) return 0;
    TextSettings free = settings;
    // Without wrapping, lines end at newlines and the room isn't looked at, so 0 will do.
    free.horizontal = HorizontalOverflow::overflow;
    return layOut(text, free, settings.bestFit ? settings.maximumSize : settings.size, 0).width();
}

float TextGenerator::preferredHeight(std::string_view text, const TextSettings& settings) {
    if (!settings.font) return 0;
    // With best fit, the preferred size is that of the largest letters allowed.
    int size = settings.bestFit ? settings.maximumSize : settings.size;
    return layOut(text, settings, size, settings.extents.x).height(settings.lineSpacing);
}

void TextGenerator::generate(std::string_view text, const TextSettings& settings) {
    vertices_.clear();
    lines_.clear();
    box_ = {};
    fontSize_ = settings.size;
    font_ = settings.font;
    if (!font_) return;
    TextLayout layout = layOutBest(text, settings);
    fontSize_ = layout.size;
    int tries = 6;
    do {  // the texture may grow or start anew before the last glyph is in it
        // Noted before placing, so that a change during it shows afterwards. After six rounds the
        // last result stays.
        generation_ = font_->texture()->generation();
        place(layout, settings);
    } while (isOutdated() && --tries > 0);
}

void TextGenerator::place(const TextLayout& layout, const TextSettings& settings) {
    vertices_.clear();
    lines_.clear();
    // Lines that don't fit are left out: one fits when its letters stand inside, without what hangs below them.
    std::size_t count = 0;
    // height reaches to the bottom of the last line shown, top to where the next would begin: with
    // lines of 20 and a spacing of 1.5 they are 50 and 60 after two.
    float height = 0, top = 0;
    for (const TextLayout::Line& line : layout.lines) {
        if (settings.vertical == VerticalOverflow::truncate && top + line.ascent > settings.extents.y) break;
        height = top + line.height;
        top += line.height * settings.lineSpacing;
        ++count;
    }
    // The anchors form a grid of three by three from the top left: 4 gives 1 and 1, half of the
    // free space on both axes.
    int across = int(settings.anchor) % 3, down = int(settings.anchor) / 3;
    Vector2 corner = Vector2(-settings.pivot.x, 1 - settings.pivot.y) * settings.extents;  // top left of the room
    float y = corner.y - (settings.extents.y - height) * down / 2;
    // A scale of 0 would make pixels 0, by which the boxes are divided below.
    float scale = std::max(settings.pixelsPerUnit, 0.01f);
    // Taken before the glyphs are drawn. If the texture grows meanwhile, these fractions are wrong
    // until generate() places everything again.
    Vector2 texture(font_->texture()->width(), font_->texture()->height());
    // Corners run clockwise from the top left.
    auto add = [&](const Rect& box, Color32 color, const Rect& uv) {
        vertices_.push_back({{box.x, box.top(), 0}, color, {uv.x, uv.top()}});
        vertices_.push_back({{box.right(), box.top(), 0}, color, {uv.right(), uv.top()}});
        vertices_.push_back({{box.right(), box.y, 0}, color, {uv.right(), uv.y}});
        vertices_.push_back({{box.x, box.y, 0}, color, {uv.x, uv.y}});
    };
    Vector2 pen(corner.x, y);
    // They start at the opposite edges, so the first line sets both.
    float left = corner.x + settings.extents.x, right = corner.x;
    for (std::size_t i = 0; i < count; ++i) {
        const TextLayout::Line& line = layout.lines[i];
        // Rounded down to whole units: 50 wide in a room of 101, centred, starts at 25. A line
        // wider than the room sticks out on both sides.
        pen = {corner.x + std::floor((settings.extents.x - line.width) * across / 2), y - line.ascent};
        lines_.push_back({int(line.start), y, line.height, line.width, pen.x});
        left = std::min(left, pen.x), right = std::max(right, pen.x + line.width);
        for (std::size_t at = line.start; at < line.end; ++at) {
            const Unit& unit = layout.units[at];
            Font::Glyph glyph;
            float pixels = 1;  // of the glyph to a unit
            // Spaces, newlines and units without a character get a quad of no size at the pen.
            if (unit.character > 0x20) {
                float size = std::min(unit.size * scale, largestGlyph);
                glyph = font_->glyph(unit.character, size, unit.style);
                // Size 150 at a scale of 2 would need 300 pixels. It is drawn at 200, pixels is
                // 1.33, and dividing by it brings the box back to 150 units.
                pixels = size / unit.size;
            }
            Rect box{pen.x + glyph.box.x / pixels, pen.y + glyph.box.y / pixels, glyph.box.width / pixels,
                     glyph.box.height / pixels};
            // A glyph with its own colours isn't tinted, but fades with the text.
            add(box, glyph.hasColors ? Color32(255, 255, 255, unit.color.a) : unit.color,
                {glyph.place.x / texture.x, glyph.place.y / texture.y, glyph.place.width / texture.x,
                 glyph.place.height / texture.y});
            pen.x += unit.advance;
        }
        y -= line.height * settings.lineSpacing;
    }
    // One more quad of no size marks where the pen ended, also for an empty text.
    add({pen.x, pen.y, 0, 0}, settings.color, {});
    if (settings.byGeometry) {
        // Starting from the opposite ends leaves highest below lowest when nothing is visible, and
        // then nothing moves.
        float lowest = corner.y, highest = corner.y - settings.extents.y;
        for (const Vertex& vertex : vertices_)
            if (vertex.uv != Vector2(0))
                lowest = std::min(lowest, vertex.position.y), highest = std::max(highest, vertex.position.y);
        // From where the top of the letters should be to where it is: with the corner at 50, a
        // room 100 high and letters from 20 to 40, centring moves them by -30, to between -10 and
        // 10.
        float moved = std::round(corner.y - (settings.extents.y - (highest - lowest)) * down / 2 - highest);
        if (highest > lowest)
            for (Vertex& vertex : vertices_) vertex.position.y += moved;
    }
    // Its y is the lower edge. Without lines right is still less than left, and the width becomes
    // 0.
    box_ = {left, corner.y - (settings.extents.y - height) * down / 2 - height, std::max(right - left, 0.0f), height};
}

}  // namespace dorvo
