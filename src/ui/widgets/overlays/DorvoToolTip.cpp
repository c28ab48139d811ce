/*
 * Registers the tooltip class as a plain extension of DorvoComponent.
 */
#include "ui/widgets/overlays/DorvoToolTip.h"

namespace dorvo {

void DorvoToolTip::describe(ClassOf<DorvoToolTip>& it) { it.extends<DorvoComponent>(); }
DORVO_CLASS(DorvoToolTip);

}  // namespace dorvo
