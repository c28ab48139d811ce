/*
 * Holds the `DORVO_CLASS` line of the tween base, outside its header.
 */
#include "effects/DorvoTweenBase.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoTweenBase);

}  // namespace dorvo
