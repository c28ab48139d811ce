#include "launch/Loading1.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(Loading1);

}  // namespace dorvo
