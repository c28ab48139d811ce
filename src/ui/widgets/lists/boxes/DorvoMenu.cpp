/*
 * Makes a column whose entries are shown by DorvoMenuItem; all else comes from DorvoVBox.
 */
#include "ui/widgets/lists/boxes/DorvoMenu.h"

#include "ui/widgets/lists/boxes/DorvoMenuItem.h"

namespace dorvo {

const ClassInfo& DorvoMenu::itemRendererClass() const { return classOf<DorvoMenuItem>(); }

void DorvoMenu::describe(ClassOf<DorvoMenu>& it) { it.extends<DorvoVBox>(); }
DORVO_CLASS(DorvoMenu);

}  // namespace dorvo
