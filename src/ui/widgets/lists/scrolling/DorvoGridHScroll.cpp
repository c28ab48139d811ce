/*
 * Registers the class as a kind of DorvoScrollContainerBaseH, adding no fields.
 */
#include "ui/widgets/lists/scrolling/DorvoGridHScroll.h"

namespace dorvo {

void DorvoGridHScroll::describe(ClassOf<DorvoGridHScroll>& it) { it.extends<DorvoScrollContainerBaseH>(); }
DORVO_CLASS(DorvoGridHScroll);

}  // namespace dorvo
