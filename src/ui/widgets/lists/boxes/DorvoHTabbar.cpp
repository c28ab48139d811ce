/*
 * Registers the row of tabs with its base and two colours.
 */
#include "ui/widgets/lists/boxes/DorvoHTabbar.h"

namespace dorvo {

void DorvoHTabbar::describe(ClassOf<DorvoHTabbar>& it) { describeBar(it); }
DORVO_CLASS(DorvoHTabbar);

}  // namespace dorvo
