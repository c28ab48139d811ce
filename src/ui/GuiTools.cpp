/*
 * Packs colours into hexadecimal codes and back, reads bracket markup one symbol at a time,
 * measures text on one line, and finds or strips emoji. Markup enters through ParseSymbol, which
 * offers the rest of the text to readSwitch, readLink and readColor in turn; the first to answer a
 * length above 0 has consumed the symbol and applied what it does to the caller's MarkupState.
 * Colour symbols run through ParseColor24 and ParseColor32, so they follow the same digit rules as
 * direct calls. The emoji functions first convert the text to 16-bit units, because their tests
 * work on units and pairs of them.
 */
#include "ui/GuiTools.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Text.h"
#include "engine/platform/Application.h"
#include "engine/ui/Text.h"

namespace dorvo {
namespace {

/// The emoji of one unit, in order.
constexpr std::pair<char16_t, char16_t> emojiRanges[] = {
    {0x00A9, 0x00A9}, {0x00AE, 0x00AE}, {0x203C, 0x203C}, {0x2049, 0x2049}, {0x2122, 0x2122}, {0x2139, 0x2139},
    {0x2194, 0x2199}, {0x21A9, 0x21AA}, {0x231A, 0x231B}, {0x2328, 0x2328}, {0x23CF, 0x23CF}, {0x23E9, 0x23F3},
    {0x23F8, 0x23FA}, {0x25AA, 0x25AB}, {0x25B6, 0x25B6}, {0x25C0, 0x25C0}, {0x25FB, 0x25FE}, {0x2600, 0x2604},
    {0x260E, 0x260E}, {0x2611, 0x2611}, {0x2614, 0x2615}, {0x2618, 0x2618}, {0x261D, 0x261D}, {0x2620, 0x2620},
    {0x2622, 0x2623}, {0x2626, 0x2626}, {0x262A, 0x262A}, {0x262E, 0x262F}, {0x2638, 0x263A}, {0x2648, 0x2653},
    {0x2660, 0x2660}, {0x2663, 0x2663}, {0x2665, 0x2666}, {0x2668, 0x2668}, {0x267B, 0x267B}, {0x267F, 0x267F},
    {0x2692, 0x2694}, {0x2696, 0x2697}, {0x2699, 0x2699}, {0x269B, 0x269C}, {0x26A0, 0x26A1}, {0x26AA, 0x26AB},
    {0x26B0, 0x26B1}, {0x26BD, 0x26BE}, {0x26C4, 0x26C5}, {0x26C8, 0x26C8}, {0x26CE, 0x26CF}, {0x26D1, 0x26D1},
    {0x26D3, 0x26D4}, {0x26E9, 0x26EA}, {0x26F0, 0x26F5}, {0x26F7, 0x26FA}, {0x26FD, 0x26FD}, {0x2702, 0x2702},
    {0x2705, 0x2705}, {0x2708, 0x270D}, {0x270F, 0x270F}, {0x2712, 0x2712}, {0x2714, 0x2714}, {0x2716, 0x2716},
    {0x271D, 0x271D}, {0x2721, 0x2721}, {0x2728, 0x2728}, {0x2733, 0x2734}, {0x2744, 0x2744}, {0x2747, 0x2747},
    {0x274C, 0x274C}, {0x274E, 0x274E}, {0x2753, 0x2755}, {0x2757, 0x2757}, {0x2763, 0x2764}, {0x2795, 0x2797},
    {0x27A1, 0x27A1}, {0x27B0, 0x27B0}, {0x27BF, 0x27BF}, {0x2934, 0x2935}, {0x2B05, 0x2B07}, {0x2B1B, 0x2B1C},
    {0x2B50, 0x2B50}, {0x2B55, 0x2B55}, {0x3030, 0x3030}, {0x303D, 0x303D}, {0x3297, 0x3297}, {0x3299, 0x3299},
};

/// The symbols that only set a switch.
struct Switch {
    std::u16string_view on, off;
    // A pointer to the member, so that one loop in readSwitch can set any of the flags in
    // whichever state it is given.
    bool MarkupState::* flag;
};
// The spellings include the closing bracket, so "[s]" is no prefix of "[sub]" and the order of the
// rows doesn't matter.
constexpr Switch switches[] = {
    {u"[b]", u"[/b]", &MarkupState::bold},        {u"[i]", u"[/i]", &MarkupState::italic},
    {u"[u]", u"[/u]", &MarkupState::underline},   {u"[s]", u"[/s]", &MarkupState::strike},
    {u"[c]", u"[/c]", &MarkupState::ignoreColor},
};
// Either closing symbol sets 0, so "[/sub]" ends a superscript as well; the two don't nest.
constexpr std::pair<std::u16string_view, std::int32_t> scripts[] = {
    {u"[sub]", 1}, {u"[sup]", 2}, {u"[/sub]", 0}, {u"[/sup]", 0}};

// Fills from the last digit backwards, four bits at a time. Higher bits that don't fit are dropped
// and missing ones stay '0': 0x1A with a count of 4 gives "001A".
std::string hexDigits(std::uint32_t number, int count) {
    std::string digits(count, '0');
    for (int i = count; i-- > 0; number >>= 4) digits[i] = "0123456789ABCDEF"[number & 15];
    return digits;
}

std::uint32_t hexNumber(std::u16string_view text, std::size_t offset, std::size_t count) {
    // The offset is compared first, since the unsigned subtraction behind it would wrap for an
    // offset beyond the end.
    if (offset > text.size() || text.size() - offset < count) throw ArgumentError("the colour code is cut short");
    std::uint32_t number = 0;
    // Each digit moves the earlier ones up by four bits: "1a" gives 1, then 1 * 16 + 10 = 26. A
    // character that is no digit counts as 15 and raises no error.
    for (char16_t digit : text.substr(offset, count)) number = number << 4 | GuiTools::HexToDecimal(digit);
    return number;
}

/// Whether a symbol is so many hexadecimal digits in brackets.
bool isHexSymbol(std::u16string_view symbol, std::size_t count) {
    // Takes for granted that the symbol begins with '[', which ParseSymbol has checked. "[ff0000]"
    // has 8 units for a count of 6, with its ']' at index 7. The size is tested before that index
    // is read.
    return symbol.size() >= count + 2 && symbol[count + 1] == ']' &&
           std::ranges::all_of(symbol.substr(1, count), GuiTools::IsHex);
}

void pushColor(MarkupState& state, Color color) {
    // The factor is 1 without premultiplying. With it the alpha is scaled along with the rest:
    // opaque parts stay as they are, while a red of 1 at alpha 0.5 is pushed as 0.5.
    float by = state.premultiply ? std::clamp(color.a, 0.0f, 1.0f) : 1;
    if (state.colors) state.colors->push_back({color.r * by, color.g * by, color.b * by, color.a * by});
}

// Each of these acts on the symbol at the beginning of a text and answers its length; 0 when it isn't of its kind.

std::size_t readSwitch(std::u16string_view text, MarkupState& state) {
    for (const Switch& one : switches) {
        if (!text.starts_with(one.on) && !text.starts_with(one.off)) continue;
        // One of the two spellings is known to match here, so false means that it was the closing
        // one.
        state.*one.flag = text.starts_with(one.on);
        return state.*one.flag ? one.on.size() : one.off.size();
    }
    for (const auto& [symbol, sub] : scripts) {
        if (!text.starts_with(symbol)) continue;
        state.sub = sub;
        return symbol.size();
    }
    return 0;
}

std::size_t readLink(std::u16string_view text, MarkupState&) {
    // Links leave the state alone; their symbols are only measured so that the caller can pass
    // over them.
    if (text.starts_with(u"[/url]")) return 6;
    if (!text.starts_with(u"[url=") || text.size() < 6) return 0;
    // Without a ']' the search answers the largest number, the minimum falls back to the last
    // index, and the whole rest of the text counts as the symbol. "[url=a]b" finds it at 6 and
    // answers 7.
    return std::min(text.find(']'), text.size() - 1) + 1;
}

std::size_t readColor(std::u16string_view text, MarkupState& state) {
    if (text.starts_with(u"[-]")) {
        // The lowest colour is never popped, so surplus "[-]" symbols leave the base colour in
        // place.
        if (state.colors && state.colors->size() > 1) state.colors->pop_back();
        return 3;
    }
    if (isHexSymbol(text, 2)) return 4;  // an alpha, which changes nothing
    if (isHexSymbol(text, 6)) {
        Color color = GuiTools::ParseColor24(text, 1);
        // Six digits carry no alpha, so the new colour takes over that of the current one. On an
        // empty stack it keeps the 255 that ParseColor24 fills in.
        if (state.colors && !state.colors->empty()) color.a = state.colors->back().a;
        pushColor(state, color);
        return 8;
    }
    if (!isHexSymbol(text, 8)) return 0;
    pushColor(state, GuiTools::ParseColor32(text, 1));
    return 10;
}

}  // namespace

std::string GuiTools::GetHierarchy(const Ref<SceneObject>& object) {
    if (!object) return "";
    std::string path = object->name();
    // The walk meets the nearest parent first, so names go in at the front: "C", then "B\C", then
    // "A\B\C".
    for (Ref<Transform> above = object->transform().parent(); above; above = above->parent())
        path.insert(0, above->sceneObject().name() + '\\');
    return path;
}

std::string GuiTools::clipboard() { return Application::clipboard(); }
void GuiTools::setClipboard(const std::string& text) { Application::setClipboard(text); }

// Colour codes --------------------------------------------------------------------------------------------------------

bool GuiTools::IsHex(char16_t character) {
    return IS_IN(character, '0', '9') || IS_IN(character, 'a', 'f') || IS_IN(character, 'A', 'F');
}

std::int32_t GuiTools::HexToDecimal(char16_t character) {
    if (!IsHex(character)) return 15;
    // Past the check above, whatever is at most '9' is a decimal digit, because both ranges of
    // letters lie behind it. 'c' gives 2 + 10 = 12.
    return character <= '9' ? character - '0' : character - (character >= 'a' ? 'a' : 'A') + 10;
}

std::int32_t GuiTools::ColorToInt(Color color) {
    auto byte = [](float part) { return static_cast<std::uint32_t>(std::lrint(part * 255)); };  // a half goes to even
    // Opaque red becomes 0xFF0000FF. Parts are expected from 0 to 1: nothing clamps them, and a
    // larger one would spill into its neighbour's byte.
    return static_cast<std::int32_t>(byte(color.r) << 24 | byte(color.g) << 16 | byte(color.b) << 8 | byte(color.a));
}

Color GuiTools::IntToColor(std::int32_t packed) { return Color32(packed >> 24, packed >> 16, packed >> 8, packed); }

Color GuiTools::ParseColor24(std::u16string_view text, std::size_t offset) {
    // The six digits move up by one byte and 255 fills the alpha: "ff8000" becomes 0xFF8000FF,
    // opaque.
    return IntToColor(static_cast<std::int32_t>(hexNumber(text, offset, 6) << 8 | 255));
}

Color GuiTools::ParseColor32(std::u16string_view text, std::size_t offset) {
    return IntToColor(static_cast<std::int32_t>(hexNumber(text, offset, 8)));
}

std::string GuiTools::DecimalToHex24(std::int32_t number) { return hexDigits(number, 6); }
std::string GuiTools::DecimalToHex32(std::int32_t number) { return hexDigits(number, 8); }
// Shifting drops the alpha. A red of 128 or more makes the packed number negative and the shift
// fills the top with ones, but only the six lowest digits are written: 0xFF0000FF still gives
// "FF0000".
std::string GuiTools::EncodeColor24(Color color) { return DecimalToHex24(ColorToInt(color) >> 8); }
std::string GuiTools::EncodeColor32(Color color) { return DecimalToHex32(ColorToInt(color)); }

bool GuiTools::ParseSymbol(std::u16string_view text, std::size_t& index, MarkupState& state) {
    if (index >= text.size() || text[index] != '[') return false;
    for (auto read : {readSwitch, readLink, readColor}) {
        std::size_t length = read(text.substr(index), state);
        // A reader that doesn't know the symbol answers 0, so the index stays where it was for the
        // next reader and for the caller.
        index += length;
        if (length > 0) return true;
    }
    return false;
}

// Texts ---------------------------------------------------------------------------------------------------------------

std::int32_t GuiTools::calcTextWidth(const Text& component, std::string_view text) {
    if (!component.font()) return 0;
    float width = 0;
    for (std::size_t position = 0; position < text.size();)
        width += component.font()->advance(text::next(text, position), component.fontSize(), component.fontStyle());
    return static_cast<std::int32_t>(width);
}

std::int32_t GuiTools::getTextFontSize(const Text& component) { return component.fontSize(); }

std::string GuiTools::replaceIllegalTextWithoutEmoji(std::string_view text) {
    // The space breaks up the tag, so it is shown as plain text instead of being read as a
    // picture.
    return text::replace(text, "<quad", "< quad");
}

/// Emoji go first: one that stands inside the tag would otherwise hide it, and then leave it whole.
std::string GuiTools::replaceIllegalText(std::string_view text) {
    return replaceIllegalTextWithoutEmoji(filterEmoji(text));
}

std::string GuiTools::filterEmoji(std::string_view text) {
    std::u16string units = text::toUnits(text), kept;
    for (std::size_t i = 0; i < units.size(); ++i) {
        // A surrogate marks a character of two units, so its second unit is skipped as well. This
        // removes every such character, emoji or not, while emoji of one unit, such as 0x2600,
        // stay.
        if (IS_IN(units[i], 0xD800, 0xDFFF))
            ++i;
        else
            kept += units[i];
    }
    return text::fromUnits(kept);
}

bool GuiTools::containsEmoji(std::string_view text) {
    std::u16string units = text::toUnits(text);
    for (std::size_t i = 0; i < units.size(); ++i)
        if (isEmojiCharacter(units[i], units[i + 1], i + 1 < units.size())) return true;
    return false;
}

bool GuiTools::isEmojiCharacter(char16_t hs, char16_t ls, bool isTwoChat) {
    constexpr char16_t keycap = 0x20E3;
    if (IS_IN(hs, 0xD800, 0xDBFF))
        return isTwoChat && IS_IN((hs - 0xD800) * 0x400 + (ls - 0xDC00) + 0x10000, 0x1D000, 0x1F9FF);
    // Covers keycaps, whose first character, such as a plain digit, isn't in the table.
    if (isTwoChat && ls == keycap) return true;
    return std::ranges::any_of(emojiRanges, [hs](auto range) { return IS_IN(hs, range.first, range.second); });
}

DORVO_CLASS(GuiTools);

}  // namespace dorvo
