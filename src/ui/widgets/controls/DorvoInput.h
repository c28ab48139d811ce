#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class InputField;
class Text;

/// A text that the player writes: the input field on its object, with the texts "Text" and "Placeholder" below it.
///
/// Whatever is typed, pasted or set is cleaned first: it can't place pictures, and loses its emoji. Then comes one
/// "onChangeEvent" with the clean text. "t_onEndEvent" tells the end of the editing. Neither has a target.
class DorvoInput : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoInput>& it);

    std::string text() const;
    void setText(const std::string& text);
    /// The hint that shows while it is empty.
    std::string defaultText() const;
    void setDefaultText(const std::string& hint);
    /// 0 or less is no limit.
    std::int32_t maxChar() const;
    void setMaxChar(std::int32_t limit);
    bool isPassword() const;
    void setPassword(bool password);
    bool readOnly() const;
    void setReadOnly(bool readOnly);
    /// From now on only whole numbers can be typed.
    void isNumber();

    // The focus.
    void ActivateInputField();
    void DeactivateInputField();

    // Who listens hears it also before its first frame.
    void addEventListener(const std::string& name, const DorvoEvent::EventCallback& callback,
                          const std::string& sign = {}) override;
    void addEventListener(const std::string& name, std::int32_t proxyId, const std::string& sign = {}) override;

    bool bFilterEmoji = true;

    static inline bool flag13 = true;  // the phone shows no text box of its own above the keys
    static inline bool flag2 = true;   // each end of the editing sends the same event again
    static inline bool flag3 = true;   // and so does each change

protected:
    void myAwake() override;

private:
    void onTextChange(const Value& typed);
    void onSubmit(const Value& typed);
    void send(const char* name, Ref<DorvoEvent>& kept, bool reuses);

    WidgetPart<InputField> field{this};
    WidgetPart<Text> shownText{this, "Text"}, placeholder{this, "Placeholder"};
    Ref<DorvoEvent> changeEvt_, endEvt_;
    // These answer while there is no part to ask.
    std::string text_, defaultText_;
    std::int32_t maxChar_ = -1;
    bool isPassword_ = false;
};

}  // namespace dorvo
