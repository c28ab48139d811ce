#include "media/DorvoSound.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoSound);

}  // namespace dorvo
