#pragma once
#include "engine/paths/PathAgent.h"

namespace dorvo {

/// A path agent that tells the control beside it when it has arrived.
class PathFollowerFix : public PathAgent {
public:
    static void describe(ClassOf<PathFollowerFix>& it);
    void OnTargetReached() override;
};

}  // namespace dorvo
