/*
 * Turns the movement of two fingers into zoom calls on the target, by comparing their distance
 * from one frame to the next.
 */
#include "ui/widgets/DorvoScrollRect.h"

#include "engine/input/Input.h"
#include "engine/object/ClassOf.h"
#include "ui/widgets/DorvoScrollView.h"

namespace dorvo {

void DorvoScrollRect::onUpdate() {
    const std::vector<Touch>& touches = Input::touches();
    if (touches.size() != 2) return;
    Vector2 apart = glm::abs(touches[0].position - touches[1].position);
    // Stored before the phases are checked, so the frame in which a finger lands only sets the
    // base. From 200 to 230, `zoomAdd` gets 30; back to 210, `zoomDel` gets -20, with its sign.
    float span = apart.x + apart.y, growth = span - std::exchange(lastSpan_, span);
    if (!target || touches[0].phase != Touch::Phase::moved || touches[1].phase != Touch::Phase::moved) return;
    if (growth > 0)
        target->zoomAdd(growth);
    else
        target->zoomDel(growth);
}

void DorvoScrollRect::describe(ClassOf<DorvoScrollRect>& it) {
    it.extends<PinchScrollRect>();
    it.field("zoomDeg", &DorvoScrollRect::zoomDeg);
    it.property("target", &DorvoScrollRect::target);
}
DORVO_CLASS(DorvoScrollRect);

}  // namespace dorvo
