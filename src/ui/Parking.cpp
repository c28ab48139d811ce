/*
 * Parks a widget at a far position to hide it and puts it back to show it, remembering the return
 * place in between. A copy made of a parked widget lies at the far position without having been
 * hidden itself, so follow notes where it was left. While that note stands, the copy counts as
 * hidden as long as it hasn't been moved away.
 */
#include "ui/Parking.h"

#include <glm/geometric.hpp>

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
    return shown_ && !widget.hasEnded() && widget.sceneObject().isActive() && !isAwayAsCopied(widget);
}

/// A new parent alone leaves it where it is in the world.
bool Parking::isLeftAsCopied(const DorvoComponent& widget) const {
    const Transform& at = widget.transform();
    // Needs copiedAt_ to be set, which both callers check first.
    return glm::distance(at.position(), leftAt_) < 1 || (at.localPosition().z == far && *copiedAt_ == spotOf(widget));
}

bool Parking::isAwayAsCopied(const DorvoComponent& widget) const {
    return copiedAt_ && (widget.transform().localPosition().z == far || isLeftAsCopied(widget));
}

void Parking::show(DorvoComponent& widget) {
    if (widget.hasEnded()) return;
    widget.sceneObject().setActive(true);
    if (isShown(widget)) return;
    // Must come before the two lines below, because place decides by the flag and the note that
    // they change.
    widget.transform().setLocalPosition(place(widget));
    shown_ = true;
    copiedAt_.reset();
    widget.showRenderAlpha();
}

void Parking::hide(DorvoComponent& widget) {
    if (shown_) forceHide(widget);
}

void Parking::forceHide(DorvoComponent& widget) {
    if (widget.hasEnded()) return;
    // This and the return place are read before the move, which would overwrite the position they
    // depend on.
    const bool isNew = isAwayAsCopied(widget);
    _cachePos = place(widget);
    widget.transform().setLocalPosition(Vector3(far));
    if (isNew) {  // it stays so, and shows where it is put
        copiedAt_ = spotOf(widget), leftAt_ = widget.transform().position();
        return;
    }
    copiedAt_.reset();
    shown_ = false;
    widget.hideRenderAlpha();
}

Vector3 Parking::place(const DorvoComponent& widget) const {
    const Vector3 now = widget.transform().localPosition();
    if (!copiedAt_) return shown_ || _cachePos.z == far ? now : _cachePos;
    if (isLeftAsCopied(widget)) return _cachePos;
    // Moved only within the far plane: it keeps its new x and y and takes just the depth from the
    // original's return place.
    return now.z == far ? Vector3(now.x, now.y, _cachePos.z) : now;
}

void Parking::follow(const Parking& original, DorvoComponent& copy) {
    if (copy.transform().localPosition().z != far) return;
    _cachePos = original._cachePos;
    // A copy of a copy takes over the spot noted first, not its own.
    copiedAt_ = original.copiedAt_.value_or(spotOf(copy)), leftAt_ = copy.transform().position();
    copy.showRenderAlpha();
}

}  // namespace dorvo
