/*
 * Turns a scroll view into pages by keeping a normalized position for each page and moving the
 * view between them. onCreated fills that list; while it is empty, pageTo only logs and drags are
 * ignored. pageTo and the end of a drag both go through glideTo, which sets the target, and
 * onUpdate then brings the view there frame by frame. isDrag and stopMove decide whether onUpdate
 * may move the view.
 */
#include "ui/widgets/lists/PageView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"
#include "engine/ui/controls/ScrollRect.h"
#include "engine/ui/layout/LayoutPass.h"

namespace dorvo {

void PageView::onCreated() {
    rect = Ref<ScrollRect>(sceneObject().get<ScrollRect>());
    if (!rect || !rect->content()) return log::error("PageView needs a scroll view with a content");
    LayoutPass::run();  // the content may take its width from its pages
    std::int32_t children = rect->content()->childCount();
    log::information("PageView count : " + std::to_string(children));
    float width = sceneObject().rectTransform()->rect().width, hidden = rect->content()->rect().width - width;
    // Only pages between the first and the last are divided by the hidden width, so up to two
    // children can do without any.
    if (children > 2 && hidden <= 0) return log::error("PageView needs a content that is wider than its view");
    posList = {0};
    // Four pages of 100 in a content of 400 leave 300 hidden: page 1 stands at 100 / 300 = 0.33
    // and page 2 at 0.67. The ends are set to exactly 0 and 1.
    for (std::int32_t i = 1; i < children - 1; ++i) posList.push_back(width * static_cast<float>(i) / hidden);
    posList.push_back(1);
}

void PageView::dropListeners() {
    OnPageChanged = nullptr;
    OnBeginDragHandler = OnEndDragHandler = nullptr;
}

// Both are checked, since a content that is too narrow leaves the scroll view set but the list
// empty.
bool PageView::hasPages() const { return rect && !posList.empty(); }

void PageView::pageTo(std::int32_t index) {
    if (index < 0 || index >= getTotalPageNum())
        return log::information("PageIndex not found. maxPageNum : " + std::to_string(getTotalPageNum()));
    glideTo(index);
    log::information("pageTo index : " + std::to_string(index));
}

void PageView::autoScrollToNextPage() {
    // An index of -1, or one set out of range by SetPageIndex, also leads to page 0.
    pageTo(currentPageIndex >= 0 && currentPageIndex < getTotalPageNum() - 1 ? currentPageIndex + 1 : 0);
}

void PageView::goToFirstPage() {
    if (hasPages()) rect->setNormalizedPosition(0, posList.front());
}

void PageView::SetPageIndex(std::int32_t index) {
    // The new index is stored before the callback runs, so a listener that asks for it gets the
    // new one. Setting the same index again calls nobody.
    if (std::exchange(currentPageIndex, index) != index && OnPageChanged) OnPageChanged(index);
}

// Doesn't check the index: pageTo tests it and onEndDrag clamps it before they call this.
void PageView::glideTo(std::int32_t index) {
    targethorizontal = posList[index];
    startTime = 0;
    isDrag = stopMove = false;
    SetPageIndex(index);  // last: who hears it may turn to another page
}

void PageView::onUpdate() {
    if (isDrag || stopMove || !rect) return;
    startTime += static_cast<float>(Clock::delta());
    float weight = std::clamp(startTime * smooting, 0.0f, 1.0f);
    // The step starts from where the view is now, not from where the glide began, so it slows down
    // towards the end. With a smooting of 4 the weight is 0.5 after 0.125 seconds and reaches 1,
    // exactly on the target, after 0.25.
    rect->setNormalizedPosition(0, std::lerp(rect->normalizedPosition(0), targethorizontal, weight));
    rect->stopMovement();
    stopMove = weight >= 1;
}

void PageView::onBeginDrag(PointerEventData&) {
    if (!hasPages()) return;
    isDrag = true;
    startDragHorizontal = rect->normalizedPosition(0);
    if (OnBeginDragHandler) OnBeginDragHandler();
}

void PageView::onEndDrag(PointerEventData&) {
    if (!hasPages()) return;
    float position = rect->normalizedPosition(0);
    // A release beyond an end snaps to that end without a glide, and the index stays as it was.
    if (position < 0 || position > 1) return rect->setNormalizedPosition(0, position < 0 ? 0 : posList.back());
    // This is 1, 0 or -1, whatever the length of the drag. From page 1 of 4, a drag from 0.33 to
    // 0.40 goes to page 2; on page 3 the clamp keeps it there. The sum is 64 bits wide because
    // SetPageIndex takes any index, even the largest.
    std::int64_t turned = (position > startDragHorizontal) - (position < startDragHorizontal);
    glideTo(static_cast<std::int32_t>(std::clamp<std::int64_t>(currentPageIndex + turned, 0, getTotalPageNum() - 1)));
    if (OnEndDragHandler) OnEndDragHandler();
}

void PageView::describe(ClassOf<PageView>& it) {
    it.extends<Component>();
    it.operation("pageTo", &PageView::pageTo);
    it.operation("autoScrollToNextPage", &PageView::autoScrollToNextPage);
    it.operation("goToFirstPage", &PageView::goToFirstPage);
    it.operation("SetPageIndex", &PageView::SetPageIndex);
    it.operation("getTotalPageNum", &PageView::getTotalPageNum);
    it.operation("getCurrentPageIndex", &PageView::getCurrentPageIndex);
    it.property("OnPageChanged", &PageView::OnPageChanged);
    it.property("OnBeginDragHandler", &PageView::OnBeginDragHandler);
    it.property("OnEndDragHandler", &PageView::OnEndDragHandler);
    it.field("smooting", &PageView::smooting);
    it.field("sensitivity", &PageView::sensitivity);
    it.holds(&PageView::rect);
}
DORVO_CLASS(PageView);

}  // namespace dorvo
