/*
 * Registers the component that closes the splash screen when it starts.
 */
#include "app/CloseSplash.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(CloseSplash);

}  // namespace dorvo
