#include "ui/Parking.h"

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
    return shown_ && !widget.hasEnded() && widget.sceneObject().isActive() && !liesWithOriginal(widget);
}

bool Parking::liesWithOriginal(const DorvoComponent& widget) const {
    return copiedAt_ && widget.transform().localPosition().z == far;
}

void Parking::show(DorvoComponent& widget) {
    if (widget.hasEnded()) return;
    widget.sceneObject().setActive(true);
    if (isShown(widget)) return;
    widget.transform().setLocalPosition(place(widget));
    shown_ = true;
    copiedAt_.reset();
    widget.showRenderAlpha();
}

void Parking::hide(DorvoComponent& widget) {
    if (shown_) forceHide(widget);
}

void Parking::forceHide(DorvoComponent& widget) {
    if (widget.hasEnded() || liesWithOriginal(widget)) return;
    _cachePos = place(widget);
    copiedAt_.reset();
    shown_ = false;
    widget.transform().setLocalPosition(Vector3(far));
    widget.hideRenderAlpha();
}

Vector3 Parking::place(const DorvoComponent& widget) const {
    const Vector3 now = widget.transform().localPosition();
    if (!copiedAt_) return shown_ || _cachePos.z == far ? now : _cachePos;
    if (now.z != far) return now;
    return *copiedAt_ == spotOf(widget) ? _cachePos : Vector3(now.x, now.y, _cachePos.z);
}

void Parking::follow(const Parking& original, DorvoComponent& copy) {
    if (copy.transform().localPosition().z != far) return;
    _cachePos = original._cachePos;
    copiedAt_ = original.copiedAt_.value_or(spotOf(copy));
    copy.showRenderAlpha();
}

}  // namespace dorvo
