#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

/// Stays upright and heads the way the battle camera does.
class LookCamera : public DorvoBehaviour {
public:
    static void describe(ClassOf<LookCamera>& it);
    void onUpdate() override;
};

}  // namespace dorvo
