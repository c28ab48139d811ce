#include "net/ReceiveSocketDataMediator.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(ReceiveSocketDataMediator);

}  // namespace dorvo
