#pragma once
#include <cstdint>
#include <string>
#include <string_view>

/// Texts are UTF-8. Lengths and positions that callers can see count 16-bit units, and these helpers are for those.
/// Lone surrogates survive a round trip; other bad input becomes U+FFFD.
namespace dorvo::text {

/// How many 16-bit units a text has.
std::size_t length(std::string_view text);
std::u16string toUnits(std::string_view text);
std::string fromUnits(std::u16string_view units);
/// The text from unit `start` on, at most `count` units of it.
std::string cut(std::string_view text, std::size_t start, std::size_t count = std::string_view::npos);
/// One code point, appended as UTF-8.
void append(std::string& text, char32_t codePoint);
/// The code point at a byte position, which moves on behind it.
char32_t next(std::string_view text, std::size_t& position);

/// Numbers without regard to the locale, with the shortest text that reads back the same.
std::string of(std::int64_t number);
std::string of(double number);
std::string of(float number);

}  // namespace dorvo::text
