#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

/// Turns its object about the vertical axis during a drag that began beside the UI. It switches itself off at its
/// start.
class MouseOrbitSimple : public DorvoBehaviour {
public:
    static void describe(ClassOf<MouseOrbitSimple>& it);
    void onStart() override;
    void onUpdate() override;

    float x = 0;  // the yaw, in degrees
    bool isActivated = false;
    float testMouseX = 0;  // the pointer's way in the last step

private:
    void turn();
};

}  // namespace dorvo
