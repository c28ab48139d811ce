#pragma once
#include "ui/DorvoComponent.h"

namespace dorvo {

/// Base of the widgets that show one of two children at a time; at first the first.
template <class Child>
class TogglePair : public DorvoComponent {
public:
    /// True shows the first.
    void setToggle(bool first) {
        forceInit();
        toggle = first;
        if (const Ref<Child>& shown = first ? btn1() : btn2()) shown->show();
        if (const Ref<Child>& hidden = first ? btn2() : btn1()) hidden->hide();
    }

    bool toggle = false;  // as it was set last

protected:
    TogglePair(const char* first, const char* second) : btn1(this, first), btn2(this, second) {}

    void myAwake() override {
        DorvoComponent::myAwake();
        setToggle(true);
    }

    template <class Widget>
    static void describePair(ClassOf<Widget>& it) {
        it.template extends<DorvoComponent>();
        it.field("btn1", &TogglePair::btn1);
        it.field("btn2", &TogglePair::btn2);
        it.property("toggle", &TogglePair::toggle);
        it.operation("setToggle", &TogglePair::setToggle);
    }

    WidgetPart<Child> btn1, btn2;
};

}  // namespace dorvo
