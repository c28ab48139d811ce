/*
 * Describes a kind of `MeshRenderer` that lists no members of its own.
 */
#include "engine/drawing/SpriteMeshInstance.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void SpriteMeshInstance::describe(ClassOf<SpriteMeshInstance>& it) { it.extends<MeshRenderer>(); }

}  // namespace dorvo
