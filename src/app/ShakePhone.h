#pragma once
#include "engine/scene/Component.h"

namespace dorvo {

/// Watches the device's acceleration and reports a shake.
class ShakePhone : public Component {
public:
    static void describe(ClassOf<ShakePhone>& it);
    void onCreated() override;
    void onUpdate() override;

    bool enabledShake = true;  // vibrate as an answer
    float check_dis = 2;       // change of the vertical acceleration from one frame to the next, in g

private:
    float old_y_ = 0;
};

}  // namespace dorvo
