#include "update/PkgCrcThread.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(PkgCrcThread);

}  // namespace dorvo
