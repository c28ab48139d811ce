/*
 * Names Component as the base, and holds the DORVO_CLASS line.
 */
#include "scene/controls/MouseBase.h"

namespace dorvo {

void MouseBase::describe(ClassOf<MouseBase>& it) { it.extends<Component>(); }
DORVO_CLASS(MouseBase);

}  // namespace dorvo
