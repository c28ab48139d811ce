/*
 * Registers a container that overrides none of its base's steps.
 */
#include "ui/widgets/lists/boxes/DorvoGrid.h"

namespace dorvo {

void DorvoGrid::describe(ClassOf<DorvoGrid>& it) { it.extends<DorvoContainerComponent>(); }
DORVO_CLASS(DorvoGrid);

}  // namespace dorvo
