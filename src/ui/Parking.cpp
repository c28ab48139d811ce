#include "ui/Parking.h"

#include "engine/tween/Excursion.h"
#include "ui/DorvoComponent.h"

namespace dorvo {
namespace {

/// Without what its parent adds, which a copy doesn't have yet.
Vector2 spotOf(const DorvoComponent& widget) {
    const auto* rect = dynamic_cast<const RectTransform*>(&widget.transform());
    return rect ? rect->anchoredPosition() : Vector2(widget.transform().localPosition());
}

}  // namespace

bool Parking::isShown(const DorvoComponent& widget) const {
    return shown_ && !widget.hasEnded() && widget.sceneObject().isActive();
}

void Parking::show(DorvoComponent& widget) {
    if (widget.hasEnded()) return;
    widget.sceneObject().setActive(true);
    if (shown_) return;
    Excursion::settleAll();
    if (hasReturnPlace()) widget.transform().setLocalPosition(place(widget));
    shown_ = true;
    copiedAt_.reset();
    widget.showRenderAlpha();
}

void Parking::hide(DorvoComponent& widget) {
    if (shown_) forceHide(widget);
}

void Parking::forceHide(DorvoComponent& widget) {
    if (widget.hasEnded()) return;
    Excursion::settleAll();
    _cachePos = place(widget);
    copiedAt_.reset();
    shown_ = false;
    widget.transform().setLocalPosition(Vector3(far));
    widget.hideRenderAlpha();
}

Vector3 Parking::place(const DorvoComponent& widget) const {
    const Vector3 now = widget.transform().localPosition();
    if (shown_ || !hasReturnPlace() || (copiedAt_ && now.z != far)) return now;
    return copiedAt_ && *copiedAt_ != spotOf(widget) ? Vector3(now.x, now.y, _cachePos.z) : _cachePos;
}

void Parking::follow(const Parking& original, const DorvoComponent& copy) {
    *this = original;
    if (!shown_ && hasReturnPlace() && !copiedAt_) copiedAt_ = spotOf(copy);
}

}  // namespace dorvo
