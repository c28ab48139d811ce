#include "resources/DorvoLoader.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoLoader);

}  // namespace dorvo
