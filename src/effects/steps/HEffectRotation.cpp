/*
 * Turns the object a little further on each run, by the curve's share of the speed and the length
 * of the frame.
 */
#include "effects/steps/HEffectRotation.h"

#include "engine/scene/Transform.h"

namespace dorvo {

void HEffectRotation::_Run(float runTime, float frameTime) {
    // With 0.5 on the curve, 90 degrees a second and a frame of 0.02 seconds, this is 0.9 degrees.
    Quaternion turn = fromEulerAngles(curve->at(runTime) * frameTime * valueScale);
    // The side matters: a turn on the left is about the world's axes, one on the right about the
    // object's own.
    if (worldSpace)
        transform().setRotation(turn * transform().rotation());
    else
        transform().setLocalRotation(transform().localRotation() * turn);
}

void HEffectRotation::describe(ClassOf<HEffectRotation>& it) {
    it.extends<HEffectBase>();
    it.field("curve", &HEffectRotation::curve);
    it.field("valueScale", &HEffectRotation::valueScale);
    it.field("worldSpace", &HEffectRotation::worldSpace);
}
DORVO_CLASS(HEffectRotation);

}  // namespace dorvo
