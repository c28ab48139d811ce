/*
 * Stacks chat lines and reuses them. addMsg takes a renderer, a new copy of the template while
 * there is room and otherwise the oldest, puts it at the end of items, gives it the message, then
 * places the lines and scrolls. items is in the order of display, from the oldest at the top to
 * the newest. The scroll waits a frame in a coroutine.
 */
#include "ui/widgets/chat/DorvoChatListArea.h"

#include <algorithm>

#include "engine/scene/GetOrAdd.h"
#include "engine/ui/controls/ScrollRect.h"
#include "ui/DorvoUITools.h"
#include "ui/widgets/chat/DorvoChatListItem.h"
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {

void DorvoChatListArea::addMsg(const std::string& message) {
    if (!getScrollRectTran()) return;
    Ref<DorvoItemRender> renderer = takeRenderer();
    if (!renderer) return LogWarning("a chat has no renderer for its line", maxTotal);
    items.push_back(renderer);
    // resetContent passes over inactive lines, so the renderer must be active by then.
    renderer->sceneObject().setActive(true);
    numberItems();
    for (const Ref<DorvoChatListItem>& line : renderer->sceneObject().getBelow<DorvoChatListItem>(true)) {
        line->parentItemRender = renderer;
        line->parentChatList = this;
        line->addMsg(message);
    }
    resetContent();
    scrollToBottom();
}

Ref<DorvoItemRender> DorvoChatListArea::takeRenderer() {
    // Without a template the oldest line is reused as well, and null is the answer when none is
    // left.
    if (itemRenderer && getCurContentItemNum() < maxTotal) return createItemRenderer();
    forgetEnded(items);
    if (items.empty()) return nullptr;
    Ref<DorvoItemRender> oldest = items.front();
    // Taken out of the list, or addMsg would enter it twice.
    items.erase(items.begin());
    return oldest;
}

Ref<DorvoItemRender> DorvoChatListArea::createItemRenderer() {
    Ref<SceneObject> object = DorvoUITools::copy(itemRenderer);
    Ref<DorvoItemRender> renderer = getOrAdd<DorvoItemRender>(*object);
    hangTopLeft(*renderer->rectTransform());
    renderer->setSize({getScrollRectTran()->rect().width, static_cast<float>(cellHeight)});
    addChild(object, getScrollRectTran(), true);
    return renderer;
}

void DorvoChatListArea::resetContent() {
    forgetEnded(items);
    std::int64_t above = 0;
    for (const Ref<DorvoItemRender>& renderer : items) {
        if (!renderer->sceneObject().isActiveInHierarchy()) continue;
        renderer->setLocalPosition(Vector3(0, -above, renderer->getLocalPosition().z));
        above += std::max(static_cast<std::int32_t>(renderer->height()), cellHeight);
    }
    setContentHeight(above);
}

void DorvoChatListArea::scrollToBottom() {
    if (scrollRect() && isRunning()) start(scrollLater(Ref<DorvoChatListArea>(this)));
}

Routine DorvoChatListArea::scrollLater(Ref<DorvoChatListArea> self) {
    // self is a parameter, which the coroutine keeps in its own frame across the wait. The scroll
    // rect may be gone by then, so it is checked again.
    co_await nextFrame();
    if (self->scrollRect()) self->scrollRect()->setNormalizedPosition(1, 0);
}

void DorvoChatListArea::clear() { items = gatherRenderers(); }

void DorvoChatListArea::describe(ClassOf<DorvoChatListArea>& it) {
    it.extends<DorvoTextImgAreaBase>();
    it.operation("addMsg", &DorvoChatListArea::addMsg);
    it.operation("resetContent", &DorvoChatListArea::resetContent);
    it.operation("scrollToBottom", &DorvoChatListArea::scrollToBottom);
    it.operation("clear", &DorvoChatListArea::clear);
    it.field("itemRenderer", &DorvoChatListArea::itemRenderer);
    it.field("maxTotal", &DorvoChatListArea::maxTotal);
    it.field("cellHeight", &DorvoChatListArea::cellHeight);
}
DORVO_CLASS(DorvoChatListArea);

}  // namespace dorvo
