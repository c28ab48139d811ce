/*
 * Turns bracket markup into a flat row of pieces and answers the text as it stands after each
 * step. parse fills the row, goStep and setLastStep move shown_, the number of pieces that show,
 * and getCurText joins those and closes what is still open. Each start in the row has its own end,
 * which the parser adds where the text has none; the other methods rely on that pairing. parse
 * appends to the row, so release comes before a new text.
 */
#include "ui/widgets/StepTextRoot.h"

#include <algorithm>

#include "engine/object/Text.h"
#include "ui/GuiTools.h"

namespace dorvo {
namespace {

/// What ends the element that a symbol begins; empty when it begins none.
std::string closerOf(const std::string& symbol) {
    if (StepTextRoot::IsColor(symbol)) return "[-]";
    if (symbol.starts_with("[url=")) return "[/url]";
    for (const char* opener : {"[sub]", "[sup]", "[b]", "[i]", "[u]", "[s]", "[c]"})
        if (symbol == opener) return "[/" + symbol.substr(1);
    return {};
}

}  // namespace

bool StepTextRoot::IsColor(std::string_view symbol) {
    return (symbol.size() == 8 || symbol.size() == 10) && symbol.front() == '[' && symbol.back() == ']' &&
           std::all_of(symbol.begin() + 1, symbol.end() - 1, [](unsigned char c) { return GuiTools::IsHex(c); });
}

std::string StepTextRoot::GetColorBySymbol(std::string_view symbol) {
    return std::string(symbol.substr(1, symbol.size() - 2));
}

void StepTextRoot::release() {
    pieces_.clear();
    clear();
}

void StepTextRoot::parse(std::string_view text) {
    const std::u16string all = text::toUnits(text);
    const std::u16string_view units = all;
    std::vector<Open> open;
    MarkupState unused;
    for (std::size_t at = 0; at < units.size();) {
        std::size_t from = at;
        bool isSymbol = GuiTools::ParseSymbol(units, at, unused);
        if (!isSymbol) at = std::min(units.find(u'[', at + 1), units.size());
        std::string read = text::fromUnits(units.substr(from, at - from));
        if (!isSymbol || !parseElement(read, open)) appendElementText(read);
    }
    for (; !open.empty(); open.pop_back()) pieces_.push_back({Piece::Kind::end, pieces_[open.back().start].ending, {}});
}

bool StepTextRoot::parseElement(const std::string& symbol, std::vector<Open>& open) {
    if (std::string closer = closerOf(symbol); !closer.empty()) {
        // The index of the start piece that is pushed next. An index stays good when pieces_
        // grows; a pointer would not.
        open.push_back({pieces_.size(), closer});
        if (!IsColor(symbol))
            pieces_.push_back({Piece::Kind::start, symbol, {}});
        else
            pieces_.push_back({Piece::Kind::start, "<color=#" + GetColorBySymbol(symbol) + ">", "</color>"});
        return true;
    }
    if (open.empty() || open.back().closer != symbol) return false;
    // A colour has had its ending since its start. Another element learns it here, so that a step
    // inside it can already close it.
    std::string& ending = pieces_[open.back().start].ending;
    if (ending.empty()) ending = symbol;
    pieces_.push_back({Piece::Kind::end, ending, {}});
    open.pop_back();
    return true;
}

void StepTextRoot::appendElementText(std::string_view text) {
    for (std::size_t at = 0; at < text.size();) {
        std::size_t from = at;
        text::next(text, at);
        pieces_.push_back({Piece::Kind::character, std::string(text.substr(from, at - from)), {}});
    }
}

// The end must follow directly: in [b][i][/i][/b] only the inner element is empty. A start has at
// least its own end behind it, so at + 1 stays in the row.
bool StepTextRoot::isEmptyElement(std::size_t at) const {
    return pieces_[at].kind == Piece::Kind::start && pieces_[at + 1].kind == Piece::Kind::end;
}

void StepTextRoot::clear() {
    shown_ = 0;
    started_ = skipsEmpty_ = false;
}

// With [b]a[/b]c the first step moves shown_ from 0 to 3 and the second to 4. Taking the ends
// along lets the last character's step reach the size that isEnd waits for.
void StepTextRoot::goStep() {
    started_ = true;
    auto passOver = [this](Piece::Kind kind) {
        while (shown_ < pieces_.size() && pieces_[shown_].kind == kind) ++shown_;
    };
    passOver(Piece::Kind::start);
    if (shown_ < pieces_.size()) ++shown_;  // a character, or the end of an empty element
    passOver(Piece::Kind::end);
}

void StepTextRoot::setLastStep() {
    shown_ = pieces_.size();
    started_ = skipsEmpty_ = true;
}

std::string StepTextRoot::getCurText() const {
    std::string text;
    std::vector<const Piece*> open;
    for (std::size_t at = 0; at < shown_; ++at) {
        if (skipsEmpty_ && isEmptyElement(at)) {
            ++at;
            continue;
        }
        const Piece& piece = pieces_[at];
        text += piece.text;
        if (piece.kind == Piece::Kind::start)
            open.push_back(&piece);
        else if (piece.kind == Piece::Kind::end)
            open.pop_back();
    }
    for (; !open.empty(); open.pop_back()) text += open.back()->ending;
    return text;
}

}  // namespace dorvo
