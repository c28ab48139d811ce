/*
 * Registers the message type of a `DorvoChatTextArea`, with its base, its `findParent` and the
 * parent it holds.
 */
#include "ui/widgets/chat/DorvoChatTextItem.h"

namespace dorvo {

void DorvoChatTextItem::describe(ClassOf<DorvoChatTextItem>& it) {
    it.extends<DorvoChatTextItemBase>();
    it.operation("findParent", &DorvoChatTextItem::findParent);
    it.holds(&DorvoChatTextItem::m_parentTextArea);
}
DORVO_CLASS(DorvoChatTextItem);

}  // namespace dorvo
