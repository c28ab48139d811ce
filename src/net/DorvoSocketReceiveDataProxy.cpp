#include "net/DorvoSocketReceiveDataProxy.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoSocketReceiveDataProxy);

}  // namespace dorvo
