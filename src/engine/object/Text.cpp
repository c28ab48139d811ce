/*
 * Reads and writes UTF-8 one code point at a time and builds the other text helpers on that.
 * `next` decodes and the code-point `append` encodes; `length`, `toUnits`, `fromUnits`, `mapped`
 * and `trim` are loops around one or both. Both let a surrogate half through as three bytes, so
 * `cut` may part a pair and the other `append` can join it again. `split` and `replace` search the
 * bytes directly, and `shortest` and `to` turn numbers into text and back.
 */
#include "engine/object/Text.h"

#include <utf8proc.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace dorvo::text {
namespace {

constexpr char32_t replacement = 0xFFFD;

template <class T>
std::string shortest(T number) {
    // `std::to_chars` would write "nan" and "inf", so these are handled first. `to` reads these
    // words back too.
    if (std::isnan(number)) return "NaN";
    if (std::isinf(number)) return number > 0 ? "Infinity" : "-Infinity";
    char buffer[64];
    // Plain digits for everything that people write that way; exponents only where the digits would be noise.
    bool plain = number == 0 || (std::abs(number) >= T(1e-5) && std::abs(number) <= T(9007199254740992));
    // Left to itself, `to_chars` takes the shorter form, and 100000 would become "1e+05". Forcing
    // `fixed` within the plain range gives "100000", while 1e20 stays "1e+20". Negative zero
    // counts as plain and gives "-0".
    auto end = plain ? std::to_chars(buffer, buffer + sizeof buffer, number, std::chars_format::fixed).ptr
                     : std::to_chars(buffer, buffer + sizeof buffer, number).ptr;
    return {buffer, end};
}

std::string mapped(std::string_view text, utf8proc_int32_t (*map)(utf8proc_int32_t)) {
    std::string result;
    result.reserve(text.size());
    // `next` moves `at`, so the loop has no step of its own. Bad input comes out as U+FFFD, and
    // the result can have another byte length than the text.
    for (std::size_t at = 0; at < text.size();) append(result, map(static_cast<utf8proc_int32_t>(next(text, at))));
    return result;
}

bool isSpace(char32_t codePoint) {
    if (codePoint < 0x80) return codePoint == ' ' || (codePoint >= '\t' && codePoint <= '\r');
    utf8proc_category_t category = utf8proc_category(static_cast<utf8proc_int32_t>(codePoint));
    // U+0085 is a control character by category, so it has to be named beside the separator
    // categories.
    return codePoint == 0x85 || category == UTF8PROC_CATEGORY_ZS || category == UTF8PROC_CATEGORY_ZL ||
           category == UTF8PROC_CATEGORY_ZP;
}

}  // namespace

// The position must be inside the text. It moves by at least one byte even on bad input, which is
// what ends the loops of the callers.
char32_t next(std::string_view text, std::size_t& position) {
    auto byte = [&](std::size_t i) { return static_cast<unsigned char>(text[i]); };
    unsigned char first = byte(position++);
    if (first < 0x80) return first;
    // How many bytes follow the first. C0 and C1 could only begin overlong forms, and F5 and above
    // would pass U+10FFFF, so they count as bad, as does a stray continuation byte.
    int more = first >= 0xC2 && first < 0xE0   ? 1
               : first >= 0xE0 && first < 0xF0 ? 2
               : first >= 0xF0 && first < 0xF5 ? 3
                                               : 0;
    if (more == 0) return replacement;
    // Keeps the payload bits of the first byte: five, four or three of them. E2 82 AC goes from
    // 0x2 through 0x82 to 0x20AC.
    char32_t point = first & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        // The byte that doesn't fit isn't consumed, so the next call reads it as a start of its
        // own.
        if (position >= text.size() || (byte(position) & 0xC0) != 0x80) return replacement;
        point = point << 6 | (byte(position++) & 0x3F);
    }
    // Refuses overlong forms and numbers beyond Unicode. Surrogates aren't refused here, because
    // the round trip of lone halves depends on them.
    if ((more == 2 && point < 0x800) || (more == 3 && (point < 0x10000 || point > 0x10FFFF))) return replacement;
    return point;
}

