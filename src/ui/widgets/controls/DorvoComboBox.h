#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class Dropdown;
class Text;

/// One of several texts: the drop-down on its object, and the text "Label" below it. It counts from 1.
///
/// Another choice, the player's or code's, sends "onChangeEvent" with its number.
class DorvoComboBox : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoComboBox>& it);

    const std::vector<std::string>& dataProvider() const { return dataProvider_; }
    /// The first of them is then chosen, without an event.
    void setDataProvider(const std::vector<std::string>& options);
    /// The same from one text, with "|" between them.
    void setDataProviderLua(const std::string& options);

    /// 0 while there is nothing to choose from.
    std::int32_t selectedIndex() const;
    /// A number that no option has chooses nothing.
    void setSelectedIndex(std::int32_t number);
    /// What its label says.
    std::string value() const;
    void setValue(const std::string& value);

protected:
    void myAwake() override;

private:
    void onChosen(const Value& index);

    WidgetPart<Dropdown> dropdown{this};
    WidgetPart<Text> labelText{this, "Label"};
    std::vector<std::string> dataProvider_;
    // These answer while there is no part to ask.
    std::string value_;
    std::int32_t number_ = 0;
};

}  // namespace dorvo
