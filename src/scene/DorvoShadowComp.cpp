/*
 * Holds the DORVO_CLASS line; the component's operations are in its header.
 */
#include "scene/DorvoShadowComp.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoShadowComp);

}  // namespace dorvo