void append(std::string& text, char32_t point) {
    if (point < 0x80) {
        text += static_cast<char>(point);
    } else if (point < 0x800) {
        text += {static_cast<char>(0xC0 | point >> 6), static_cast<char>(0x80 | (point & 0x3F))};
    } else if (point < 0x10000) {
        text += {static_cast<char>(0xE0 | point >> 12), static_cast<char>(0x80 | (point >> 6 & 0x3F)),
                 static_cast<char>(0x80 | (point & 0x3F))};
    } else {
        text += {static_cast<char>(0xF0 | point >> 18), static_cast<char>(0x80 | (point >> 12 & 0x3F)),
                 static_cast<char>(0x80 | (point >> 6 & 0x3F)), static_cast<char>(0x80 | (point & 0x3F))};
    }
}

// `more` is read again after `text` has grown, so it must not be a view into `text`.
void append(std::string& text, std::string_view more) {
    constexpr std::size_t half = 3;  // bytes: ED and A0 to AF begin a first one, ED and B0 to BF a second
    auto isHalf = [](std::string_view begun, int kind) {
        return begun.size() >= half && begun[0] == '\xED' && (begun[1] & 0xF0) == kind && (begun[2] & 0xC0) == 0x80;
    };
    const std::size_t seam = text.size();
    text += more;
    // Six bytes become four when a first half meets a second: ED A0 BD and ED B8 80 are D83D and
    // DE00, together U+1F600. Only the seam needs a look, as the rest of both texts is left as it
    // was.
    if (seam >= half && isHalf(more, 0xB0) && isHalf(std::string_view(text).substr(seam - half), 0xA0))
        text.replace(seam - half, 2 * half, fromUnits(toUnits(text.substr(seam - half, 2 * half))));
}

std::size_t length(std::string_view text) {
    std::size_t units = 0;
    for (std::size_t i = 0; i < text.size();) {
        // A shortcut for ASCII; the count is the same as the size of `toUnits`.
        if (static_cast<unsigned char>(text[i]) < 0x80)
            ++i, ++units;
        else
            units += next(text, i) >= 0x10000 ? 2 : 1;
    }
    return units;
}

std::u16string toUnits(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    for (std::size_t i = 0; i < text.size();) {
        char32_t point = next(text, i);
        if (point >= 0x10000) {
            // 0xD7C0 is 0xD800 less 0x40, which takes off the 0x10000 that pairs don't store.
            // U+1F600 gives 0xD7C0 + 0x7D = D83D, then DE00.
            units += static_cast<char16_t>(0xD7C0 + (point >> 10));
            units += static_cast<char16_t>(0xDC00 | (point & 0x3FF));
        } else {
            units += static_cast<char16_t>(point);
        }
    }
    return units;
}

std::string fromUnits(std::u16string_view units) {
    std::string text;
    text.reserve(units.size());
    for (std::size_t i = 0; i < units.size(); ++i) {
        char32_t point = units[i];
        // A half without its partner falls through and is appended alone, as three bytes.
        if (point >= 0xD800 && point < 0xDC00 && i + 1 < units.size() && (units[i + 1] & 0xFC00) == 0xDC00)
            point = 0x10000 + ((point - 0xD800) << 10) + (units[++i] - 0xDC00);
        append(text, point);
    }
    return text;
}

std::string decode(std::string_view content) {
    if (content.starts_with("\xEF\xBB\xBF")) return std::string(content.substr(3));
    bool little = content.starts_with("\xFF\xFE");
    if (!little && !content.starts_with("\xFE\xFF")) return std::string(content);
    std::u16string units;
    // Starts behind the two bytes of the mark; an odd last byte is dropped.
    for (std::size_t i = 2; i + 1 < content.size(); i += 2) {
        auto first = static_cast<unsigned char>(content[i]), second = static_cast<unsigned char>(content[i + 1]);
        units += static_cast<char16_t>(little ? second << 8 | first : first << 8 | second);
    }
    return fromUnits(units);
}

