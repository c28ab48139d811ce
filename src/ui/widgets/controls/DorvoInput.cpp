/*
 * Wraps an input field for scripts and cleans what is written in it. The field's change signal
 * leads to onTextChange, which either writes a cleaned text back, and so raises the signal again,
 * or sends the change event. The end of the editing leads to onSubmit. Both send through one
 * helper that can use the same event object again and again. Most settings go straight to the
 * field, and to members of this class only while there is no field.
 */
#include "ui/widgets/controls/DorvoInput.h"

#include "core/DorvoEventEnum.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/InputField.h"
#include "ui/GuiTools.h"

namespace dorvo {

void DorvoInput::myAwake() {
    DorvoComponent::myAwake();
    // Scripts read these two as they stand.
    shownText();
    placeholder();
    // The two texts are looked up before this check, so that they are there for scripts even
    // without a field.
    if (!field()) return;
    field()->onValueChanged().add({this, &DorvoInput::onTextChange});
    field()->onEndEdit().add({this, &DorvoInput::onSubmit});
    // flag13 is shared by all inputs and read only here, so a change to it reaches just the inputs
    // that wake afterwards.
    if (flag13) field()->hidesPhoneField = true;
}

std::string DorvoInput::text() const { return field() ? field()->text() : text_; }

void DorvoInput::setText(const std::string& text) {
    if (field())
        field()->setText(text);
    else
        text_ = text;
}

std::string DorvoInput::defaultText() const { return placeholder() ? placeholder()->text() : defaultText_; }

void DorvoInput::setDefaultText(const std::string& hint) {
    if (placeholder())
        placeholder()->setText(hint);
    else
        defaultText_ = hint;
}

// Without a field this answers -1 until a limit is set, which also means no limit.
std::int32_t DorvoInput::maxChar() const { return field() ? field()->characterLimit() : maxChar_; }

void DorvoInput::setMaxChar(std::int32_t limit) {
    if (field())
        field()->setCharacterLimit(limit);
    else
        maxChar_ = limit;
}

bool DorvoInput::isPassword() const {
    return field() ? field()->inputType() == InputField::InputType::password : isPassword_;
}

// Switching it off sets the standard type. The type from before is not remembered.
void DorvoInput::setPassword(bool password) {
    if (field())
        field()->setInputType(password ? InputField::InputType::password : InputField::InputType::standard);
    else
        isPassword_ = password;
}

bool DorvoInput::readOnly() const { return field() && field()->readOnly; }

// This has no member to stand in for the field: without one the setting is dropped, and readOnly
// answers false.
void DorvoInput::setReadOnly(bool readOnly) {
    if (field()) field()->readOnly = readOnly;
}

// A command in spite of its name: it changes the field and answers nothing.
void DorvoInput::isNumber() {
    if (field()) field()->setContentType(InputField::Content::integerNumber);
}

void DorvoInput::ActivateInputField() {
    if (field()) field()->focus();
}

void DorvoInput::DeactivateInputField() {
    if (field()) field()->unfocus();
}

void DorvoInput::addEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                                  const std::string& sign) {
    // The field's signals are connected in myAwake, so the set-up is forced before the listener is
    // added.
    forceInit();
    DorvoComponent::addEventListener(name, callback, sign);
}

void DorvoInput::addEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign) {
    forceInit();
    DorvoComponent::addEventListener(name, proxyId, sign);
}

// The text is read from the field and not from the argument. After the component has ended,
// nothing is cleaned or sent.
void DorvoInput::onTextChange(const Value&) {
    if (hasEnded() || !field()) return;
    const std::string typed = text();
    const std::string clean =
        bFilterEmoji ? GuiTools::replaceIllegalText(typed) : GuiTools::replaceIllegalTextWithoutEmoji(typed);
    // A dirty text takes two passes: the first writes the clean one, the second finds nothing to
    // change and sends the event, so listeners hear of it once. This relies on the cleaning being
    // stable: if a cleaned text were altered again each time, the calls would not end.
    if (clean != typed)
        setText(clean);  // which comes back here
    else
        send(DorvoEventEnum::onChangeEvent, changeEvt_, flag3);
}

void DorvoInput::onSubmit(const Value&) {
    if (!hasEnded()) send(DorvoEventEnum::t_onEndEvent, endEvt_, flag2);
}

// `kept` is changeEvt_ or endEvt_ itself, so a new event replaces the old one there. With `reuses`
// the same object carries each text in turn: a listener that holds on to the event will see its
// data change at the next send, and should take the text out at once.
void DorvoInput::send(const char* name, Ref<DorvoEvent>& kept, bool reuses) {
    if (!kept || !reuses) kept = create<DorvoEvent>(name);
    kept->data = text();
    dispatchEvent(Ref<DorvoEvent>(kept));  // a listener's own change may put another there
}

void DorvoInput::describe(ClassOf<DorvoInput>& it) {
    using Absent = std::optional<std::string>;
    it.extends<DorvoComponent>();
    it.field("_inputField", &DorvoInput::field);
    it.field("_textComp", &DorvoInput::shownText);
    it.field("_placeholder", &DorvoInput::placeholder);
    it.field("_bFilterEmoji", &DorvoInput::bFilterEmoji);
    it.property("bFilterEmoji", &DorvoInput::bFilterEmoji);
    // A missing text from a script counts as an empty one, here and for the hint below.
    it.property("text", &DorvoInput::text, +[](DorvoInput& self, Absent text) { self.setText(text.value_or("")); });
    it.property(
        "defaultText", &DorvoInput::defaultText,
        +[](DorvoInput& self, Absent hint) { self.setDefaultText(hint.value_or("")); });
    it.property("maxChar", &DorvoInput::maxChar, &DorvoInput::setMaxChar);
    it.property("isPassword", &DorvoInput::isPassword, &DorvoInput::setPassword);
    it.property("readOnly", &DorvoInput::readOnly, &DorvoInput::setReadOnly);
    it.operation("isNumber", &DorvoInput::isNumber);
    it.operation("ActivateInputField", &DorvoInput::ActivateInputField);
    it.operation("DeactivateInputField", &DorvoInput::DeactivateInputField);
    it.operation("onTextChange", &DorvoInput::onTextChange);
    it.operation("onSubmit", &DorvoInput::onSubmit);
    // Scripts still call these. The keyboard comes with the focus, and moves nothing.
    it.operation("openKeyboard", &DorvoInput::forceInit);
    it.operation("sendInputAdaption", +[](DorvoInput&, float) {});
    it.operation("LockInput", +[](DorvoInput&, Ref<InputField>) {});
    it.variable("flag13", &flag13);
    it.variable("flag2", &flag2);
    it.variable("flag3", &flag3);
    it.holds(&DorvoInput::changeEvt_, &DorvoInput::endEvt_);
}
DORVO_CLASS(DorvoInput);

}  // namespace dorvo
