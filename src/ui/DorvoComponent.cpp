#include "ui/DorvoComponent.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoComponent);

}  // namespace dorvo
