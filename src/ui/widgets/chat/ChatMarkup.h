#pragma once
#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace dorvo {

class Text;

/// The tags of one chat message, while it is cut into labels. It is read from left to right: tags go to `readTag`,
/// characters to `write`. Each label then opens what holds at its first character and closes all that it has opened,
/// however the message was cut and whatever a player has typed.
///
/// Tags are `<color=…>`, `<b>`, `<i>`, `<size=…>`, `<a href=…>` and their closers; all else is text. Of one kind the
/// innermost holds. One that isn't closed holds to the end, and a closer without an opener is passed over.
class ChatMarkup {
public:
    /// A text between faces, or the token of a face.
    struct Piece {
        std::string_view text;
        bool isFace;
    };
    static std::vector<Piece> cut(std::string_view message);
    /// Whether a text closes as many colours of the form `<color=#RRGGBB>` as it opens.
    static bool hasBalancedColors(std::string_view text);

    /// Takes the tag at the start of a text, and answers its length; 0 when there is none.
    std::size_t readTag(std::string_view text, const Text& label);
    /// How wide a character would be in a label, in the size and style that hold now.
    float advance(char32_t character, const Text& label) const;
    void write(char32_t character);
    bool isEmpty() const { return written_.empty(); }
    /// The room on a line doesn't end a label whose characters have no width, each with long tags around it.
    bool isFull() const { return written_.size() >= longestLabel; }
    /// What was written since the last call.
    std::string takeLabel();

private:
    static constexpr std::size_t longestLabel = 16 << 10;  // bytes

    enum Kind { color, bold, italic, link, size, kinds };
    struct Tag {
        Kind kind;
        std::string text;    // empty for one that the label can't show
        std::size_t number;  // in the order of the message
        int fontSize = 0;
    };
    bool open(std::string_view inside, const Text& label);
    bool close(std::string_view name);
    void push(Kind kind, std::string_view inside, int fontSize = 0);
    void settleTags();
    void closeWrittenTags(std::size_t kept);

    std::array<std::vector<Tag>, kinds> open_;  // in the message, the innermost last
    std::vector<Tag> openInLabel_;
    std::size_t tagCount_ = 0;
    bool isSettled_ = true;  // the label has open what the message has
    std::string written_;
};

}  // namespace dorvo
