/*
 * Sets a text with a generator and hands the quads to the mesh, with the font and layout choices
 * kept in one settings value. Drawing completes a copy of it with colour, room, pivot and canvas
 * scale. Measuring uses another copy and remembers one result for each axis, so a preferred size
 * can be asked for before a mesh has been built.
 */
#include "engine/ui/Text.h"

#include <cmath>

#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/ui/Canvas.h"

namespace dorvo {

// Setting an equal value again marks nothing dirty.
template <class T>
void Text::change(T& place, const T& value) {
    if (place == value) return;
    place = value;
    markAllDirty();
}

Text::Text() { settings_.font = Font::standard(); }

void Text::setText(const std::string& text) { change(text_, text); }
void Text::setFont(const Ref<Font>& font) { change(settings_.font, font); }
void Text::setFontSize(int size) { change(settings_.size, size); }
void Text::setFontStyle(FontStyle style) { change(settings_.style, style); }
void Text::setAlignment(TextAnchor anchor) { change(settings_.anchor, anchor); }
void Text::setLineSpacing(float spacing) { change(settings_.lineSpacing, finite(spacing, "lineSpacing")); }
void Text::setHorizontalOverflow(HorizontalOverflow overflow) { change(settings_.horizontal, overflow); }
void Text::setVerticalOverflow(VerticalOverflow overflow) { change(settings_.vertical, overflow); }
void Text::setRichText(bool rich) { change(settings_.richText, rich); }
void Text::setBestFit(bool fit) { change(settings_.bestFit, fit); }
void Text::setBestFitMinimum(int size) { change(settings_.minimumSize, size); }
void Text::setBestFitMaximum(int size) { change(settings_.maximumSize, size); }

void Text::setAlignedByGeometry(bool aligned) { change(settings_.byGeometry, aligned); }

TextSettings Text::generationSettings(Vector2 extents) const {
    TextSettings settings = settings_;
    settings.color = color();
    settings.extents = extents;
    settings.pivot = rectTransform().pivot();
    // Without a canvas the value from settings_ stays.
    if (const Canvas* canvas = this->canvas()) settings.pixelsPerUnit = canvas->scaleFactor();
    return settings;
}

float Text::measured(int axis) const {
    TextSettings settings = settings_;
    // The height depends on the present width, at which lines may wrap; the width is measured
    // without regard to the rectangle.
    settings.extents = {axis == 0 ? 0 : rectTransform().rect().width, 0};
    Measure& last = measures_[axis];
    // The setters needn't clear this cache, as a changed text or setting shows up in the
    // comparison. Colour, pivot and canvas scale aren't filled in here, so a change of them causes
    // no new measuring.
    if (last.text != shownText() || last.settings != settings) {
        auto measure = axis == 0 ? &TextGenerator::preferredWidth : &TextGenerator::preferredHeight;
        last = {shownText(), settings, measure(shownText(), settings)};
    }
    return last.size;
}

Ref<Texture> Text::mainTexture() const {
    return font() ? Ref<Texture>(font()->texture()) : MaskableGraphic::mainTexture();
}

std::optional<Rect> Text::reach() const {
    Vector2 beyond(2.0f * (isBestFit() ? bestFitMaximum() : fontSize()));  // for what hangs out of its lines
    // The whole preferred size is added on both sides, which covers left, centred and right text
    // alike. With font size 20, no best fit and a preferred width of 300, a rectangle from 0 to
    // 100 reaches from -340 to 440.
    if (horizontalOverflow() == HorizontalOverflow::overflow) beyond.x += preferredWidth();
    if (verticalOverflow() == VerticalOverflow::overflow) beyond.y += std::abs(preferredHeight());
    Rect rect = rectTransform().rect();
    return Rect{rect.x - beyond.x, rect.y - beyond.y, rect.width + 2 * beyond.x, rect.height + 2 * beyond.y};
}

void Text::buildMesh(VertexList& mesh) {
    if (!font()) return;
    Rect rect = rectTransform().rect();
    // The generator is a member because isOutdated and generator() ask it about this result later.
    generator_.generate(shownText(), generationSettings({rect.width, rect.height}));
    const std::vector<Vertex>& vertices = generator_.vertices();
    // Twelve vertices give i = 0 and 4, so two quads. Adding to i, instead of subtracting from the
    // unsigned size, keeps an empty list from wrapping round.
    for (std::size_t i = 0; i + 7 < vertices.size(); i += 4)  // without the trailing four
        mesh.addQuad({vertices[i], vertices[i + 1], vertices[i + 2], vertices[i + 3]});
}

void Text::describe(ClassOf<Text>& it) {
    it.extends<MaskableGraphic>();
    it.field("font", &Text::font, &Text::setFont);
    it.field("fontSize", &Text::fontSize, &Text::setFontSize);
    it.field("fontStyle", &Text::fontStyle, &Text::setFontStyle);
    it.field("alignment", &Text::alignment, &Text::setAlignment);
    it.field("lineSpacing", &Text::lineSpacing, &Text::setLineSpacing);
    it.field("horizontalOverflow", &Text::horizontalOverflow, &Text::setHorizontalOverflow);
    it.field("verticalOverflow", &Text::verticalOverflow, &Text::setVerticalOverflow);
    it.field("supportRichText", &Text::hasRichText, &Text::setRichText);
    it.field("resizeTextForBestFit", &Text::isBestFit, &Text::setBestFit);
    it.field("resizeTextMinSize", &Text::bestFitMinimum, &Text::setBestFitMinimum);
    it.field("resizeTextMaxSize", &Text::bestFitMaximum, &Text::setBestFitMaximum);
    it.field("alignByGeometry", &Text::isAlignedByGeometry, &Text::setAlignedByGeometry);
    it.field("text", &Text::text, &Text::setText);
    it.property("preferredWidth", &Text::preferredWidth);
    it.property("preferredHeight", &Text::preferredHeight);
}
DORVO_CLASS(Text);

}  // namespace dorvo
