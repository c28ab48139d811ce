/*
 * Follows the tags of a message and writes labels in which they are properly nested. open_ keeps a
 * stack for each kind, as the message has it; openInLabel_ is what the current label has really
 * opened. readTag changes only open_ and marks the label as unsettled, and write brings the label
 * in line just before the next character. So tags with no character between them leave no trace,
 * and takeLabel can close everything while open_ carries over to the next label.
 */
#include "ui/widgets/chat/ChatMarkup.h"

#include <algorithm>
#include <utility>

#include "engine/object/Text.h"
#include "engine/text/TagColor.h"
#include "ui/widgets/DorvoTextLink.h"

namespace dorvo {
namespace {

// In the order of Kind: close turns an index into a kind, and closeWrittenTags a kind into a name,
// so the two lists must change together.
constexpr std::string_view tagNames[] = {"color", "b", "i", "a", "size"};  // by kind
constexpr std::size_t longestTag = 1024;                                   // each line of a link repeats it
constexpr int largestEnlargement = 2;  // rows don't grow, so larger letters would cover other players' lines
constexpr char32_t zeroWidthSpace = 0x200b;

bool isDigit(char32_t character) { return character >= '0' && character <= '9'; }
bool isLetter(char32_t character) { return (character | 0x20) >= 'a' && (character | 0x20) <= 'z'; }

/// Of "[12_3]" at the start of a text that begins with a bracket; 0 when it is no such token.
std::size_t faceTokenLength(std::string_view text) {
    // Two rounds, each of at least one digit and the character behind the number: for "[12_3]" at
    // goes from 1 to 4, behind the underscore, and then to 6, behind the bracket.
    std::size_t at = 1;
    for (char behindNumber : {'_', ']'}) {
        const std::size_t first = at;
        while (at < text.size() && isDigit(text[at])) ++at;
        if (at == first || at == text.size() || text[at++] != behindNumber) return 0;
    }
    return at;
}

std::string_view unquoted(std::string_view value) {
    const bool isQuoted = value.size() > 1 && value.front() == value.back() && (value[0] == '"' || value[0] == '\'');
    return isQuoted ? value.substr(1, value.size() - 2) : value;
}

}  // namespace

// The pieces are views into message, which must outlive them. "hi[1_2]yo" becomes "hi", the face
// "[1_2]" and "yo"; a bracket that begins no token stays in the text around it.
std::vector<ChatMarkup::Piece> ChatMarkup::cut(std::string_view message) {
    std::vector<Piece> pieces;
    std::size_t done = 0;
    for (std::size_t at = message.find('['); at != message.npos; at = message.find('[', at + 1)) {
        const std::size_t length = faceTokenLength(message.substr(at));
        if (length == 0) continue;
        if (at > done) pieces.push_back({message.substr(done, at - done), false});
        pieces.push_back({message.substr(at, length), true});
        done = at + length;
    }
    if (done < message.size()) pieces.push_back({message.substr(done), false});
    return pieces;
}

// Only the sum counts, not the order: a closer ahead of its opener also comes out as 0.
bool ChatMarkup::hasBalancedColors(std::string_view text) {
    constexpr std::string_view opener = "<color=#";
    std::int64_t unclosed = 0;
    for (std::size_t at = text.find('<'); at != text.npos; at = text.find('<', at + 1)) {
        const std::string_view rest = text.substr(at);
        if (rest.starts_with("</color>")) --unclosed;
        if (!rest.starts_with(opener) || rest.size() <= opener.size() + 6 || rest[opener.size() + 6] != '>') continue;
        unclosed +=
            std::ranges::all_of(rest.substr(opener.size(), 6), [](char c) { return isDigit(c) || isLetter(c); });
    }
    return unclosed == 0;
}

// Reading -------------------------------------------------------------------------------------------------------------

std::size_t ChatMarkup::readTag(std::string_view text, const Text& label) {
    if (!text.starts_with('<')) return 0;
    const std::size_t end = text.substr(0, longestTag).find_first_of("<>", 1);
    if (end == text.npos || text[end] != '>') return 0;
    const std::string_view inside = text.substr(1, end - 1);
    if (!(inside.starts_with('/') ? close(inside.substr(1)) : open(inside, label))) return 0;
    isSettled_ = false;
    return end + 1;
}

bool ChatMarkup::open(std::string_view inside, const Text& label) {
    const std::size_t equals = inside.find('=');
    const std::string_view name = inside.substr(0, equals);
    const std::string_view value = equals == inside.npos ? "" : inside.substr(equals + 1);
    if (inside == "b" || inside == "i") {
        push(inside == "b" ? bold : italic, inside);
    } else if (name == "color" && tagColor(text::toUnits(unquoted(value)))) {
        push(color, inside);
    } else if (name == "a href" && !value.empty() && value.find_first_of(" \t\n\v\f\r") == value.npos) {
        // A label that can't show links still gets an entry, with no text, so that the closer
        // finds its opener and neither is shown.
        push(link, dynamic_cast<const DorvoTextLink*>(&label) ? inside : "");
    } else if (int wanted = name == "size" ? text::to<std::int32_t>(unquoted(value)).value_or(0) : 0; wanted > 0) {
        // In a label of size 20, a wanted size of 500 becomes 40, both in the tag and in what
        // advance measures with.
        const int allowed = std::min(wanted, largestEnlargement * label.fontSize());
        push(size, "size=" + std::to_string(allowed), allowed);
    } else {
        return false;
    }
    return true;
}

void ChatMarkup::push(Kind kind, std::string_view inside, int fontSize) {
    // tagCount_ runs across all kinds, so number gives the order of the message and also tells one
    // tag from another in settleTags.
    open_[kind].push_back({kind, inside.empty() ? "" : "<" + std::string(inside) + ">", tagCount_++, fontSize});
}

bool ChatMarkup::close(std::string_view name) {
    const auto kind = std::ranges::find(tagNames, name) - std::begin(tagNames);
    // For an unknown name the search ends at index 5, which is kinds, and the closer is then left
    // as text.
    if (kind == kinds) return false;
    if (!open_[kind].empty()) open_[kind].pop_back();
    return true;
}

float ChatMarkup::advance(char32_t character, const Text& label) const {
    if (!label.font()) return 0;
    int style = static_cast<int>(label.fontStyle());
    if (!open_[bold].empty()) style |= static_cast<int>(FontStyle::bold);
    if (!open_[italic].empty()) style |= static_cast<int>(FontStyle::italic);
    const int fontSize = open_[size].empty() ? label.fontSize() : open_[size].back().fontSize;
    return label.font()->advance(character, fontSize, static_cast<FontStyle>(style));
}

// Writing -------------------------------------------------------------------------------------------------------------

void ChatMarkup::write(char32_t character) {
    // What was text here must not become a tag in the label, as "<si" and "ze=500>" would once a tag between is gone.
    if (written_.ends_with('<') && (isLetter(character) || character == '/')) text::append(written_, zeroWidthSpace);
    if (!std::exchange(isSettled_, true)) settleTags();
    text::append(written_, character);
}

/// A label understands tags only when they are nested. So those that were opened after one that ends are closed with
/// it, and opened again.
void ChatMarkup::settleTags() {
    std::vector<Tag> wanted;
    for (const std::vector<Tag>& ofKind : open_)
        if (!ofKind.empty() && !ofKind.back().text.empty()) wanted.push_back(ofKind.back());
    std::ranges::sort(wanted, {}, &Tag::number);
    // Tags that agree up to the first difference stay open. If b opens, then i, and then b is
    // closed, the label has b and i while only i is wanted. They differ at once, so i and b are
    // closed and i is opened again.
    const auto firstNew = std::ranges::mismatch(wanted, openInLabel_, {}, &Tag::number, &Tag::number).in1;
    closeWrittenTags(firstNew - wanted.begin());
    for (auto tag = firstNew; tag != wanted.end(); ++tag) written_ += tag->text;
    openInLabel_ = std::move(wanted);
}

void ChatMarkup::closeWrittenTags(std::size_t kept) {
    for (; openInLabel_.size() > kept; openInLabel_.pop_back())
        written_.append("</").append(tagNames[openInLabel_.back().kind]).append(">");
}

std::string ChatMarkup::takeLabel() {
    closeWrittenTags(0);
    // The next character must open again what still holds, even if no new tag has been read by
    // then.
    isSettled_ = false;
    return std::exchange(written_, "");
}

}  // namespace dorvo
