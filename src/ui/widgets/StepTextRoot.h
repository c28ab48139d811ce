#pragma once
#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace dorvo {

/// A text in bracket markup that is revealed step by step, and is well formed after each: a colour that is half
/// revealed is opened and closed. A step is a character, or an element with nothing in it.
///
/// Colours come out as the tags of a text component, all other symbols as they were written. What is no symbol, or
/// closes something else than the innermost element, is plain text. The elements lie in a row and not in a tree, so
/// that it doesn't matter how deeply they are nested.
class StepTextRoot {
public:
    /// Forgets the text.
    void release();
    void parse(std::string_view text);

    /// Back to the start, where nothing shows.
    void clear();
    void goStep();
    /// Shows all of it, without the empty elements.
    void setLastStep();
    /// An empty text ends with its first step.
    bool isEnd() const { return started_ && shown_ == pieces_.size(); }
    std::string getCurText() const;

    /// "[RRGGBB]" or "[RRGGBBAA]".
    static bool IsColor(std::string_view symbol);
    static std::string GetColorBySymbol(std::string_view symbol);

private:
    struct Piece {
        enum class Kind { character, start, end } kind;
        std::string text;    // as it is shown
        std::string ending;  // of a start: what its end shows
    };
    /// An element that the parser is inside of.
    struct Open {
        std::size_t start;
        std::string closer;
    };
    bool parseElement(const std::string& symbol, std::vector<Open>& open);
    void appendElementText(std::string_view text);
    bool isEmptyElement(std::size_t at) const;

    std::vector<Piece> pieces_;
    std::size_t shown_ = 0;
    bool started_ = false;
    bool skipsEmpty_ = false;
};

}  // namespace dorvo
