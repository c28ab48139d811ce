/*
 * Registers the floating tip class as a plain extension of DorvoComponent.
 */
#include "ui/widgets/overlays/DorvoFloatTip.h"

namespace dorvo {

void DorvoFloatTip::describe(ClassOf<DorvoFloatTip>& it) { it.extends<DorvoComponent>(); }
DORVO_CLASS(DorvoFloatTip);

}  // namespace dorvo
