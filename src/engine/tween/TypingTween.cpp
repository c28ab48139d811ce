/*
 * Splits a text into letters and tags once, then shows as many letters as the eased part calls
 * for, with every tag kept in place.
 */
#include "engine/tween/TypingTween.h"

#include <cmath>
#include <utility>

#include "engine/object/Text.h"
#include "engine/ui/Text.h"

namespace dorvo {

TypingTween::TypingTween(const Ref<Text>& target, const std::string& whole, bool markup, float duration)
    : Tween(target, duration) {
    for (std::size_t position = 0; position < whole.size();) {
        std::size_t start = position;
        // A `<` with no `>` before the next `<` is typed as a letter.
        std::size_t close = markup && whole[start] == '<' ? whole.find_first_of("<>", start + 1) : whole.npos;
        bool isTag = close != whole.npos && whole[close] == '>';
        if (isTag)
            position = close + 1;
        else
            text::next(whole, position);
        pieces_.push_back({whole.substr(start, position - start), isTag});
        letters_ += !isTag;
    }
}

void TypingTween::show(float part) {
    auto left = static_cast<std::int64_t>(std::round(part * static_cast<float>(letters_)));
    // `left` is still the full count here; the loop uses it up. `shown_` starts at -1, so that
    // even 0 letters are set once.
    if (std::exchange(shown_, left) == left) return;
    std::string typed;
    for (const Piece& piece : pieces_)
        if (piece.isTag || left-- > 0) typed += piece.text;
    target<Text>().setText(typed);
}

void TypingTween::describe(ClassOf<TypingTween>& it) { it.extends<Tween>(); }
DORVO_CLASS(TypingTween);

}  // namespace dorvo
