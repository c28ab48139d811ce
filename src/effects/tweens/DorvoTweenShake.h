#pragma once
#include "core/DorvoBehaviour.h"
#include "engine/tween/Excursion.h"

namespace dorvo {

/// Shakes its object for a while, puts it back and sends "onCompleteEvent".
class DorvoTweenShake : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoTweenShake>& it);

    /// `range` is how far it strays, in the world's units.
    void play(float range, float seconds);
    void stop();

    void onUpdate() override;
    void onDisabled() override { excursion_.end(); }  // also when it stops or ends

private:
    bool run_enabled = false;
    float shake_rg = 0.5f;  // its range
    std::int32_t frameTotal = 0, currFrame = 0;
    Excursion excursion_;
};

}  // namespace dorvo
