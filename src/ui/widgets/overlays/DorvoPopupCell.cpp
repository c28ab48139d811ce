#include "ui/widgets/overlays/DorvoPopupCell.h"

#include "engine/tween/Excursion.h"

namespace dorvo {
namespace {

constexpr float farAway = 1002;

}  // namespace

void DorvoPopupCell::onCopied(const Component& original) {
    const auto& from = static_cast<const DorvoPopupCell&>(original);
    isHere_ = from.isHere_;
    home_ = from.home_;
}

bool DorvoPopupCell::isShow() const {
    if (visibleChangeNoMove) return DorvoComponent::isShow();
    return isHere_ && owner() && sceneObject().isActive();
}

void DorvoPopupCell::show(bool isFirst) {
    if (visibleChangeNoMove) return DorvoComponent::show(isFirst);
    if (hasEnded()) return;
    sceneObject().setActive(true);
    if (std::exchange(isHere_, true)) return;
    Excursion::settleAll();
    const std::optional<Vector3> home = std::exchange(home_, std::nullopt);
    if (home && home->z != farAway) transform().setLocalPosition(*home);
    showRenderAlpha();
}

void DorvoPopupCell::hide() {
    if (visibleChangeNoMove) return DorvoComponent::hide();
    if (!std::exchange(isHere_, false) || hasEnded()) return;
    Excursion::settleAll();
    home_ = transform().localPosition();
    transform().setLocalPosition(Vector3(farAway));
    hideRenderAlpha();
}

void DorvoPopupCell::describe(ClassOf<DorvoPopupCell>& it) {
    it.extends<DorvoComponent>();
    it.field("visibleChangeNoMove", &DorvoPopupCell::visibleChangeNoMove);
}
DORVO_CLASS(DorvoPopupCell);

}  // namespace dorvo
