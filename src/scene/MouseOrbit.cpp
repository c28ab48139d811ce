/*
 * Holds the DORVO_CLASS line of a component defined in its header.
 */
#include "scene/MouseOrbit.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(MouseOrbit);

}  // namespace dorvo
