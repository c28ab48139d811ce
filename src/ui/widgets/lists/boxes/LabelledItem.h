#pragma once
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {

class Text;

/// What tabs and the items of a menu share: the text "Label" below them, which is their name. They are children of a
/// layout, so they are deactivated when they hide.
class LabelledItem : public DorvoItemRender {
public:
    static void describe(ClassOf<LabelledItem>& it);

    /// As it was set; none until then.
    const std::optional<std::string>& label() const { return _label; }
    void setLabel(const std::optional<std::string>& label);
    /// A text becomes its label; anything else empties that.
    void setValue(const Value& value) override;
    std::string getName() override { return _label.value_or(""); }

protected:
    bool show_opt() const override { return false; }

    WidgetPart<Text> labelText{this, "Label"};

private:
    std::optional<std::string> _label;
};

}  // namespace dorvo
