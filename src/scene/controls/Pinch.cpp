/*
 * Tells from the touches of the current frame whether two fingers pinch or one drags.
 */
#include "scene/controls/Pinch.h"

#include <glm/geometric.hpp>

#include "engine/input/Input.h"

namespace dorvo {
namespace {

bool hasMoved(const Touch& touch) { return touch.phase == Touch::Phase::moved; }

}  // namespace

Pinch::Step Pinch::step() {
    const std::vector<Touch>& touches = Input::touches();
    if (touches.size() < 2 || !hasMoved(touches[0]) || !hasMoved(touches[1])) return Step::none;
    // Has to be measured before the new positions overwrite the old ones.
    float before = glm::distance(first, second);
    first = touches[0].position;
    second = touches[1].position;
    // An unchanged distance counts as closed, as when both fingers slide side by side.
    return glm::distance(first, second) > before ? Step::spread : Step::closed;
}

bool isOneFingerMoving() { return Input::touches().size() == 1 && hasMoved(Input::touches().front()); }

}  // namespace dorvo
