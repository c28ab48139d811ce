#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// Destroys its scene object a while after its start.
class LaterDisposeComp : public Component {
public:
    static void describe(ClassOf<LaterDisposeComp>& it);
    void onStart() override;

    float time = 0;  // seconds of game time; 0: never
};

}  // namespace dorvo
