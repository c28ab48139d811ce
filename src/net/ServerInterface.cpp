#include "net/ServerInterface.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(ServerInterface);

}  // namespace dorvo
