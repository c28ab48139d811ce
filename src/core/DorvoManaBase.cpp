/*
 * Registers `DorvoManaBase`; its description stands in the header.
 */
#include "core/DorvoManaBase.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoManaBase);

}  // namespace dorvo
