/*
 * Tells the scripts which message has just been placed in a scrolling chat. The base calls
 * `onPlaced` last, when the size is reported and the chat laid out.
 */
#include "ui/widgets/chat/DorvoChatTextItemScroll.h"

#include "script/DorvoCallLuaTool.h"

namespace dorvo {

void DorvoChatTextItemScroll::onPlaced(std::int32_t tableId, std::int32_t dataId) {
    DorvoCallLuaTool::callLua("chatScrollManager.vo_onParentRefreshHeight", tableId, dataId);
}

void DorvoChatTextItemScroll::describe(ClassOf<DorvoChatTextItemScroll>& it) {
    it.extends<DorvoChatTextItemBase>();
    it.operation("findParent", &DorvoChatTextItemScroll::findParent);
    it.holds(&DorvoChatTextItemScroll::m_parentTextArea);
}
DORVO_CLASS(DorvoChatTextItemScroll);

}  // namespace dorvo
