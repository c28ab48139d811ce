#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// Texts are UTF-8. Lengths and positions that callers can see count 16-bit units, and these helpers are for those.
/// Lone surrogates survive a round trip; other bad input becomes U+FFFD.
namespace dorvo::text {

/// How many 16-bit units a text has.
std::size_t length(std::string_view text);
std::u16string toUnits(std::string_view text);
std::string fromUnits(std::u16string_view units);
/// The text in a file: UTF-8, or whatever its byte-order mark names, which is left out.
std::string decode(std::string_view content);
/// The text from unit `start` on, at most `count` units of it.
std::string cut(std::string_view text, std::size_t start, std::size_t count = std::string_view::npos);
/// One code point, appended as UTF-8.
void append(std::string& text, char32_t codePoint);
/// Another text, appended. Two halves of a character that meet there become whole.
void append(std::string& text, std::string_view more);
/// The code point at a byte position, which moves on behind it.
char32_t next(std::string_view text, std::size_t& position);

/// The pieces between the separators, empty ones included: always at least one.
std::vector<std::string> split(std::string_view text, std::string_view separator);
/// Every occurrence, from left to right, is replaced; what was put in isn't searched again.
std::string replace(std::string_view text, std::string_view old, std::string_view replacement);
/// Without white space at both ends.
std::string trim(std::string_view text);
// Character by character, the same in every language.
std::string toLower(std::string_view text);
std::string toUpper(std::string_view text);
/// A digit of any script, a letter number such as a Roman one, or a fraction.
bool isNumeric(char32_t codePoint);

/// Numbers without regard to the locale, with the shortest text that reads back the same.
std::string of(std::int64_t number);
std::string of(double number);
std::string of(float number);
/// The whole text as a number, white space around it allowed; none when it isn't one or doesn't fit. For 32 and 64-bit
/// integers, `float` and `double`.
template <class T>
std::optional<T> to(std::string_view text);

/// Below, at or above 0, as people sort names: without regard to case, and lower before upper case on a tie.
int compare(std::string_view a, std::string_view b);

}  // namespace dorvo::text
