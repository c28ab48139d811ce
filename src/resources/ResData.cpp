#include "resources/ResData.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(ResData);

}  // namespace dorvo
