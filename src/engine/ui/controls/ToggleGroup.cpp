/*
 * Hands out its toggles as a new list of references, made from the plain pointers that `Toggle`
 * enters and removes, so a toggle may leave while a caller goes through them.
 */
#include "engine/ui/controls/ToggleGroup.h"

#include "engine/object/ClassOf.h"
#include "engine/ui/controls/Toggle.h"

namespace dorvo {

std::vector<Ref<Toggle>> ToggleGroup::toggles() const {
    return std::vector<Ref<Toggle>>(toggles_.begin(), toggles_.end());
}

void ToggleGroup::describe(ClassOf<ToggleGroup>& it) {
    it.extends<Component>();
    it.field("allowSwitchOff", &ToggleGroup::allowsOff);
}
DORVO_CLASS(ToggleGroup);

}  // namespace dorvo
