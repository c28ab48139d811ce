#include "net/DorvoSocketSendDataProxy.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoSocketSendDataProxy);

}  // namespace dorvo
