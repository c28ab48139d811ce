/*
 * Takes a value as its label through LabelledItem, and calls MakePixelPerfect only once the new
 * text is set.
 */
#include "ui/widgets/lists/boxes/DorvoMenuItem.h"

namespace dorvo {

void DorvoMenuItem::setValue(const Value& value) {
    LabelledItem::setValue(value);
    MakePixelPerfect();
}

void DorvoMenuItem::describe(ClassOf<DorvoMenuItem>& it) {
    it.extends<LabelledItem>();
    it.operation("onStart", &DorvoMenuItem::onStart);
}
DORVO_CLASS(DorvoMenuItem);

}  // namespace dorvo
