/*
 * Registers the class as a kind of DorvoScrollContainerBaseV, adding no fields.
 */
#include "ui/widgets/lists/scrolling/DorvoGridScroll.h"

namespace dorvo {

void DorvoGridScroll::describe(ClassOf<DorvoGridScroll>& it) { it.extends<DorvoScrollContainerBaseV>(); }
DORVO_CLASS(DorvoGridScroll);

}  // namespace dorvo
