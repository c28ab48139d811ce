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
    if (run_enabled) stop();
    cachePos = transform().position();
    frameTotal = Value(std::ceil(seconds * static_cast<float>(DorvoEngConfig::targetFrameRate))).int32();
    if (frameTotal == 0) return;
    currFrame = 0;
    shake_rg = range;
    run_enabled = true;
    setEnabled(true);
}

void DorvoTweenShake::stop() {
    setEnabled(false);
    deltaPos = Vector3(0);
    if (std::exchange(run_enabled, false)) transform().setPosition(cachePos);
}

void DorvoTweenShake::onUpdate() {
    if (!run_enabled) return;
    if (++currFrame >= frameTotal) {
        stop();
        return dispatchEvent("onCompleteEvent");
    }
    Vector3 unshaken = transform().position() - deltaPos;
    do {
        for (int axis = 0; axis < 3; ++axis) deltaPos[axis] = Random::between(-1, 1);
    } while (glm::length(deltaPos) > 1);
    deltaPos *= shake_rg;
    transform().setPosition(unshaken + deltaPos);
}

void DorvoTweenShake::describe(ClassOf<DorvoTweenShake>& it) {
    it.extends<DorvoBehaviour>();
    it.operation("play", &DorvoTweenShake::play);
    it.operation("stop", &DorvoTweenShake::stop);
}
DORVO_CLASS(DorvoTweenShake);

}  // namespace dorvo
