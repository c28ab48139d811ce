/*
 * Brings a message, named by a table ID and a data ID, from the scripts into its renderer.
 * `addMsg` stores the pair, and `_setMsg` fetches the text, sets it, reports the size and has the
 * chat laid out. The stored pair also shows whether that work is still wanted, since the scripts
 * may change it during each call.
 */
#include "ui/widgets/chat/DorvoChatTextItemBase.h"

#include "engine/scene/World.h"
#include "script/DorvoCallLuaTool.h"
#include "ui/GuiTools.h"
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {

void DorvoChatTextItemBase::onStart() {
    DorvoTextImgItemBase::onStart();
    resetCellLineHeight();
    resetMaxWidth();
    // Comes after the width, within which the text is wrapped.
    if (haveCacheMsg()) _setMsg(vo_n_voTableID, vo_n_dataID);
}

void DorvoChatTextItemBase::resetMaxWidth() {
    // A parent 600 wide with an `offWidth` of 190 leaves 410.
    maxWidth = static_cast<std::int32_t>(transform().parent()->sceneObject().rectTransform()->rect().width) - offWidth;
    setWidth(static_cast<float>(maxWidth));
}

void DorvoChatTextItemBase::addMsg(std::int32_t tableId, std::int32_t dataId) {
    vo_n_voTableID = tableId;
    vo_n_dataID = dataId;
    if (started) _setMsg(tableId, dataId);
}

void DorvoChatTextItemBase::_setMsg(std::int32_t tableId, std::int32_t dataId) {
    // In each call the scripts may end it, or give it another message.
    auto isOvertaken = [&] { return hasEnded() || vo_n_voTableID != tableId || vo_n_dataID != dataId; };
    if (isOvertaken()) return;
    sceneObject().setActive(true);
    // Other players write the messages. One that the scripts fail on is an empty line, and the chat goes on.
    std::optional<std::string> message;
    World::guard("reading a message", this,
                 [&] { message = DorvoCallLuaTool::callLuaReStr("chatScrollManager.vo_parser", tableId, dataId); });
    // If the script called `addMsg` meanwhile, that inner call has already done the work, and this
    // one must not write over it.
    if (isOvertaken()) return;
    setMsg(message.value_or(""));
    World::guard("telling the size of a message", this, [&] {
        DorvoCallLuaTool::callLua("chatScrollManager.vo_refreshPoint", tableId, dataId, width(), height());
    });
    if (isOvertaken()) return;
    // Cleared before the chat is laid out: a message that arrives during the calls below is then
    // not wiped.
    vo_n_voTableID = vo_n_dataID = -1;
    // Looked up once and kept; while none is found, each message searches again.
    if (!m_parentItemRender) m_parentItemRender = findItemRender(getTransform());
    if (m_parentItemRender) m_parentItemRender->alreadyRefreshHeight = true;
    resetParentContent();
    onPlaced(tableId, dataId);
}

Ref<DorvoItemRender> DorvoChatTextItemBase::findItemRender(const Ref<Transform>& from) const {
    return GuiTools::FindInParents<DorvoItemRender>(from);
}

void DorvoChatTextItemBase::describe(ClassOf<DorvoChatTextItemBase>& it) {
    using Self = DorvoChatTextItemBase;
    it.extends<DorvoTextImgItemBase>();
    it.operation("addMsg", &Self::addMsg);
    it.operation("haveCacheMsg", &Self::haveCacheMsg);
    it.operation("resetMaxWidth", &Self::resetMaxWidth);
    it.operation("resetCellLineHeight", &Self::resetCellLineHeight);
    it.operation("resetParentContent", &Self::resetParentContent);
    it.operation("findItemRender", &Self::findItemRender);
    it.field("offWidth", &Self::offWidth);
    it.property("m_parentItemRender", &Self::m_parentItemRender);
}
DORVO_CLASS(DorvoChatTextItemBase);

}  // namespace dorvo
