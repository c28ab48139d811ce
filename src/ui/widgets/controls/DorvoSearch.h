#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoButton;
class DorvoInput;

/// A search box: the input "input" and the button "button" below it.
///
/// It passes the button's "onClickEvent" on, with the text as its data.
class DorvoSearch : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoSearch>& it);

    std::string text() const;
    void setText(const std::string& text);
    /// The input's hint.
    std::string defaultText() const;
    void setDefaultText(const std::string& hint);
    /// The button's.
    std::string label() const;
    void setLabel(const std::string& label);

protected:
    void myAwake() override;
    /// Only the button searches: a tap beside it has no text to bring.
    void createClickEvent() override {}

private:
    void onButtonClicked(DorvoEvent& event);

    WidgetPart<DorvoInput> input{this, "input"};
    WidgetPart<DorvoButton> btn{this, "button"};
    std::string text_, defaultText_, label_;  // these answer while there is no part to ask
};

}  // namespace dorvo
