#pragma once
#include "ui/widgets/chat/DorvoTextImgItemBase.h"

namespace dorvo {

class DorvoItemRender;

/// Base of the messages in a chat's renderers. It asks "chatScrollManager.vo_parser" for its text, tells
/// "chatScrollManager.vo_refreshPoint" its size, and then has its chat laid out.
class DorvoChatTextItemBase : public DorvoTextImgItemBase {
public:
    static void describe(ClassOf<DorvoChatTextItemBase>& it);
    void onStart() override;

    /// Before its start the message waits: its width isn't known yet.
    void addMsg(std::int32_t tableId, std::int32_t dataId);
    bool haveCacheMsg() const { return vo_n_voTableID != -1 && vo_n_dataID != -1; }
    void resetMaxWidth();
    /// Takes the heights of its rows from its chat.
    virtual void resetCellLineHeight() {}
    /// Lays its chat out.
    virtual void resetParentContent() {}
    /// The nearest from there upwards.
    Ref<DorvoItemRender> findItemRender(const Ref<Transform>& from) const;

    std::int32_t offWidth = 190;  // so much of its parent's width stays free of text
    Ref<DorvoItemRender> m_parentItemRender;

protected:
    /// Its chat has been laid out with this message.
    virtual void onPlaced(std::int32_t tableId, std::int32_t dataId) {}

private:
    void _setMsg(std::int32_t tableId, std::int32_t dataId);

    std::int32_t vo_n_voTableID = -1, vo_n_dataID = -1;  // of the message that waits, or is being shown
};

}  // namespace dorvo
