/*
 * Applies DORVO_CLASS to ByteArray, whose describe names just its base.
 */
#include "net/ByteArray.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(ByteArray);

}  // namespace dorvo
