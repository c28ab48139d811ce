/*
 * Turns the value of a colour tag into a colour, first by exact, lower-case name, then as
 * hexadecimal pairs.
 */
#include "engine/text/TagColor.h"

#include <charconv>
#include <utility>

namespace dorvo {
namespace {

constexpr std::pair<std::u16string_view, Color32> colorNames[] = {
    {u"aqua", {0, 255, 255}},    {u"black", {0, 0, 0}},           {u"blue", {0, 0, 255}},
    {u"brown", {165, 42, 42}},   {u"cyan", {0, 255, 255}},        {u"darkblue", {0, 0, 160}},
    {u"fuchsia", {255, 0, 255}}, {u"green", {0, 128, 0}},         {u"grey", {128, 128, 128}},
    {u"gray", {128, 128, 128}},  {u"lightblue", {173, 216, 230}}, {u"lime", {0, 255, 0}},
    {u"magenta", {255, 0, 255}}, {u"maroon", {128, 0, 0}},        {u"navy", {0, 0, 128}},
    {u"olive", {128, 128, 0}},   {u"orange", {255, 165, 0}},      {u"purple", {128, 0, 128}},
    {u"red", {255, 0, 0}},       {u"silver", {192, 192, 192}},    {u"teal", {0, 128, 128}},
    {u"white", {255, 255, 255}}, {u"yellow", {255, 255, 0}},
};

}  // namespace

std::optional<Color32> tagColor(std::u16string_view text) {
    for (auto& [name, color] : colorNames)
        if (name == text) return color;
    if ((text.size() != 7 && text.size() != 9) || text[0] != '#') return std::nullopt;
    // Alpha stays 255 when the text has just three pairs.
    int parts[4] = {0, 0, 0, 255};
    // The index 1, 3, 5, 7 halves to part 0, 1, 2, 3: "#ff800040" gives 255, 128, 0 and 64.
    for (std::size_t i = 1; i < text.size(); i += 2) {
        char digits[2] = {static_cast<char>(text[i]), static_cast<char>(text[i + 1])};
        // Checked on the 16-bit units, because the cast would turn U+0131 into the digit 1. Both
        // digits must be used up, so "1g" is refused.
        if (text[i] > 127 || text[i + 1] > 127 ||
            std::from_chars(digits, digits + 2, parts[i / 2], 16).ptr != digits + 2)
            return std::nullopt;
    }
    return Color32(parts[0], parts[1], parts[2], parts[3]);
}

}  // namespace dorvo
