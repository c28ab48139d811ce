#include "resources/ResLoadBundle.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(ResLoadBundle);

}  // namespace dorvo
