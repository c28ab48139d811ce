/*
 * Registers a component type that adds nothing to its base.
 */
#include "scene/models/DorvoModelShowComp.h"

namespace dorvo {

void DorvoModelShowComp::describe(ClassOf<DorvoModelShowComp>& it) { it.extends<DorvoComponent>(); }
DORVO_CLASS(DorvoModelShowComp);

}  // namespace dorvo
