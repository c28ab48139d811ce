/*
 * Enters IosInteractive in the class system, with nothing beyond its base.
 */
#include "app/IosInteractive.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(IosInteractive);

}  // namespace dorvo
