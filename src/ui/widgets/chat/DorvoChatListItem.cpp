/*
 * Gives each message to the text base, sizes its renderer and itself by the line count and has the
 * list lay out again; a message from before the start waits until resetLayout has set `maxWidth`.
 */
#include "ui/widgets/chat/DorvoChatListItem.h"

#include <algorithm>

#include "ui/widgets/chat/DorvoChatListArea.h"
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {

void DorvoChatListItem::onStart() {
    DorvoTextImgItemBase::onStart();
    resetLayout();
    // The exchange empties the buffer, so the waiting text is delivered once.
    if (std::optional<std::string> waiting = std::exchange(strMsgBuffer, std::nullopt)) setMsg(*waiting);
}

void DorvoChatListItem::resetLayout() {
    if (!parentItemRender || !parentChatList) return;
    DorvoChatListArea::hangTopLeft(*parentItemRender->rectTransform());
    DorvoChatListArea::hangTopLeft(*rectTransform());
    maxWidth = static_cast<std::int32_t>(parentChatList->width());
}

void DorvoChatListItem::addMsg(const std::string& message) {
    if (started)
        setMsg(message);
    else
        strMsgBuffer = message;
}

void DorvoChatListItem::setMsg(const std::string& message) {
    DorvoTextImgItemBase::setMsg(message);
    if (!parentItemRender || !parentChatList) return;
    // The base has the new text by now, so lineCount() is up to date: with `cellHeight` 30 and
    // `maxLine` 5, 3 lines give 90 and 8 give 150.
    const Vector2 size(maxWidth, cellHeight * std::min(maxLine, lineCount()));
    parentItemRender->setSize(size);
    setSize(size);
    parentChatList->resetContent();
}

void DorvoChatListItem::describe(ClassOf<DorvoChatListItem>& it) {
    it.extends<DorvoTextImgItemBase>();
    it.operation("addMsg", &DorvoChatListItem::addMsg);
    it.operation("resetLayout", &DorvoChatListItem::resetLayout);
    it.holds(&DorvoChatListItem::parentItemRender, &DorvoChatListItem::parentChatList);
}
DORVO_CLASS(DorvoChatListItem);

}  // namespace dorvo
