/*
 * Sends click and submit alike through one private method that raises the button's event.
 */
#pragma once
#include "engine/ui/controls/ControlEvent.h"
#include "engine/ui/controls/Selectable.h"

namespace dorvo {

/// Something to be pressed.
class Button : public Selectable {
public:
    static void describe(ClassOf<Button>& it);

    ControlEvent& onClick() const { return *onClick_; }

    bool handles(EventKind kind) const override;
    void onPointerClick(PointerEventData& event) override { press(); }
    void onSubmit(BaseEventData& event) override { press(); }
    void dropListeners() override { onClick_->clear(); }

private:
    void press();

    // Created with the button and never set anew, so onClick can dereference it without a check.
    Ref<ControlEvent> onClick_ = create<ControlEvent>();
};

}  // namespace dorvo
