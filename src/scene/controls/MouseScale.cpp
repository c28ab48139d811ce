/*
 * Turns pinch steps into zoom events, and keeps a running count of them to stay within two limits.
 */
#include "scene/controls/MouseScale.h"

#include "core/DorvoBehaviour.h"
#include "core/DorvoEventEnum.h"
#include "engine/log/Log.h"

namespace dorvo {
namespace {

constexpr std::int32_t mostSteps = 50, fewestSteps = -40;

}  // namespace

void MouseScale::onUpdate() {
    Pinch::Step step = pinch_.step();
    bool isUp = step == Pinch::Step::spread;
    // Only the limit in the direction of the step blocks it: at 50 a spread is dropped, while
    // closing still brings the count to 49.
    if (step == Pinch::Step::none || steps_ == (isUp ? mostSteps : fewestSteps)) return;
    steps_ += isUp ? 1 : -1;
    moveSpeed = isUp ? 1 : -1;
    log::information(isUp ? "zoom+" : "zoom-");
    DorvoBehaviour::sendAppEvent(isUp ? DorvoEventEnum::zoomBigEvent : DorvoEventEnum::zoomSmallEvent);
}

void MouseScale::describe(ClassOf<MouseScale>& it) {
    it.extends<MouseBase>();
    it.field("moveSpeed", &MouseScale::moveSpeed);
}
DORVO_CLASS(MouseScale);

}  // namespace dorvo
