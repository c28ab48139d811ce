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
    frameTotal = Value(std::ceil(seconds * static_cast<float>(DorvoEngConfig::targetFrameRate))).int32();
    if (frameTotal == 0) return;
    currFrame = 0;
    shake_rg = range;
    run_enabled = true;
    setEnabled(true);
}

void DorvoTweenShake::stop() {
    setEnabled(false);
    if (std::exchange(run_enabled, false)) stray(Vector3(0));
    place_ = {};
}

void DorvoTweenShake::settle(const SceneObject& object) {
    if (auto* shake = object.get<DorvoTweenShake>(); shake && shake->run_enabled) shake->stray(Vector3(0));
}

void DorvoTweenShake::stray(Vector3 offset) {
    Transform& shaken = transform();
    Vector3 rest = place_.restNow(shaken.localPosition());
    shaken.setLocalPosition(rest);
    if (offset != Vector3(0)) shaken.setPosition(shaken.position() + offset);
    place_ = {rest, shaken.localPosition()};
}

void DorvoTweenShake::onUpdate() {
    if (!run_enabled) return;
    if (++currFrame >= frameTotal) {
        stop();
        return dispatchEvent("onCompleteEvent");
    }
    Vector3 offset;
    do {
        for (int axis = 0; axis < 3; ++axis) offset[axis] = Random::between(-1, 1);
    } while (glm::length(offset) > 1);
    stray(offset * shake_rg);
}

void DorvoTweenShake::describe(ClassOf<DorvoTweenShake>& it) {
    it.extends<DorvoBehaviour>();
    it.operation("play", &DorvoTweenShake::play);
    it.operation("stop", &DorvoTweenShake::stop);
}
DORVO_CLASS(DorvoTweenShake);

}  // namespace dorvo
