/*
 * Registers the column of tabs with its base and two colours.
 */
#include "ui/widgets/lists/boxes/DorvoVTabbar.h"

namespace dorvo {

void DorvoVTabbar::describe(ClassOf<DorvoVTabbar>& it) { describeBar(it); }
DORVO_CLASS(DorvoVTabbar);

}  // namespace dorvo
