/*
 * Holds the object's grid layout to one fixed row, so that more entries make it longer sideways;
 * an object without such a layout is left alone.
 */
#include "ui/widgets/lists/boxes/DorvoHBox.h"

#include "engine/ui/layout/GridLayoutGroup.h"

namespace dorvo {

void DorvoHBox::setLayout() {
    GridLayoutGroup* grid = sceneObject().get<GridLayoutGroup>();
    if (!grid) return;
    grid->setConstraint(GridLayoutGroup::Constraint::fixedRows);
    grid->setConstraintCount(1);
}

void DorvoHBox::describe(ClassOf<DorvoHBox>& it) { it.extends<DorvoContainerComponent>(); }
DORVO_CLASS(DorvoHBox);

}  // namespace dorvo
