#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

/// Shakes its object for a while, puts it back and sends "onCompleteEvent".
class DorvoTweenShake : public DorvoBehaviour {
public:
    static void describe(ClassOf<DorvoTweenShake>& it);

    /// `range` is how far it strays, in the world's units.
    void play(float range, float seconds);
    void stop();

    void onUpdate() override;

private:
    bool isShaking_ = false;
    float range_ = 0.5f;
    std::int32_t frameTotal_ = 0, currFrame_ = 0;
    Vector3 rest_{0}, offset_{0};
};

}  // namespace dorvo
