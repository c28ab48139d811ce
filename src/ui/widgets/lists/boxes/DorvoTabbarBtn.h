#pragma once
#include "ui/widgets/DorvoButton.h"
#include "ui/widgets/lists/boxes/LabelledItem.h"

namespace dorvo {

/// One tab: the engine's button and the image on its object, and its label. While it is selected it looks pressed, has
/// its `selectColor` and takes no clicks. One whose button has no transition can't be selected.
class DorvoTabbarBtn : public LabelledItem {
public:
    static void describe(ClassOf<DorvoTabbarBtn>& it);

    void setSelected(bool isSelected) override;
    void setEnabled(bool enabled) override;
    bool isEnable() const override;
    void toGray(bool gray);
    void checkMaterialKeyword();
    /// Of the image that shows its state.
    float buttonNormalAlpha() const;
    void setButtonNormalAlpha(float alpha);

    // Of its label.
    Color32 selectColor() const { return _selectColor; }
    void setSelectColor(Color32 color);
    /// At first the label's own. Setting it shows it, selected or not.
    Color32 normalColor();
    void setNormalColor(Color32 color);
    bool multiLine() const { return _multiLine; }
    void setMultiLine(bool wraps);

    void onCopied(const Component& original) override;

protected:
    void myAwake() override;

private:
    Ref<Image> targetImage() const;
    void onPress(DorvoEvent&);

    WidgetPart<Button> button{this};
    WidgetPart<Image> image{this};
    Ref<Material> saveMaterial;
    DorvoButton::Unpressed unselected_;
    Color32 _selectColor{165, 189, 203, 255}, _normalColor{0, 0, 0, 0};
    std::optional<std::pair<Color32, Color32>> copied_;  // both, of the selected tab that it still looks like
    bool _multiLine = false;
};

}  // namespace dorvo
