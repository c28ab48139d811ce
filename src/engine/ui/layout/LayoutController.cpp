/*
 * Registers a controller with the layout pass when it is enabled and takes it out when it is
 * disabled.
 */
#include "engine/ui/layout/LayoutController.h"

#include "engine/ui/layout/LayoutPass.h"

namespace dorvo {

void LayoutController::onEnabled() { LayoutPass::add(*this); }
void LayoutController::onDisabled() { LayoutPass::remove(*this); }

void LayoutController::describe(ClassOf<LayoutController>& it) { it.extends<Component>(); }
DORVO_CLASS(LayoutController);

}  // namespace dorvo
