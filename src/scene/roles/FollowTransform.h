#pragma once
#include "engine/scene/Transform.h"

namespace dorvo {

/// Keeps its object where another is, and turned like it, once the animators have moved that.
class FollowTransform : public Component {
public:
    static void describe(ClassOf<FollowTransform>& it);
    void onLateUpdate() override;

    Ref<Transform> target;
};

}  // namespace dorvo
