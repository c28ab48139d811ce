/*
 * Registers a component without fields; PathAgent looks whether it is running.
 */
#include "engine/paths/FunnelModifier.h"

namespace dorvo {

void FunnelModifier::describe(ClassOf<FunnelModifier>& it) { it.extends<Component>(); }
DORVO_CLASS(FunnelModifier);

}  // namespace dorvo
