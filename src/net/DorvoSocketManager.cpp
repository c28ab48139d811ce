#include "net/DorvoSocketManager.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoSocketManager);

}  // namespace dorvo
