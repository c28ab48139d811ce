/*
 * Keeps the DORVO_CLASS line out of the header that defines the component.
 */
#include "scene/DorvoRoleShadow.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoRoleShadow);

}  // namespace dorvo
