/*
 * Keeps an item's label apart from the text that shows it, so label() and getName() answer even
 * where that text is absent. A label of none is shown as an empty text.
 */
#include "ui/widgets/lists/boxes/LabelledItem.h"

#include "engine/ui/Text.h"

namespace dorvo {

void LabelledItem::setLabel(const std::optional<std::string>& label) {
    _label = label;
    if (labelText()) labelText()->setText(label.value_or(""));
}

void LabelledItem::setValue(const Value& value) {
    DorvoItemRender::setValue(value);
    setLabel(value.isText() ? std::optional(value.toText()) : std::nullopt);
}

void LabelledItem::describe(ClassOf<LabelledItem>& it) {
    it.extends<DorvoItemRender>();
    it.abstract();
    it.property("label", &LabelledItem::label, &LabelledItem::setLabel);
}
DORVO_CLASS(LabelledItem);

}  // namespace dorvo
