#pragma once
#include "ui/widgets/chat/DorvoTextImgItemBase.h"

namespace dorvo {

class DorvoChatListArea;
class DorvoItemRender;

/// The message in a renderer of a `DorvoChatListArea`. It gives that renderer its size.
class DorvoChatListItem : public DorvoTextImgItemBase {
public:
    static void describe(ClassOf<DorvoChatListItem>& it);
    void onStart() override;

    /// Before its start the message waits.
    void addMsg(const std::string& message);
    void setMsg(const std::string& message) override;
    void resetLayout();

    Ref<DorvoItemRender> parentItemRender;
    Ref<DorvoChatListArea> parentChatList;

private:
    std::optional<std::string> strMsgBuffer;
};

}  // namespace dorvo
