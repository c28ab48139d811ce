/*
 * Spreads the slots over lanes and feeds them with queued messages. myAwake ties the slots to
 * their text items; addMsg puts a message at the end of msgBuffer, and checkAndPlayMsg gives the
 * front one to an idle slot. A slot is busy while its object is active. When a flight ends, the
 * item switches its slot off and calls checkAndPlayMsg again, and so the queue drains without a
 * timer.
 */
#include "ui/widgets/chat/DorvoBarrageTextArea.h"

#include "engine/scene/GetOrAdd.h"
#include "ui/DorvoPanel.h"
#include "ui/widgets/chat/DorvoBarrageTextItem.h"
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {
namespace {

constexpr float laneOffset = 10;  // below the top, and between the slots of one lane

Ref<DorvoBarrageTextItem> lineOf(const SceneObject& slot) {
    std::vector<Ref<DorvoBarrageTextItem>> lines = slot.getBelow<DorvoBarrageTextItem>(true);
    return lines.empty() ? nullptr : lines.front();
}

}  // namespace

void DorvoBarrageTextArea::myAwake() {
    DorvoTextImgAreaBase::myAwake();
    const std::int32_t slots = getMaxItemCount(), lanes = slots / 2;
    // With no lane, the remainder and the division below would be by zero.
    if (lanes == 0) return LogWarning("a barrage needs two slots", sceneObject().path());
    for (std::int32_t i = 0; i < slots; ++i) {
        // With 6 slots and a height of 300 there are 3 lanes. Slot 4 is the second one in lane 1,
        // which begins at 100, so it gets -(100 + 20) = -120.
        const float lane = content()->height() * static_cast<float>(i % lanes) / static_cast<float>(lanes);
        prepareSlot(content()->getChild(i)->sceneObject(), -(lane + laneOffset * static_cast<float>(i / lanes + 1)));
    }
}

void DorvoBarrageTextArea::prepareSlot(SceneObject& slot, float lane) {
    slot.setActive(false);
    Ref<DorvoBarrageTextItem> line = lineOf(slot);
    if (!line) return LogWarning("a slot of a barrage has no text item", slot.path());
    line->posYInContent = lane;
    line->parentItemRender = items.emplace_back(getOrAdd<DorvoItemRender>(slot));
    line->parentBarrageTextArea = this;
    hangTopLeft(*slot.rectTransform());
}

std::int32_t DorvoBarrageTextArea::getMaxItemCount() const { return content() ? content()->getChildCount() : 0; }

void DorvoBarrageTextArea::addMsg(const std::string& message) {
    forceInit();
    // Without slots nothing would take the message out again, so it is dropped.
    if (hasEnded() || items.empty()) return;
    msgBuffer.push_back(message);
    checkAndPlayMsg();
}

void DorvoBarrageTextArea::checkAndPlayMsg() {
    Ref<DorvoItemRender> slot = findEmptyItem();
    if (!slot || !haveMsg()) return;
    const std::string message = std::move(msgBuffer.front());
    msgBuffer.pop_front();
    playMsg(slot, message);
}

Ref<DorvoItemRender> DorvoBarrageTextArea::findEmptyItem() {
    forceInit();
    forgetEnded(items);
    // The first half of the slots lie in different lanes, so from an idle start each lane gets a
    // message before one gets its second.
    for (const Ref<DorvoItemRender>& slot : items)
        if (!slot->sceneObject().isActiveInHierarchy()) return slot;
    return nullptr;
}

bool DorvoBarrageTextArea::playMsg(const Ref<DorvoItemRender>& slot, const std::string& message) {
    forceInit();
    Ref<DorvoBarrageTextItem> line = lineOf(slot->sceneObject());
    if (!line || line->parentBarrageTextArea.get() != this) return false;
    slot->sceneObject().setActive(true);
    line->playMsg(message);
    return true;
}

void DorvoBarrageTextArea::describe(ClassOf<DorvoBarrageTextArea>& it) {
    it.extends<DorvoTextImgAreaBase>();
    it.operation("addMsg", &DorvoBarrageTextArea::addMsg);
    it.operation("haveMsg", &DorvoBarrageTextArea::haveMsg);
    it.operation("getMaxItemCount", &DorvoBarrageTextArea::getMaxItemCount);
    it.operation("getContent", &DorvoBarrageTextArea::getContent);
}
DORVO_CLASS(DorvoBarrageTextArea);

}  // namespace dorvo
