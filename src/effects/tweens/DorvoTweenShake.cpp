/*
 * Moves its object by a new random offset on each update, for a number of frames that `play` works
 * out from the seconds. `onUpdate` counts them, and the last one stops the shake and sends the
 * event instead of moving the object.
 */
#include "effects/tweens/DorvoTweenShake.h"

#include <cmath>
#include <glm/geometric.hpp>

#include "config/DorvoEngConfig.h"
#include "engine/object/Finite.h"
#include "engine/time/Clock.h"

namespace dorvo {

void DorvoTweenShake::play(float range, float seconds) {
    finite(range, "range");
    if (run_enabled) stop();
    // At 30 frames a second, 0.25 seconds make 7.5, rounded up to 8: seven updates shake and the
    // eighth ends it.
    frameTotal = Value(std::ceil(seconds * static_cast<float>(DorvoEngConfig::targetFrameRate))).int32();
    if (frameTotal == 0) return;
    currFrame = 0;
    shake_rg = range;
    run_enabled = true;
    setEnabled(true);
}

void DorvoTweenShake::stop() {
    setEnabled(false);
    run_enabled = false;
}

void DorvoTweenShake::onUpdate() {
    if (!run_enabled) return;
    if (++currFrame >= frameTotal) {
        // Stopped before the event goes out, so that a listener can call `play` again without its
        // new shake being stopped.
        stop();
        return dispatchEvent("onCompleteEvent");
    }
    Vector3 offset;
    // Draws again when the point lies outside the unit ball, as (0.9, 0.9, 0) does with a length
    // of 1.27. The offset thus stays within the range, and the corners of the cube don't favour
    // any direction.
    do {
        for (int axis = 0; axis < 3; ++axis) offset[axis] = Random::between(-1, 1);
    } while (glm::length(offset) > 1);
    offset *= shake_rg;
    excursion_.lead(transform(), [offset](Transform& away) { away.setPosition(away.position() + offset); });
}

void DorvoTweenShake::describe(ClassOf<DorvoTweenShake>& it) {
    it.extends<DorvoBehaviour>();
    it.operation("play", &DorvoTweenShake::play);
    it.operation("stop", &DorvoTweenShake::stop);
}
DORVO_CLASS(DorvoTweenShake);

}  // namespace dorvo
