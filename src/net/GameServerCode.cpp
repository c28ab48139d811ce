#include "net/GameServerCode.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(GameServerCode);

}  // namespace dorvo
