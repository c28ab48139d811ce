/*
 * Applies DORVO_CLASS to DorvoCommand, whose describe names just its base.
 */
#include "net/DorvoCommand.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoCommand);

}  // namespace dorvo
