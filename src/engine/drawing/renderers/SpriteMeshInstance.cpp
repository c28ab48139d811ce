/*
 * Registers the class as a MeshRenderer, with no fields of its own.
 */
#include "engine/drawing/renderers/SpriteMeshInstance.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void SpriteMeshInstance::describe(ClassOf<SpriteMeshInstance>& it) { it.extends<MeshRenderer>(); }
DORVO_CLASS(SpriteMeshInstance);

}  // namespace dorvo