std::string cut(std::string_view text, std::size_t start, std::size_t count) {
    std::u16string units = toUnits(text);
    // `substr` throws for a start past the end, while a count that is too large is simply
    // shortened.
    if (start >= units.size()) return {};
    return fromUnits(std::u16string_view(units).substr(start, count));
}

std::vector<std::string> split(std::string_view text, std::string_view separator) {
    std::vector<std::string> pieces;
    if (separator.empty()) return {std::string(text)};
    std::size_t start = 0;
    for (std::size_t end; (end = text.find(separator, start)) != text.npos; start = end + separator.size())
        pieces.emplace_back(text.substr(start, end - start));
    pieces.emplace_back(text.substr(start));
    return pieces;
}

std::string replace(std::string_view text, std::string_view old, std::string_view replacement) {
    // An empty `old` would be found at the same place forever.
    if (old.empty()) return std::string(text);
    std::string result;
    std::size_t start = 0;
    for (std::size_t end; (end = text.find(old, start)) != text.npos; start = end + old.size())
        result.append(text.substr(start, end - start)).append(replacement);
    return result.append(text.substr(start));
}

std::string trim(std::string_view text) {
    std::size_t start = text.size(), end = 0;
    // `start` stays at the first character that isn't space, and `end` moves behind each later
    // one: "  ab " gives 2 and 4. With nothing but space, `end` stays 0 and the length comes out
    // as 0.
    for (std::size_t at = 0, after = 0; at < text.size(); at = after)
        if (!isSpace(next(text, after))) start = std::min(start, at), end = after;
    return std::string(text.substr(start, end - std::min(start, end)));
}

std::string toLower(std::string_view text) { return mapped(text, utf8proc_tolower); }
std::string toUpper(std::string_view text) { return mapped(text, utf8proc_toupper); }

bool isNumeric(char32_t codePoint) {
    utf8proc_category_t category = utf8proc_category(static_cast<utf8proc_int32_t>(codePoint));
    return category == UTF8PROC_CATEGORY_ND || category == UTF8PROC_CATEGORY_NL || category == UTF8PROC_CATEGORY_NO;
}

std::string of(std::int64_t number) { return std::to_string(number); }
std::string of(double number) { return shortest(number); }
std::string of(float number) { return shortest(number); }

template <class T>
std::optional<T> to(std::string_view text) {
    std::string digits = trim(text);
    const char *start = digits.data(), *end = start + digits.size();
    // `from_chars` knows no plus sign, so one is skipped. In "+-5" it stays, which makes the parse
    // fail.
    if (digits.size() > 1 && *start == '+' && start[1] != '-') ++start;
    T number;
    auto [after, error] = std::from_chars(start, end, number);
    // Anything left over, as in "12px", fails like a number out of range does.
    if (error != std::errc() || after != end) return std::nullopt;
    return number;
}
// The template's body is only in this file, so a further type needs its own line here.
template std::optional<std::int32_t> to(std::string_view);
template std::optional<std::uint32_t> to(std::string_view);
template std::optional<std::int64_t> to(std::string_view);
template std::optional<std::uint64_t> to(std::string_view);
template std::optional<float> to(std::string_view);
template std::optional<double> to(std::string_view);

int compare(std::string_view a, std::string_view b) {
    if (int order = toLower(a).compare(toLower(b))) return order;
    // The operands are swapped to put "a" before "A". The result is 0 only for identical bytes, so
    // texts that differ in case alone still have a fixed order.
    return b.compare(a);  // upper-case letters have the smaller numbers
}

}  // namespace dorvo::text
