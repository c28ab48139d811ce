/*
 * Puts a script-facing label over a text component and delays the costly changes. A setter for
 * text, colour, font size or line mode stores the value, raises its pending flag and puts the
 * label in DorvoCompRenderQueue; setTextFromQueue later applies what is flagged and lowers the
 * flags. Other setters write to the component directly, so a queued value can still land after
 * them. Several getters ask the component first and fall back on the stored field without one. The
 * typewriter writes to the same component, frame by frame, through _playframe.
 */
#include "ui/widgets/DorvoText.h"

#include "core/DorvoEventEnum.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"
#include "services/DorvoLuaIO.h"
#include "ui/DorvoCompRenderQueue.h"
#include "ui/GuiTools.h"
#include "ui/widgets/DorvoTextLink.h"

namespace dorvo {

void DorvoText::myAwake() {
    DorvoComponent::myAwake();
    if (link()) link()->onHrefClick()->add({this, &DorvoText::OnHrefClick});
    // Kept before anything can replace it, since resetShader puts this material back.
    if (label()) firstMaterial_ = label()->material();
    DorvoCompRenderQueue::t_add(Ref<DorvoText>(this));
}

// The flag says what has changed, while the queue only holds the label. Setting several values
// before the queue runs therefore raises several flags, which one setTextFromQueue handles
// together.
void DorvoText::queue(bool& pending) {
    forceInit();
    pending = true;
    DorvoCompRenderQueue::t_add(Ref<DorvoText>(this));
}

void DorvoText::setTextFromQueue() {
    // Returns before any flag is lowered, so that without a text component the changes stay
    // pending.
    if (hasEnded() || !label()) return;
    Text& shown = *label();
    if (std::exchange(textPending_, false)) {
        // The cleaned text replaces the stored one, so that getTextStrWidth measures the same
        // characters that are shown.
        text_ = GuiTools::replaceIllegalTextWithoutEmoji(text_);
        // Text colour multiplies with the colours in tags, and white leaves those as written. This
        // has to come before the colour step below, which then applies white in place of a colour
        // that was waiting. When no colour waits, the component keeps the one it has.
        if (text_.find("</color>") != std::string::npos) textColor_ = Color(1, 1, 1, 1);
        shown.setText(text_);
    }
    if (std::exchange(colorPending_, false)) shown.setColor(textColor_);
    // The flag is lowered even with customerLayout set, so the request is dropped and doesn't come
    // back when customerLayout is turned off.
    if (std::exchange(lineModePending_, false) && !customerLayout)
        shown.setHorizontalOverflow(_multiLine ? HorizontalOverflow::wrap : HorizontalOverflow::overflow);
    if (std::exchange(fontSizePending_, false)) shown.setFontSize(fontSize_);
}

// Until the queue has run, this still gives the old text, because the component is asked first.
std::string DorvoText::text() const { return label() ? label()->text() : text_; }

void DorvoText::setText(const std::string& text) {
    text_ = text;
    queue(textPending_);
}

void DorvoText::setTextByIndex(std::int32_t id, bool bTime) {
    // With bTime, 7 shows as "07" and 42 as "42" at once, while 75 and -1 are queued as plain
    // text. Without bTime each number is shown at once, unpadded.
    if (bTime && (id < 0 || id > 59)) return setText(std::to_string(id));
    // Storing the number matters when an earlier setText still waits: the queue then applies
    // text_, which is this number and not the older text.
    text_ = (bTime && id < 10 ? "0" : "") + std::to_string(id);
    if (label()) label()->setText(text_);
}

void DorvoText::checkSpace() {
    // The flag is raised only when there is a text component, so a call made too early can be
    // repeated. Once it is up, further calls don't add a second listener.
    if (label() && !std::exchange(checksSpace_, true)) label()->listenToDirtyVertices({this, &DorvoText::OnTextChange});
}

void DorvoText::OnTextChange() {
    // Setting the text from within its own change listener can bring another call here. That one
    // finds no plain space left and sets nothing, which ends the loop.
    if (label() && label()->text().find(' ') != std::string::npos)
        label()->setText(text::replace(label()->text(), " ", no_breaking_space));
}

Color DorvoText::textColor() const { return label() ? label()->color() : textColor_; }

void DorvoText::setTextColor(Color color) {
    textColor_ = color;
    queue(colorPending_);
}

float DorvoText::textAlpha() const { return label() ? label()->color().a : 1; }

// Works on the component at once and leaves textColor_ alone. A colour applied later from the
// queue therefore brings its own alpha and replaces this one.
void DorvoText::setTextAlpha(float alpha) {
    if (!label()) return;
    Color color = label()->color();
    color.a = alpha;
    label()->setColor(color);
}

void DorvoText::setFontSize(std::int32_t size) {
    fontSize_ = size;
    queue(fontSizePending_);
}

void DorvoText::setTextFont() {
    // Does nothing when the component has a font already or no system font has been set.
    if (label() && !label()->font() && DorvoLuaIO::sysFont) label()->setFont(DorvoLuaIO::sysFont);
}

void DorvoText::setLinkColorAlpha(std::uint8_t r, std::uint8_t g, std::uint8_t b, std::uint8_t a) {
    if (link()) link()->setLinkColor(Color32(r, g, b, a));
}

void DorvoText::OnHrefClick(const Value& hrefName) { sendEvent(DorvoEventEnum::onTextLinkEvent, hrefName); }

void DorvoText::resetShader() {
    if (label()) label()->setMaterial(firstMaterial_);
}

void DorvoText::setMultiLine(bool multiLine) {
    _multiLine = multiLine;
    // Without a text component the value is stored but not queued.
    if (!customerLayout && label()) queue(lineModePending_);
}

void DorvoText::setHorizontalOverflow(std::int32_t overflow) {
    horizontalOverflow_ = overflow;
    // The queued line mode sets the same property of the component, so one that still waits will
    // override this when the queue runs.
    if (label() && (overflow == 0 || overflow == 1))
        label()->setHorizontalOverflow(overflow == 1 ? HorizontalOverflow::overflow : HorizontalOverflow::wrap);
}

void DorvoText::setVerticalOverflow(std::int32_t overflow) {
    verticalOverflow_ = overflow;
    if (label() && (overflow == 0 || overflow == 1))
        label()->setVerticalOverflow(overflow == 1 ? VerticalOverflow::overflow : VerticalOverflow::truncate);
}

void DorvoText::setAlignment(std::int32_t alignment) {
    constexpr TextAnchor anchors[] = {TextAnchor::upperLeft, TextAnchor::middleCenter, TextAnchor::lowerLeft};
    alignment_ = alignment;
    // The numbers start at 1 and the array at 0: 2 picks anchors[1], the middle. 0 or 4 is stored,
    // but the component keeps its alignment.
    if (label() && alignment >= 1 && alignment <= 3) label()->setAlignment(anchors[alignment - 1]);
}

float DorvoText::lineSpacing() const { return label() ? label()->lineSpacing() : lineSpacing_; }
void DorvoText::setLineSpacing(float spacing) {
    // The component gets the value and the field keeps a copy, for the getter to answer with when
    // there is no component. The best-fit setters below work the same way.
    if (label()) label()->setLineSpacing(spacing);
    lineSpacing_ = spacing;
}

bool DorvoText::resizeTextForBestFit() const { return label() ? label()->isBestFit() : bestFit_; }
void DorvoText::setResizeTextForBestFit(bool fit) {
    if (label()) label()->setBestFit(fit);
    bestFit_ = fit;
}

std::int32_t DorvoText::resizeTextMaxSize() const { return label() ? label()->bestFitMaximum() : maxSize_; }
void DorvoText::setResizeTextMaxSize(std::int32_t size) {
    if (label()) label()->setBestFitMaximum(size);
    maxSize_ = size;
}

std::int32_t DorvoText::resizeTextMinSize() const { return label() ? label()->bestFitMinimum() : minSize_; }
void DorvoText::setResizeTextMinSize(std::int32_t size) {
    if (label()) label()->setBestFitMinimum(size);
    minSize_ = size;
}

std::int32_t DorvoText::getTextWidth() {
    // Waiting text or font size would change the result, so they are applied before measuring. The
    // cast drops the fraction: 120.8 gives 120.
    setTextFromQueue();
    return label() ? static_cast<std::int32_t>(label()->preferredWidth()) : 0;
}

std::int32_t DorvoText::getTextHeight() {
    setTextFromQueue();
    return label() ? static_cast<std::int32_t>(label()->preferredHeight()) : 0;
}

std::int32_t DorvoText::getTextStrWidth() {
    setTextFromQueue();
    // Measures the stored text, which can differ from what the component shows: checkSpace swaps
    // spaces there, and the typewriter writes its own text.
    return GuiTools::calcTextWidth(*label(), text_);
}

std::int32_t DorvoText::getFontHeight() {
    setTextFromQueue();
    return label()->fontSize();
}

// Doesn't apply the queue first, so a font size that still waits isn't counted. Gives 0 when the
// component has no font.
float DorvoText::calcTextWidth(char32_t character) const {
    const Ref<Font>& font = label()->font();
    return font ? font->advance(character, label()->fontSize()) : 0;
}

void DorvoText::playDirect(const std::string& markup, float speed) {
    typewriter_.markup = GuiTools::replaceIllegalText(markup);
    typewriter_.speed = speed;
    // Reads the markup set just above, so it has to come after that and before play, or the
    // typewriter would start on what it read earlier.
    typewriter_.analyzeText();
    typewriter_.play(*label(), {this, &DorvoText::_playframe}, "DorvoText");
}

void DorvoText::_playframe(const Arguments&) {
    // Runs as a callback after playDirect has returned, so it looks for the text component again.
    if (label()) typewriter_.playFrame(*label());
}

void DorvoText::stop() { typewriter_.stop(*label()); }

void DorvoText::describe(ClassOf<DorvoText>& it) {
    using Given = std::optional<std::string>;
    // Shared by the "m_speed" field and the "speed" property below, which are two names for one
    // value.
    auto speed = +[](DorvoText& self) { return self.typewriter_.speed; };
    auto setSpeed = +[](DorvoText& self, float speed) { self.typewriter_.speed = speed; };
    it.extends<DorvoComponent>();
    it.staticProperty("no_breaking_space", [] { return std::string(no_breaking_space); });
    it.field("_textComp", &DorvoText::label);
    it.field("_multiLine", &DorvoText::_multiLine);
    it.field("_customerLayout", &DorvoText::customerLayout);
    it.field("m_speed", speed, setSpeed);
    it.field(
        "labelField", +[](DorvoText& self) { return self.typewriter_.markup; },
        +[](DorvoText& self, Given markup) { self.typewriter_.markup = markup.value_or(""); });
    it.property("speed", speed, setSpeed);
    // A script may pass no text at all, which counts as an empty one. "labelField" and
    // "playDirect" treat their markup the same way.
    it.property("text", &DorvoText::text, +[](DorvoText& self, Given text) { self.setText(text.value_or("")); });
    it.property("textColor", &DorvoText::textColor, &DorvoText::setTextColor);
    it.property("textAlpha", &DorvoText::textAlpha, &DorvoText::setTextAlpha);
    it.property("fontSize", &DorvoText::fontSize, &DorvoText::setFontSize);
    it.property("multiLine", &DorvoText::multiLine, &DorvoText::setMultiLine);
    it.property("customerLayout", &DorvoText::customerLayout);
    it.property("horizontalOverflow", &DorvoText::horizontalOverflow, &DorvoText::setHorizontalOverflow);
    it.property("verticalOverflow", &DorvoText::verticalOverflow, &DorvoText::setVerticalOverflow);
    it.property("alignment", &DorvoText::alignment, &DorvoText::setAlignment);
    it.property("lineSpacing", &DorvoText::lineSpacing, &DorvoText::setLineSpacing);
    it.property("resizeTextForBestFit", &DorvoText::resizeTextForBestFit, &DorvoText::setResizeTextForBestFit);
    it.property("resizeTextMaxSize", &DorvoText::resizeTextMaxSize, &DorvoText::setResizeTextMaxSize);
    it.property("resizeTextMinSize", &DorvoText::resizeTextMinSize, &DorvoText::setResizeTextMinSize);
    it.operation("setTextByIndex", &DorvoText::setTextByIndex);
    it.operation("setTextFromQueue", &DorvoText::setTextFromQueue);
    it.operation("checkSpace", &DorvoText::checkSpace);
    it.operation("OnTextChange", &DorvoText::OnTextChange);
    it.operation("setTextFont", &DorvoText::setTextFont);
    it.operation("setLinkColor", &DorvoText::setLinkColor);
    it.operation("setLinkColorAlpha", &DorvoText::setLinkColorAlpha);
    it.operation("resetShader", &DorvoText::resetShader);
    it.operation("getTextWidth", &DorvoText::getTextWidth);
    it.operation("getTextHeight", &DorvoText::getTextHeight);
    it.operation("getTextStrWidth", &DorvoText::getTextStrWidth);
    it.operation("getFontHeight", &DorvoText::getFontHeight);
    it.operation("calcTextWidth", +[](DorvoText& self, std::int32_t code) { return self.calcTextWidth(code); });
    it.operation(
        "playDirect", +[](DorvoText& self, Given markup, float speed) { self.playDirect(markup.value_or(""), speed); });
    it.operation("stop", &DorvoText::stop);
    it.operation("pause", &DorvoText::pause);
    it.operation("resume", &DorvoText::resume);
    it.operation("verticalMiddle", +[](DorvoText& self) { self.MakePixelPerfect(); });
    // Scripts still call these. Outlines and shadows are components of the template.
    for (const char* name : {"setOutline", "resetLabel"})
        it.operation(name, +[](DorvoText& self, Arguments) { self.forceInit(); });
    // These accept whatever arguments a script passes and have no effect.
    for (const char* name : {"setShadow", "playDissolve", "restoreMaterial"})
        it.operation(name, +[](DorvoText&, Arguments) {});
    it.holds(&DorvoText::firstMaterial_);
}
DORVO_CLASS(DorvoText);

}  // namespace dorvo
