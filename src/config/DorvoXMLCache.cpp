/*
 * Applies the engine's class macro to the component, in one source file.
 */
#include "config/DorvoXMLCache.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoXMLCache);

}  // namespace dorvo
