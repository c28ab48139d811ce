/*
 * Sends a slot with its message from the right edge of the barrage's panel to beyond the left one,
 * then frees the slot for the next message. playMsg does nothing until both parent links are set.
 */
#include "ui/widgets/chat/DorvoBarrageTextItem.h"

#include "effects/tweeners/TweenPosition.h"
#include "engine/drawing/Screen.h"
#include "ui/DorvoPanel.h"
#include "ui/widgets/chat/DorvoBarrageTextArea.h"
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {
namespace {

constexpr float flightSeconds = 2.5f;

}  // namespace

void DorvoBarrageTextItem::onStart() {
    DorvoTextImgItemBase::onStart();
    maxWidth = Screen::width();
}

void DorvoBarrageTextItem::playMsg(const std::string& message) {
    if (!parentItemRender || !parentBarrageTextArea) return;
    if (!started) maxWidth = Screen::width();  // a slot wakes with its first message
    // maxWidth must be set before this, and width() read after it, since the flight is measured by
    // the new text.
    setMsg(message);
    parentItemRender->setWidth(width());
    parentItemRender->setLocalPosition(Vector3(parentBarrageTextArea->getContent()->width(), posYInContent, 0));
    // The time is fixed, so longer messages fly faster: in a panel 800 wide, a message of 200
    // covers 1000 in 2.5 seconds, and one of 700 covers 1500.
    Ref<TweenPosition> flight =
        TweenPosition::Begin(parentItemRender->getSceneObject(), flightSeconds, Vector3(-width(), posYInContent, 0));
    flight->SetOnFinished({this, &DorvoBarrageTextItem::onFinished});
    flight->PlayForward();
}

void DorvoBarrageTextItem::onFinished() {
    // Switched off first, so that checkAndPlayMsg finds this slot idle.
    if (parentItemRender) parentItemRender->sceneObject().setActive(false);
    if (parentBarrageTextArea) parentBarrageTextArea->checkAndPlayMsg();
}

void DorvoBarrageTextItem::describe(ClassOf<DorvoBarrageTextItem>& it) {
    it.extends<DorvoTextImgItemBase>();
    for (const char* name : {"playMsg", "play"}) it.operation(name, &DorvoBarrageTextItem::playMsg);
    it.holds(&DorvoBarrageTextItem::parentBarrageTextArea, &DorvoBarrageTextItem::parentItemRender);
}
DORVO_CLASS(DorvoBarrageTextItem);

}  // namespace dorvo
