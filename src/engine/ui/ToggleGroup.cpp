/*
 * Registers the group as a component whose one field is read and written without a setter.
 */
#include "engine/ui/ToggleGroup.h"

#include "engine/object/ClassOf.h"
#include "engine/ui/Toggle.h"

namespace dorvo {

void ToggleGroup::describe(ClassOf<ToggleGroup>& it) {
    it.extends<Component>();
    it.field("allowSwitchOff", &ToggleGroup::allowsOff);
}
DORVO_CLASS(ToggleGroup);

}  // namespace dorvo
