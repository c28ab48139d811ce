/*
 * Holds the DORVO_CLASS line of a component written wholly in its header.
 */
#include "scene/DorvoRoleMaterial.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoRoleMaterial);

}  // namespace dorvo
