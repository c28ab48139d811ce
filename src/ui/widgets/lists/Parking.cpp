/*
 * Hides a widget by moving it far away while its object stays active, and shows it by moving it
 * back to the place noted in _cachePos.
 */
#include "ui/widgets/lists/Parking.h"

#include "engine/tween/Excursion.h"
#include "ui/DorvoComponent.h"

namespace dorvo {

bool Parking::isShown(const DorvoComponent& widget) const {
    return shown_ && !widget.hasEnded() && widget.sceneObject().isActive();
}

void Parking::show(DorvoComponent& widget) {
    if (widget.hasEnded()) return;
    widget.sceneObject().setActive(true);
    // Activation comes before this test, so a widget that counts as shown but whose object was
    // deactivated is still woken.
    if (std::exchange(shown_, true)) return;
    Excursion::settleAll();
    if (hasReturnPlace()) widget.transform().setLocalPosition(_cachePos);
    widget.showRenderAlpha();
}

void Parking::hide(DorvoComponent& widget) {
    if (shown_) forceHide(widget);
}

void Parking::forceHide(DorvoComponent& widget) {
    if (widget.hasEnded()) return;
    Excursion::settleAll();
    // place() reads shown_, so it must run before that is cleared. When hidden twice, it returns
    // the noted place again instead of the far one.
    _cachePos = place(widget);
    shown_ = false;
    widget.transform().setLocalPosition(Vector3(far));
    widget.hideRenderAlpha();
}

Vector3 Parking::place(const DorvoComponent& widget) const {
    return !shown_ && hasReturnPlace() ? _cachePos : widget.transform().localPosition();
}

}  // namespace dorvo
