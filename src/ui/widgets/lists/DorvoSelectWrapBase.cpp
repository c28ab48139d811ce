/*
 * Shows the user which entry is selected: without scrolling only its item is marked, otherwise the
 * entry is first scrolled into view. scrollAlong does this for each axis on which the view
 * scrolls, and leaves the view alone when the entry is already wholly visible. After a move
 * onScroll gives the entry an item, which _laterSelectedIndex can then mark.
 */
#include "ui/widgets/lists/DorvoSelectWrapBase.h"

#include <algorithm>

#include "engine/ui/controls/ScrollRect.h"
#include "ui/widgets/lists/scrolling/DorvoScrollContainerBase.h"

namespace dorvo {

void DorvoSelectWarpNoScoll::setSelectedIndex() { container._laterSelectedIndex(); }

void DorvoSelectWarpBaseScroll::setSelectedIndex() {
    scrollToSelectItem();
    // Scrolling may have scripts fill items, and these can dispose of the container.
    if (!container.hasEnded()) container._laterSelectedIndex();
}

void DorvoSelectWarpScroll::scrollToSelectItem() {
    Ref<ScrollRect> view = container.getScrollRectComponent();
    if (!view || !view->content() || container.selectedIndex() < 0) return;
    if (view->horizontal) scrollAlong(0);
    if (view->vertical) scrollAlong(1);
}

/// All lengths count from the left or the top of the content.
void DorvoSelectWarpScroll::scrollAlong(int axis) {
    Ref<ScrollRect> view = container.getScrollRectComponent();
    if (!view) return;
    bool across = axis == 0;
    float window = across ? view->viewport()->rect().width : static_cast<float>(container.getViewHeight());
    float hidden = (across ? container.getContentWidth() : container.getContentHeight()) - window;
    float cell = static_cast<float>(across ? container.itemWidth() : container.itemHeight());
    std::int32_t line = container.selectedIndex() / (across ? container.viewportRow() : container.viewportCol());
    float begin = static_cast<float>(container.lineStart(axis, line)), end = begin + cell;
    // Content that is scrolled to the right has a negative x, hence the sign.
    float scrolled = view->content()->anchoredPosition()[axis] * (across ? -1.0f : 1.0f);
    if (hidden <= 0 || (begin >= scrolled && end <= scrolled + window)) return;

    // With a window of 400 and 600 hidden, a line from 700 to 800 that lies below the window gives
    // (800 - 400) / 600 = 0.67. The vertical position counts from the bottom, so it becomes 0.33.
    float share = std::clamp((begin < scrolled ? begin : end - window) / hidden, 0.0f, 1.0f);
    float position = across ? share : 1 - share;
    container.setTargetPos(position);
    view->setNormalizedPosition(axis, position);
    container.onScroll(false);  // the view tells only at the end of the frame, and the entry needs its item now
}

}  // namespace dorvo
