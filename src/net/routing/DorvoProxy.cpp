/*
 * Describes `DorvoProxy` as a class that adds nothing to `DorvoDyBehaviour`.
 */
#include "net/routing/DorvoProxy.h"

namespace dorvo {

void DorvoProxy::describe(ClassOf<DorvoProxy>& it) { it.extends<DorvoDyBehaviour>(); }
DORVO_CLASS(DorvoProxy);

}  // namespace dorvo
