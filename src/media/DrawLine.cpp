#include "media/DrawLine.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DrawLine);

}  // namespace dorvo
