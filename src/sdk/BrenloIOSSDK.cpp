/*
 * Registers the empty component's class, with `Component` as its base.
 */
#include "sdk/BrenloIOSSDK.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void BrenloIOSSDK::describe(ClassOf<BrenloIOSSDK>& it) { it.extends<Component>(); }
DORVO_CLASS(BrenloIOSSDK);

}  // namespace dorvo
