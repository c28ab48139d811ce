/*
 * Keeps the DORVO_CLASS line apart from the header defining the component.
 */
#include "scene/MouseScale.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(MouseScale);

}  // namespace dorvo
