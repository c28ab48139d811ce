/*
 * Holds the object's grid layout to one fixed column, so that more entries make it longer
 * downwards; an object without such a layout is left alone.
 */
#include "ui/widgets/lists/boxes/DorvoVBox.h"

#include "engine/ui/layout/GridLayoutGroup.h"

namespace dorvo {

void DorvoVBox::setLayout() {
    GridLayoutGroup* grid = sceneObject().get<GridLayoutGroup>();
    if (!grid) return;
    grid->setConstraint(GridLayoutGroup::Constraint::fixedColumns);
    grid->setConstraintCount(1);
}

void DorvoVBox::describe(ClassOf<DorvoVBox>& it) { it.extends<DorvoContainerComponent>(); }
DORVO_CLASS(DorvoVBox);

}  // namespace dorvo
