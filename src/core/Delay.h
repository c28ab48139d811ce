#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// Hides its scene object at creation and shows it a little later.
class Delay : public Component {
public:
    static void describe(ClassOf<Delay>& it);
    void onCreated() override;

    float delayTime = 1;  // seconds

private:
    void DelayFunc();
};

}  // namespace dorvo
