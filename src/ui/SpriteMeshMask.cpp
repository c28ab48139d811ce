#include "ui/SpriteMeshMask.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(SpriteMeshMask);

}  // namespace dorvo
