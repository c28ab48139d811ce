#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

class DorvoAccordion;
class DorvoButton;
class LayoutElement;
class Text;

/// One cell of an accordion. Its child "Button" is the header, with the title "Text" and the arrow "Image" below it;
/// its child "Content" shows while it is open, as high as the flexible height of its layout element.
class DorvoAccordionCell : public DorvoComponent {
public:
    static void describe(ClassOf<DorvoAccordionCell>& it);

    void setExpand(bool open);
    /// What a click on its header does.
    void toggle();
    void setLabel(const std::string& label);
    void setIndex(std::int32_t place);
    /// Of its title while it is closed. Setting it shows it, open or not.
    Color32 normalColor() const { return _normalColor; }
    void setNormalColor(Color32 color);

    Ref<DorvoAccordion> acc;
    std::int32_t index = 0;
    bool isExpand = false;
    float contentHeight = 10;                 // below 1 nothing shows when it opens
    std::int32_t showType = 0;                // 0 turns the arrow by a quarter, all others by a half
    Color32 selectColor{255, 255, 255, 255};  // of its title while it is open

protected:
    void myAwake() override;

private:
    void _onClickHandle(DorvoEvent&) { toggle(); }
    void joinAccordion();
    void showState();

    WidgetPart<DorvoButton> button{this, "Button"};
    WidgetPart<Text> title{this, "Button/Text"};
    WidgetPart<SceneObject> objSprArrow{this, "Button/Image"};
    WidgetPart<LayoutElement> content{this, "Content"};
    Color32 _normalColor{0, 0, 0, 255};
};

}  // namespace dorvo
