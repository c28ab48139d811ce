#include "resources/DorvoGameCache.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoGameCache);

}  // namespace dorvo
