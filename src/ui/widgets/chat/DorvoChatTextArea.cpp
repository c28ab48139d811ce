/*
 * Appends each message as a line at the back and stacks the active lines from the top of the
 * content downwards, each right below the one before.
 */
#include "ui/widgets/chat/DorvoChatTextArea.h"

#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {

void DorvoChatTextArea::addMsg(std::int32_t d) {
    if (Ref<DorvoItemRender> renderer = addRenderer(End::back)) initItemRender(renderer, d);
}

void DorvoChatTextArea::resetContent() {
    if (!getScrollRectTran()) return;
    forgetEnded(items);
    std::int64_t above = 0;
    for (const Ref<DorvoItemRender>& renderer : items) {
        // A hidden line takes no room: active heights of 80 and 120 give y 0 and -80 and a content
        // height of 200.
        if (!renderer->sceneObject().isActive()) continue;
        renderer->setLocalPosition(Vector3(0, -above, renderer->getLocalPosition().z));
        above += measure(renderer);
    }
    setContentHeight(above);
}

void DorvoChatTextArea::describe(ClassOf<DorvoChatTextArea>& it) {
    it.extends<DorvoChatTextAreaBase>();
    it.operation("addMsg", &DorvoChatTextArea::addMsg);
    it.operation("resetContent", &DorvoChatTextArea::resetContent);
}
DORVO_CLASS(DorvoChatTextArea);

}  // namespace dorvo
