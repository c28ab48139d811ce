/*
 * Hands the agent's arrival on to the path control on the same object, and does nothing if there
 * is none.
 */
#include "scene/paths/PathFollowerFix.h"

#include "scene/paths/DorvoPathFollowControl.h"

namespace dorvo {

void PathFollowerFix::OnTargetReached() {
    if (auto* control = sceneObject().get<DorvoPathFollowControl>()) control->OnTargetReached();
}

void PathFollowerFix::describe(ClassOf<PathFollowerFix>& it) { it.extends<PathAgent>(); }
DORVO_CLASS(PathFollowerFix);

}  // namespace dorvo
