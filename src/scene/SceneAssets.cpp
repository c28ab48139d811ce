/*
 * Holds the DORVO_CLASS line of a component defined in its header.
 */
#include "scene/SceneAssets.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(SceneAssets);

}  // namespace dorvo
