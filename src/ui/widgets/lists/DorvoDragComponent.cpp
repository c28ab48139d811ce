/*
 * Carries a widget along with the pointer, or hands its drag to the container that owns it.
 * onBeginDrag chooses between the two, and the moves and the end go by what it left in isLifted_
 * and dragTaker_, not by the current setting. The widget's own drag runs through lift, follow and
 * drop, which take it out of its parent, move it and put it back, with hooks for subclasses on the
 * way.
 */
#include "ui/widgets/lists/DorvoDragComponent.h"

#include "diagnostics/trials/DorvoTest_gui.h"
#include "engine/drawing/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/events/PointerEventData.h"
#include "ui/DorvoUIRoot.h"
#include "ui/widgets/lists/IItemOwner.h"

namespace dorvo {
namespace {

/// In front of the dialogs with all that these show in front of themselves, and behind the blocks at the screen's
/// edges.
constexpr std::int32_t liftedOrder = 998;

}  // namespace

IItemOwner* DorvoDragComponent::itemOwner() const {
    return _owner && !_owner->hasEnded() ? dynamic_cast<IItemOwner*>(_owner.get()) : nullptr;
}

// Switching it off leaves the drag events in place, so later drags reach the owner instead.
void DorvoDragComponent::setDragEnable(bool enable) {
    _dragEnable = enable;
    if (enable) addDragEvent();
}

void DorvoDragComponent::createClickEvent() {
    DorvoComponent::createClickEvent();
    addDragEvent();
}

void DorvoDragComponent::createMouseDownHandle() {
    DorvoComponent::createMouseDownHandle();
    addDragEvent();
}

void DorvoDragComponent::createMouseUpHandle() {
    DorvoComponent::createMouseUpHandle();
    addDragEvent();
}

void DorvoDragComponent::onBeginDrag(PointerEventData& event) {
    if (hasEnded()) return;
    clearSensitivity();
    dragTaker_ = _dragEnable ? nullptr : Ref<IItemOwner>(itemOwner());
    if (_dragEnable)
        lift();
    else if (dragTaker_)
        dragTaker_->onItemDragBegin(event);
    checkSendDragStartEvt();
}

void DorvoDragComponent::onMoveDrag(PointerEventData& event) {
    if (hasEnded()) return;
    checkSensitivity();
    if (isLifted_)
        follow(event);
    else if (dragTaker_)
        dragTaker_->onItemDrag(event);
    checkSendDragMoveEvt();
}

void DorvoDragComponent::onEndDrag(PointerEventData& event) {
    if (hasEnded()) return;
    clearSensitivity();
    // dragTaker_ is emptied before the call, so a repeated end isn't passed on twice.
    if (isLifted_)
        drop();
    else if (Ref<IItemOwner> taker = std::exchange(dragTaker_, nullptr))
        taker->onItemDragEnd(event);
    checkSendDragEndEvt();
}

void DorvoDragComponent::lift() {
    if (std::exchange(isLifted_, true)) return;  // a second finger
    // Has to be read before Canvas::lift, since drop returns the widget to this parent.
    preParent = transform().parent();
    if (uiroot())
        Canvas::lift(sceneObject(), uiroot()->getTransform(), liftedOrder);
    else if (DorvoTest_gui::s_root)
        Canvas::lift(sceneObject(), DorvoTest_gui::s_root->getTransform(), liftedOrder);
    onBeginDragImpl();
}

void DorvoDragComponent::follow(const PointerEventData& event) {
    onDragImpl();
    if (!rectTransform()) return;
    if (std::optional<Vector3> point = rectTransform()->toWorldPoint(event.position, event.pressCamera.get()))
        transform().setPosition(*point);
}

void DorvoDragComponent::drop() {
    // Cleared first, so that onEnd doesn't put the canvas down a second time if the widget is
    // disposed of below.
    isLifted_ = false;
    Canvas::putDown(sceneObject());
    Ref<Transform> parent = std::exchange(preParent, nullptr);
    if (!parent) return Dispose();  // it would stay on the screen for good
    // The hook comes after the return, as a subclass may place the widget within its parent there.
    transform().setParent(parent, true);
    onEndDragImpl();
}

void DorvoDragComponent::onEnd() {
    if (isLifted_) Canvas::putDown(sceneObject());
    DorvoComponent::onEnd();
}

void DorvoDragComponent::describe(ClassOf<DorvoDragComponent>& it) {
    it.extends<DorvoComponent>();
    it.property("owner", &DorvoDragComponent::_owner);
    // Scripts go through the setter, so enabling it from there adds the drag events too.
    it.property("dragEnable", &DorvoDragComponent::dragEnable, &DorvoDragComponent::setDragEnable);
    it.property("laterDragDropRelease_bool", &DorvoDragComponent::laterDragDropRelease_bool);
    it.operation("laterCallDragDropRelease", +[](DorvoDragComponent&) {});
    it.holds(&DorvoDragComponent::preParent, &DorvoDragComponent::dragTaker_);
}
DORVO_CLASS(DorvoDragComponent);

}  // namespace dorvo
