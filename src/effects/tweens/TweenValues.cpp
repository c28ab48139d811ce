/*
 * Keeps a tween's target and ends, and reports the end of a run. An end can be set as a vector or
 * as a text; the first read turns the text into the vector, which later reads return.
 * `tellComplete` tells the listeners and then says whether another run is possible.
 */
#include "effects/tweens/TweenValues.h"

#include "base/DorvoMathUtils.h"
#include "core/DorvoBehaviour.h"
#include "engine/object/Finite.h"
#include "ui/DorvoComponent.h"

namespace dorvo {

TweenValues::TweenValues(const Ref<SceneObject>& target, float duration)
    : target(target), duration(finite(duration, "duration")) {
    if (!target) return;
    // Looked up once: setting `target` later doesn't by itself change `beh` or `comp`.
    beh = target->get<DorvoBehaviour>();
    comp = target->get<DorvoComponent>();
}

void TweenValues::onEnd() {
    target = nullptr;
    beh = nullptr;
    comp = nullptr;
    DorvoDyBehaviour::onEnd();
}

void TweenValues::setFromPos(Vector3 start) { fromPos_ = finite(start, "fromPos"); }
void TweenValues::setToPos(Vector3 end) { toPos_ = finite(end, "toPos"); }

Vector3 TweenValues::read(std::optional<std::string>& written, Vector3& kept) {
    if (written && !written->empty()) {
        kept = finite(DorvoMathUtils::strtoVector3(*written), "the end of a tween");
        // Emptied only after it was read, so "10,20,0" counts once and a later `setFromPos` isn't
        // overridden. A text that fails stays, and fails again next time.
        written = "";
    }
    return kept;
}

void TweenValues::readTexts() {
    // Called for its effect: a wrong text fails here, before a run has begun.
    fromPos();
    toPos();
}

void TweenValues::sendComplete() {
    if (!haveEventListener("onCompleteEvent")) return;
    Ref<DorvoEvent> event = create<DorvoEvent>("onCompleteEvent");
    event->target = this;
    dispatchEvent(event);
}

bool TweenValues::tellComplete() {
    // Cleared before the event, or a listener that starts a new run would have its flag wiped.
    isRunningBool = false;
    sendComplete();
    // `behind` tells a tween with no target set, which may run again, from one whose target is
    // gone, which may not.
    return !isDispose && !(target.behind() && (!target || target->isDying()));
}

void TweenValues::describe(ClassOf<TweenValues>& it) {
    it.extends<DorvoDyBehaviour>();
    it.property("target", &TweenValues::target);
    it.property("fromPoss", &TweenValues::fromPoss);
    it.property("toPoss", &TweenValues::toPoss);
    it.property("fromPos", &TweenValues::fromPos, &TweenValues::setFromPos);
    it.property("toPos", &TweenValues::toPos, &TweenValues::setToPos);
    it.property("duration", &TweenValues::duration);
    it.property("repeatBool", &TweenValues::repeatBool);
    it.property("repeatTeverseBool", &TweenValues::repeatTeverseBool);
    it.property("reverseBool", &TweenValues::reverseBool);
    it.holds(&TweenValues::beh, &TweenValues::comp);
}
DORVO_CLASS(TweenValues);

}  // namespace dorvo
