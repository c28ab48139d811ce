#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/object/Collections.h"

namespace dorvo {

enum class StringSplitOptions { none, removeEmptyEntries };

/// Splits into one shared buffer, which the next split anywhere overwrites: read the pieces at once.
/// Framework code takes `text::split`, whose pieces are its own.
class StringSplitter : public Object {
public:
    /// What stands between two pieces: a character, a text, or any of some characters.
    class Separator {
    public:
        Separator(char32_t character);
        Separator(std::string_view text);
        Separator(const char* text) : Separator(std::string_view(text)) {}
        Separator(std::u32string_view anyOf) : anyOf_(anyOf) {}

        /// Where the next one stands from a position on, and how long it is; `npos` when there is none.
        std::pair<std::size_t, std::size_t> find(std::string_view value, std::size_t from) const;

    private:
        std::string text_;
        std::u32string_view anyOf_;
    };

    static void describe(ClassOf<StringSplitter>& it);

    /// A fresh buffer with 128 slots.
    static void init();
    static const Ref<List>& Results();

    /// Answers how many pieces there are; behind them the buffer holds what earlier splits left. It never changes the
    /// size of the buffer, and fails when the pieces don't fit.
    static std::int32_t Split(std::string_view value, const Separator& separator,
                              StringSplitOptions options = StringSplitOptions::none);
    /// The same, and doubles the buffer whenever it is full.
    static std::int32_t SafeSplit(std::string_view value, const Separator& separator, StringSplitOptions options);
    static std::int32_t SafeSplit(std::string_view value, std::string_view separator);
    static std::int32_t SafeSplit(std::string_view value, std::u32string_view separators);
    /// At one character the buffer has exactly as many slots as there are pieces afterwards.
    static std::int32_t SafeSplit(std::string_view value, char32_t separator);

private:
    static Ref<List> buffer;
};

}  // namespace dorvo
