#pragma once
#include "ui/widgets/lists/boxes/DorvoTabbarBtn.h"

namespace dorvo {

/// A box whose children are tabs. A click doesn't select by itself: the scripts listen to the tabs, or to
/// `getAllChildToCompGroup`, and set `selectedIndex`.
template <class Box>
class Tabbar : public Box {
public:
    // Of the labels of the tabs that it has now.
    Color32 selectColor() const { return _selectColor; }
    void setSelectColor(Color32 color) { tellTabs(&DorvoTabbarBtn::setSelectColor, _selectColor = color); }
    Color32 normalColor() const { return _normalColor; }
    void setNormalColor(Color32 color) { tellTabs(&DorvoTabbarBtn::setNormalColor, _normalColor = color); }

protected:
    const ClassInfo& itemRendererClass() const override { return classOf<DorvoTabbarBtn>(); }

    template <class Bar>
    static void describeBar(ClassOf<Bar>& it) {
        it.template extends<Box>();
        it.property("selectColor", &Tabbar::selectColor, &Tabbar::setSelectColor);
        it.property("normalColor", &Tabbar::normalColor, &Tabbar::setNormalColor);
    }

private:
    void tellTabs(void (DorvoTabbarBtn::*set)(Color32), Color32 color) {
        for (const Ref<DorvoItemRender>& tab : this->childItems()) (*as<DorvoTabbarBtn>(tab).*set)(color);
    }

    Color32 _selectColor{0, 0, 0, 0}, _normalColor{0, 0, 0, 0};
};

}  // namespace dorvo
