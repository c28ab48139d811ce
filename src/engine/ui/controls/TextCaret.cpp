/*
 * Draws a caret or a marked range over a text, and finds the caret position nearest to a point.
 * Positions count UTF-16 units, and lines() works out where the pen stands before and after each
 * unit of a line. caretAt(), positionAt() and buildMesh() all work from that list, which is made
 * anew at each call. Its coordinates are the text's own, which fit the caret because over() gives
 * both the same rectangle and pivot.
 */
#include "engine/ui/controls/TextCaret.h"

#include <algorithm>

#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Text.h"

namespace dorvo {
namespace {

constexpr float thickness = 2;
constexpr Color markColor{0.4f, 0.65f, 1, 0.45f};

}  // namespace

Ref<TextCaret> TextCaret::over(const Ref<Text>& text) {
    Ref<SceneObject> object = SceneObject::makeRect("Caret", Ref<Transform>(&text->transform()));
    Ref<RectTransform> rect = object->rectTransform();
    rect->setAnchorMin(Vector2(0));
    rect->setAnchorMax(Vector2(1));
    rect->setSizeDelta(Vector2(0));
    rect->setPivot(text->rectTransform().pivot());  // so that both have the same coordinates
    Ref<TextCaret> caret = object->add<TextCaret>();
    caret->text_ = text;
    caret->setHitTarget(false);
    return caret;
}

void TextCaret::place(int from, int to) {
    from_ = std::min(from, to);
    to_ = std::max(from, to);
    markVerticesDirty();
}

std::vector<TextCaret::Line> TextCaret::lines() const {
    std::vector<Line> lines;
    if (!text_ || !text_->font()) return lines;
    text_->rebuild();
    // A copy, so that generating a space below leaves the text's own layout alone.
    TextGenerator generator = text_->generator();
    std::u16string units = text::toUnits(text_->text());
    if (generator.lines().empty()) {  // an empty text has a caret too
        Rect room = text_->rectTransform().rect();
        generator.generate(" ", text_->generationSettings({room.width, room.height}));
    }
    for (std::size_t i = 0; i < generator.lines().size(); ++i) {
        const TextGenerator::Line& line = generator.lines()[i];
        std::size_t end = i + 1 < generator.lines().size() ? generator.lines()[i + 1].start : units.size();
        // The line break gets no pen of its own: in "ab\ncd" the first line ends at 2, and
        // position 3 starts the second. The first check keeps an empty last line from taking the
        // break before it as its own.
        if (end > std::size_t(line.start) && units[end - 1] == u'\n') --end;
        std::u16string_view content = std::u16string_view(units).substr(line.start, end - line.start);
        lines.push_back({line.start, pens(content, *text_, line.left), line.top, line.height});
    }
    return lines;
}

std::vector<float> TextCaret::pens(std::u16string_view units, const Text& look, float start) {
    std::vector<float> pens{start};
    std::string text = text::fromUnits(units);
    for (std::size_t at = 0; at < text.size();) {
        char32_t character = text::next(text, at);
        // A character of two units needs two pens, or later positions would shift: one with an
        // advance of 10, starting at 0, gives 0, 0, 10.
        if (character >= 0x10000) pens.push_back(pens.back());  // between the halves of a pair
        pens.push_back(pens.back() + look.font()->advance(character, look.fontSize(), look.fontStyle()));
    }
    return pens;
}

Rect TextCaret::caretAt(int position) const {
    std::vector<Line> lines = this->lines();
    if (lines.empty()) return {};
    // The last line that starts at or before the position has it, so the place where a line wraps
    // counts as the start of the next.
    std::size_t i = 0;
    while (i + 1 < lines.size() && lines[i + 1].start <= position) ++i;
    const Line& line = lines[i];
    std::size_t pen = std::clamp<std::size_t>(position - line.start, 0, line.pens.size() - 1);
    return {line.pens[pen], line.top - line.height, 0, line.height};
}

int TextCaret::positionAt(Vector2 point) const {
    std::vector<Line> lines = this->lines();
    if (lines.empty()) return 0;
    std::size_t i = 0;
    while (i + 1 < lines.size() && point.y < lines[i].top - lines[i].height) ++i;
    const std::vector<float>& pens = lines[i].pens;
    auto isNearer = [&](float a, float b) { return std::abs(a - point.x) < std::abs(b - point.x); };
    // Of equal distances min_element takes the first, so a point never lands between the halves of
    // a pair.
    return lines[i].start + static_cast<int>(std::min_element(pens.begin(), pens.end(), isNearer) - pens.begin());
}

void TextCaret::buildMesh(VertexList& mesh) {
    if (from_ == to_) {
        Rect caret = caretAt(from_);
        return mesh.addRect({caret.x, caret.y, thickness, caret.height}, text_ ? text_->color() : Color());
    }
    for (const Line& line : lines()) {
        int last = static_cast<int>(line.pens.size()) - 1;
        // Cuts the range to this line: 1 to 4 in "ab\ncd" marks 1 to 2 of the first line and 0 to
        // 1 of the second, which starts at 3. On a line outside the range both ends meet, and
        // nothing is drawn.
        int from = std::clamp(from_ - line.start, 0, last), to = std::clamp(to_ - line.start, 0, last);
        if (from < to)
            mesh.addRect({line.pens[from], line.top - line.height, line.pens[to] - line.pens[from], line.height},
                         markColor);
    }
}

void TextCaret::describe(ClassOf<TextCaret>& it) { it.extends<MaskableGraphic>(); }
DORVO_CLASS(TextCaret);

}  // namespace dorvo
