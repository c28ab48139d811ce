/*
 * Turns the children of a scroll view's content into numbered renderers, and sets the height of
 * that content. Gathering and numbering both pass over renderers that have ended or wait for the
 * end of the frame.
 */
#include "ui/widgets/chat/DorvoTextImgAreaBase.h"

#include <algorithm>

#include "engine/scene/GetOrAdd.h"
#include "engine/ui/controls/ScrollRect.h"
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {
namespace {

/// Also while it waits for the end of the frame: nothing in it can be found any more.
bool isGone(const DorvoBehaviour& widget) { return widget.hasEnded() || widget.sceneObject().isDying(); }

}  // namespace

Ref<RectTransform> DorvoTextImgAreaBase::getScrollRectTran() const {
    return !isGone(*this) && scrollRect() ? scrollRect()->content() : nullptr;
}

std::int32_t DorvoTextImgAreaBase::getCurContentItemNum() const {
    Ref<RectTransform> content = getScrollRectTran();
    return content ? content->childCount() : 0;
}

// With anchors and pivot all at (0, 1), a position is the offset from the parent's top left
// corner, and y is negative further down.
void DorvoTextImgAreaBase::hangTopLeft(RectTransform& rectangle) {
    rectangle.setAnchorMin({0, 1});
    rectangle.setAnchorMax({0, 1});
    rectangle.setPivot({0, 1});
}

void DorvoTextImgAreaBase::forgetEnded(std::vector<Ref<DorvoItemRender>>& renderers) {
    std::erase_if(renderers, [](const Ref<DorvoItemRender>& one) { return !one || isGone(*one); });
}

// The number is the index among the children, so dying ones leave gaps: if the second of three is
// dying, the others get 0 and 2. A child without a renderer is given one.
std::vector<Ref<DorvoItemRender>> DorvoTextImgAreaBase::gatherRenderers() const {
    std::vector<Ref<DorvoItemRender>> renderers;
    for (std::int32_t i = 0; i < getCurContentItemNum(); ++i) {
        SceneObject& child = getScrollRectTran()->child(i)->sceneObject();
        if (child.isDying()) continue;
        renderers.push_back(getOrAdd<DorvoItemRender>(child));
        renderers.back()->activeID = i;
        child.setActive(false);
    }
    return renderers;
}

// Forgets the ended ones first, so these numbers have no gaps: if the second of three has ended,
// the others get 0 and 1.
void DorvoTextImgAreaBase::numberItems() {
    forgetEnded(items);
    for (std::int32_t i = 0; i < std::ssize(items); ++i) items[i]->activeID = i;
}

// The content is at least 1 high, also for a height of 0 or less.
void DorvoTextImgAreaBase::setContentHeight(std::int64_t height) {
    if (Ref<RectTransform> content = getScrollRectTran())
        content->setSize(1, static_cast<float>(std::max<std::int64_t>(height, 1)));
}

void DorvoTextImgAreaBase::describe(ClassOf<DorvoTextImgAreaBase>& it) {
    it.extends<DorvoComponent>();
    it.field("scrollRect", &DorvoTextImgAreaBase::scrollRect);
    it.operation("getCurContentItemNum", &DorvoTextImgAreaBase::getCurContentItemNum);
    it.holds(&DorvoTextImgAreaBase::items);
}
DORVO_CLASS(DorvoTextImgAreaBase);

}  // namespace dorvo
