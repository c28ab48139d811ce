/*
 * Describes command lists as assets and offers their clearing by name.
 */
#include "engine/drawing/CommandList.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void CommandList::describe(ClassOf<CommandList>& it) {
    it.extends<Asset>();
    it.operation("Clear", &CommandList::clear);
}

DORVO_CLASS(CommandList);

}  // namespace dorvo
