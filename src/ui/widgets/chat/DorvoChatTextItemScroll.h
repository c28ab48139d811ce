#pragma once
#include "ui/widgets/chat/ChatLineOf.h"
#include "ui/widgets/chat/DorvoChatTextAreaScroll.h"

namespace dorvo {

/// The message in a renderer of a `DorvoChatTextAreaScroll`. Once it has its place there, it calls
/// "chatScrollManager.vo_onParentRefreshHeight".
class DorvoChatTextItemScroll : public ChatLineOf<DorvoChatTextAreaScroll> {
public:
    static void describe(ClassOf<DorvoChatTextItemScroll>& it);

protected:
    void onPlaced(std::int32_t tableId, std::int32_t dataId) override;
};

}  // namespace dorvo
