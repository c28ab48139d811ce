#include "effects/tweens/DorvoTweenShake.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <utility>

#include "config/DorvoEngConfig.h"
#include "engine/object/Finite.h"
#include "engine/time/Clock.h"

namespace dorvo {

void DorvoTweenShake::play(float range, float seconds) {
    finite(range, "range");
    if (isShaking_) stop();
    rest_ = transform().position();
    frameTotal_ = Value(std::ceil(seconds * static_cast<float>(DorvoEngConfig::targetFrameRate))).int32();
    if (frameTotal_ == 0) return;
    currFrame_ = 0;
    range_ = range;
    isShaking_ = true;
    setEnabled(true);
}

void DorvoTweenShake::stop() {
    setEnabled(false);
    offset_ = Vector3(0);
    if (std::exchange(isShaking_, false)) transform().setPosition(rest_);
}

void DorvoTweenShake::onUpdate() {
    if (!isShaking_) return;
    if (++currFrame_ >= frameTotal_) {
        stop();
        return dispatchEvent("onCompleteEvent");
    }
    Vector3 unshaken = transform().position() - offset_;
    do {
        for (int axis = 0; axis < 3; ++axis) offset_[axis] = Random::between(-1, 1);
    } while (glm::length(offset_) > 1);
    offset_ *= range_;
    transform().setPosition(unshaken + offset_);
}

void DorvoTweenShake::describe(ClassOf<DorvoTweenShake>& it) {
    it.extends<DorvoBehaviour>();
    it.operation("play", &DorvoTweenShake::play);
    it.operation("stop", &DorvoTweenShake::stop);
}
DORVO_CLASS(DorvoTweenShake);

}  // namespace dorvo
