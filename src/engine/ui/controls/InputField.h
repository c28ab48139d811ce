#pragma once
#include <string>

#include "engine/input/Input.h"
#include "engine/ui/controls/ControlEvent.h"
#include "engine/ui/controls/Selectable.h"

namespace dorvo {

class Text;
class TextCaret;

/// A text that the player writes. A tap gives it the focus; a tap elsewhere, or Enter in a single line, takes it away.
class InputField : public Selectable {
public:
    static void describe(ClassOf<InputField>& it);

    const std::string& text() const { return text_; }
    /// Cut off at the limit. Listeners are told, and may write again.
    void setText(const std::string& text);

    /// What shows the text.
    const Ref<Text>& textComponent() const { return shown_; }
    void setTextComponent(const Ref<Text>& component);
    /// Shown while the field is empty.
    const Ref<Graphic>& placeholder() const { return placeholder_; }
    void setPlaceholder(const Ref<Graphic>& placeholder);

    /// How many 16-bit units it takes; 0 or less is no limit.
    std::int32_t characterLimit() const { return limit_; }
    void setCharacterLimit(std::int32_t limit);
    /// What can be typed. Code may write anything.
    enum class Content { standard, integerNumber, decimalNumber, alphanumeric, emailAddress, password, pin };
    Content contentType() const { return content_; }
    /// Sets the input type as well.
    void setContentType(Content content);
    /// A password shows as asterisks.
    enum class InputType { standard, password };
    InputType inputType() const { return inputType_; }
    void setInputType(InputType type);
    bool isMultiLine() const { return multiLine_; }
    void setMultiLine(bool multiLine);
    bool readOnly = false;
    /// Asks the phone not to show a text box of its own above the keys.
    bool hidesPhoneField = false;

    bool isFocused() const { return focused_; }
    void focus();
    /// Ends the editing.
    void unfocus();
    /// Position of the caret, and the other end of what is marked.
    int caret() const { return caret_; }
    int mark() const { return mark_; }
    void setCaret(int caret, int mark);

    ControlEvent& onValueChanged() const { return *onValueChanged_; }
    /// Editing has ended: the focus is lost, or a single line was sent with Enter.
    ControlEvent& onEndEdit() const { return *onEndEdit_; }

    bool handles(EventKind kind) const override;
    void onPointerDown(PointerEventData& event) override;
    void onPointerClick(PointerEventData& event) override;
    void onDrag(PointerEventData& event) override;
    void onUpdateSelected(BaseEventData& event) override;
    void onDeselect(BaseEventData& event) override { unfocus(); }
    void onSubmit(BaseEventData& event) override { focus(); }
    void onEnabled() override;
    void onDisabled() override;
    void dropListeners() override;

private:
    void take(const Stroke& stroke);
    void takeShortcut(Key key);
    /// Puts a text in place of what lies between two positions; the caret then stands behind it.
    void replace(int from, int to, const std::u16string& text);
    void type(std::string_view typed);
    /// Whether a character can be typed into a text at a position.
    bool allows(char32_t character, std::u16string_view text, int at) const;
    void write(std::u16string units, int caret);
    /// The position of the next character, in either direction.
    int beside(int position, int direction) const;
    int onNextLine(int direction) const;
    void moveCaret(int to, bool marks) { setCaret(to, marks ? mark_ : to); }
    int positionAt(const PointerEventData& event) const;
    void markTo(const PointerEventData& event);
    void show();
    /// Moves a text that is too long for its place so that the caret stays in view.
    std::u16string inView(const std::u16string& units, int caret);
    /// Tells the input method where the caret is.
    void placeCaret() const;

    std::string text_;
    std::string composed_;  // shows at the caret, and isn't typed yet
    Ref<Text> shown_;
    Ref<Graphic> placeholder_;
    Ref<TextCaret> caretGraphic_;
    Ref<PointerEventData> marking_;  // the finger that drags over the text
    std::int32_t limit_ = 0;
    Content content_ = Content::standard;
    InputType inputType_ = InputType::standard;
    bool multiLine_ = false, focused_ = false;
    int caret_ = 0, mark_ = 0;
    int first_ = 0;          // of the units in view
    double caretMoved_ = 0;  // the time, since when it blinks
    Ref<ControlEvent> onValueChanged_ = create<ControlEvent>(), onEndEdit_ = create<ControlEvent>();
};

}  // namespace dorvo
