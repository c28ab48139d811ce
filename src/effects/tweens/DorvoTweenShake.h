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

    /// Puts an object back for a moment if it is being shaken: before somebody notes its place, or gives it another.
    static void settle(const SceneObject& object);

    void onUpdate() override;

private:
    void stray(Vector3 offset);

    bool run_enabled = false;
    float shake_rg = 0.5f;  // its range
    std::int32_t frameTotal = 0, currFrame = 0;
    Excursion place_;  // in its parent, which may move meanwhile
};

}  // namespace dorvo
