/*
 * Turns link markup into coloured, underlined and clickable labels. Whenever the vertices are
 * marked dirty, readAnchors rewrites the source into the shown text and records where each label
 * lies in it. When the mesh is built, those ranges become one box per line, under which the
 * underlines are drawn. A click is tested against the same boxes, so it matches the last mesh
 * built, not a text set since.
 */
#include "ui/widgets/DorvoTextLink.h"

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "engine/drawing/Camera.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

// The views point into the text that was searched, so they hold only while that text is unchanged.
// The range from start to end covers the whole link with its tags.
struct Anchor {
    std::size_t start, end;
    std::string_view target, label;
};

// With the target "shop" and the label "Go" at position 0, the target starts at 8, the bracket is
// at 12, the label at 13 and the closing tag at 15, so end is 19.
std::optional<Anchor> nextAnchor(std::string_view text, std::size_t from) {
    constexpr std::string_view opening = "<a href=", closing = "</a>";
    for (std::size_t start = text.find(opening, from); start != text.npos; start = text.find(opening, start + 1)) {
        std::size_t target = start + opening.size(), behind = text.find_first_of("> \t\n\v\f\r", target);
        // An empty target, or one followed by white space, is no link. The search goes on behind
        // it, and the text stays as written.
        if (behind == text.npos || behind == target || text[behind] != '>') continue;
        std::size_t label = behind + 1, end = text.find(closing, label);
        // With no closing tag from here on, later openings can't have one either.
        if (end == text.npos) break;
        return Anchor{start, end + closing.size(), text.substr(target, behind - target),
                      text.substr(label, end - label)};
    }
    return std::nullopt;
}

std::string colorTag(Color32 color) {
    // The tag takes 17 characters and the terminating zero, so it fits.
    char tag[20];
    std::snprintf(tag, sizeof tag, "<color=#%02x%02x%02x%02x>", color.r, color.g, color.b, color.a);
    return tag;
}

}  // namespace

void DorvoTextLink::setLinkColor(Color32 color) {
    // The colour is written into the shown text as a tag, so a new one needs the text to be read
    // again.
    _linkColor = color;
    markVerticesDirty();
}

void DorvoTextLink::onEnabled() {
    Text::onEnabled();
    if (!keepsBaseline) setAlignedByGeometry(true);
    markVerticesDirty();
}

void DorvoTextLink::dropListeners() {
    if (onHrefClick_) onHrefClick_->clear();
    Text::dropListeners();
}

void DorvoTextLink::markVerticesDirty() {
    readAnchors();  // first: who hears the marking may measure
    Text::markVerticesDirty();
}

void DorvoTextLink::readAnchors() {
    outputText_.clear();
    hrefs_.clear();
    std::size_t units = 0, read = 0;
    auto write = [&](std::string_view piece) {
        outputText_ += piece;
        // Returns the running total, which serves as the position behind the piece. With "Hi "
        // before the label "Go", the colour tag ends at 20, so first is 20 and end is 22. Tags
        // count as well.
        return units += text::length(piece);
    };
    std::string_view source = text();
    while (std::optional<Anchor> anchor = nextAnchor(source, read)) {
        write(source.substr(read, anchor->start - read));
        std::size_t first = write(colorTag(_linkColor)), end = write(anchor->label);
        write("</color>");
        hrefs_.push_back({first, end, std::string(anchor->target), {}});
        read = anchor->end;
    }
    outputText_ += source.substr(read);
}

void DorvoTextLink::buildMesh(VertexList& mesh) {
    // Comes first, because boxesOf reads the characters and lines that the generator has laid out.
    Text::buildMesh(mesh);
    if (!font() || hrefs_.empty()) return;
    for (HrefInfo& href : hrefs_) href.boxes = boxesOf(href);
    addUnderlines(mesh);
}

std::vector<Rect> DorvoTextLink::boxesOf(const HrefInfo& href) const {
    const std::vector<Vertex>& vertices = generator().vertices();
    const std::vector<TextGenerator::Line>& lines = generator().lines();
    // Characters that were cut off have no vertices to measure, so the range ends with the visible
    // ones.
    std::size_t end = std::min<std::size_t>(href.end, generator().visibleCharacters());
    std::vector<Rect> boxes;
    for (std::size_t at = href.first; at < end;) {
        // Finds the first line that starts after this character. If lines start at 0, 10 and 20, a
        // label from 8 to 13 is split into 8 to 10 and 10 to 13.
        auto next = std::ranges::upper_bound(lines, static_cast<int>(at), {}, &TextGenerator::Line::start);
        std::size_t lineEnd = next == lines.end() ? end : std::min<std::size_t>(end, next->start);
        // Starts inside out, so that the first vertex sets both corners. Each character has four
        // vertices.
        Vector2 low(INFINITY), high(-INFINITY);
        for (std::size_t i = 4 * at; i < 4 * lineEnd; ++i) {
            low = glm::min(low, Vector2(vertices[i].position));
            high = glm::max(high, Vector2(vertices[i].position));
        }
        // A stretch without width gets no box, and so no underline or click.
        if (high.x > low.x) boxes.push_back({low.x, low.y, high.x - low.x, high.y - low.y});
        at = lineEnd;
    }
    return boxes;
}

/// They are the font's "_", stretched: so they are drawn with the letters, from the same texture.
void DorvoTextLink::addUnderlines(VertexList& mesh) const {
    TextSettings settings = generationSettings(Vector2(0));
    // The stroke must not be wrapped, cut off or shrunk. It takes the size the generator really
    // used, which best fit may have changed.
    settings.horizontal = HorizontalOverflow::overflow;
    settings.vertical = VerticalOverflow::overflow;
    settings.bestFit = false;
    settings.size = generator().fontSize();
    TextGenerator stroke;
    stroke.generate("_", settings);
    Vector2 top = stroke.vertices()[0].uv, bottom = stroke.vertices()[2].uv;
    Rect middle{(top.x + bottom.x) / 2, bottom.y, 0, top.y - bottom.y};  // its soft ends would be drawn out
    // As thick as that, and clear of the letters.
    float height = stroke.vertices()[0].position.y - stroke.vertices()[2].position.y;
    // For a box at y 30 and a height of 2, the stroke starts at 27 and ends at 29, one unit below
    // the box.
    for (const HrefInfo& href : hrefs_)
        for (const Rect& box : href.boxes)
            mesh.addRect({box.x, box.y - height - 1, box.width, height}, _linkColor, middle);
}

void DorvoTextLink::onPointerClick(PointerEventData& event) {
    std::optional<Vector2> point = rectTransform().toLocalPoint(event.pressPosition, event.pressCamera.get());
    if (!point || !onHrefClick_) return;
    // The first box that holds the point wins, and the event is raised once.
    for (const HrefInfo& href : hrefs_)
        for (const Rect& box : href.boxes)
            if (box.contains(*point)) return onHrefClick_->raise(href.name);
}

void DorvoTextLink::describe(ClassOf<DorvoTextLink>& it) {
    it.extends<Text>();
    it.field("_linkColor", &DorvoTextLink::linkColor, &DorvoTextLink::setLinkColor);
    it.field("keepsBaseline", &DorvoTextLink::keepsBaseline);
    it.property("linkColor", &DorvoTextLink::linkColor, &DorvoTextLink::setLinkColor);
    it.property("onHrefClick", &DorvoTextLink::onHrefClick_);
    it.operation("SetVerticesDirty", &DorvoTextLink::markVerticesDirty);
    it.operation("OnPointerClick", &DorvoTextLink::onPointerClick);
}
DORVO_CLASS(DorvoTextLink);

}  // namespace dorvo
