/*
 * Adds click and submit to the events a Selectable handles, and tells the listeners of a press
 * only while the button is interactable.
 */
#include "engine/ui/controls/Button.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

bool Button::handles(EventKind kind) const {
    return kind == EventKind::click || kind == EventKind::submit || Selectable::handles(kind);
}

void Button::press() {
    if (isInteractable()) onClick_->raise();
}

void Button::describe(ClassOf<Button>& it) {
    it.extends<Selectable>();
    it.property("onClick", +[](Button& self) { return self.onClick_; });
}
DORVO_CLASS(Button);

}  // namespace dorvo
