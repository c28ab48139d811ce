/*
 * Applies DORVO_CLASS to DorvoBaseLua, whose describe only names its base.
 */
#include "core/DorvoBaseLua.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoBaseLua);

}  // namespace dorvo
