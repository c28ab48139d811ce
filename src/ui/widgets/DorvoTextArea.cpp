/*
 * Keeps one growing text in the content of a scroll view and can reveal it with a typewriter. The
 * component shows the text, while typewriter_.fullText holds the whole of it, which getText
 * returns, so appending and clearing change both. To play, markup is stored, analysed and then
 * started; each frame comes back through _playframe. The component is looked up through
 * contentText on each use and not kept.
 */
#include "ui/widgets/DorvoTextArea.h"

#include "engine/object/ClassOf.h"
#include "engine/ui/Text.h"
#include "ui/GuiTools.h"

namespace dorvo {

void DorvoTextArea::appendText(const std::string& text) {
    // Cleaned once, before it goes to both places, so that the shown text and fullText gain the
    // same characters.
    std::string added = GuiTools::replaceIllegalText(text);
    Ref<Text> label = contentText();
    label->setText(label->text() + added);
    typewriter_.fullText += added;
}

void DorvoTextArea::clear() {
    contentText()->setText("");
    typewriter_.fullText.clear();
}

void DorvoTextArea::playDirect(const std::string& markup, float speed) {
    typewriter_.markup = GuiTools::replaceIllegalText(markup);
    typewriter_.speed = speed;
    // Needed here although play can analyse too: play does so only when nothing has been analysed
    // yet, and would otherwise repeat the previous text.
    analyzeText();
    play();
}

void DorvoTextArea::play() {
    if (!typewriter_.hasAnalyzed()) analyzeText();
    typewriter_.play(*contentText(), {this, &DorvoTextArea::_playframe}, "DorvoTextArea");
}

void DorvoTextArea::_playframe(const Arguments&) {
    // The content may have no text component by the time a frame arrives, in which case the frame
    // is skipped.
    if (Ref<Text> label = contentText()) typewriter_.playFrame(*label);
}

void DorvoTextArea::stop() { typewriter_.stop(*contentText()); }

void DorvoTextArea::describe(ClassOf<DorvoTextArea>& it) {
    using Given = std::optional<std::string>;
    auto speed = +[](DorvoTextArea& self) { return self.typewriter_.speed; };
    auto setSpeed = +[](DorvoTextArea& self, float speed) { self.typewriter_.speed = speed; };
    it.extends<DorvoScrollView>();
    it.field("m_speed", speed, setSpeed);
    it.field(
        "labelField", +[](DorvoTextArea& self) { return self.typewriter_.markup; },
        +[](DorvoTextArea& self, Given markup) { self.typewriter_.markup = markup.value_or(""); });
    it.property("speed", speed, setSpeed);
    it.operation("onStart", &DorvoTextArea::onStart);
    it.operation("appendText", +[](DorvoTextArea& self, Given text) { self.appendText(text.value_or("")); });
    it.operation("getText", &DorvoTextArea::getText);
    it.operation("clear", &DorvoTextArea::clear);
    it.operation(
        "playDirect",
        +[](DorvoTextArea& self, Given markup, float speed) { self.playDirect(markup.value_or(""), speed); });
    it.operation("analyzeText", &DorvoTextArea::analyzeText);
    it.operation("play", &DorvoTextArea::play);
    it.operation("stop", &DorvoTextArea::stop);
    it.operation("checkStop", &DorvoTextArea::checkStop);
    it.operation("pause", &DorvoTextArea::pause);
    it.operation("resume", &DorvoTextArea::resume);
}
DORVO_CLASS(DorvoTextArea);

}  // namespace dorvo
