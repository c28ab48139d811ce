/*
 * Keeps a one-column list in which a band `addHeight` tall can open below the row `selectRow`.
 * Opening and resizing end in refreshPos, which sizes the content and places the held items again;
 * lineStart moves the rows below the band down and contentLength counts it in. On a scroll the
 * first row is worked out with the band included, and a band whose row has left the view is closed
 * before the rows are held.
 */
#include "ui/widgets/lists/scrolling/DorvoTableScroll.h"

#include <algorithm>

#include "engine/ui/controls/ScrollRect.h"
#include "ui/widgets/lists/DorvoItemRender.h"

namespace dorvo {

void DorvoTableScroll::myAwake() {
    if (content()) content()->setAnchoredPosition(Vector2(0));
    DorvoGridScroll::myAwake();
}

void DorvoTableScroll::initView() {
    setViewportCol(1);
    DorvoGridScroll::initView();
}

/// There is one spare row at the end.
double DorvoTableScroll::contentLength() const { return DorvoGridScroll::contentLength() + itemHeight() + addHeight; }

// Forgets the open row before the base class goes on, so that lineStart and contentLength carry no
// band over from the old list.
void DorvoTableScroll::initChildRect() {
    selectRow = -1;
    addHeight = 0;
    hidePanels();
    setContentBackSize();
    DorvoGridScroll::initChildRect();
}

// The open row --------------------------------------------------------------------------------------------------------

Ref<Transform> DorvoTableScroll::panelOf(std::int32_t itemType) const {
    // Types count from 1, so type 2 is InfoArr[1], and a type past the end gives null. The
    // argument must be at least 1, which setInfo ensures for currItemType.
    return itemType <= std::ssize(InfoArr) ? InfoArr[itemType - 1] : nullptr;
}

void DorvoTableScroll::hidePanels() {
    // Walks a copy, so the loop stays valid if InfoArr changes while a panel is switched off.
    for (const Ref<Transform>& info : std::vector(InfoArr))
        if (info) info->sceneObject().setActive(false);
}

void DorvoTableScroll::setInfo(std::int32_t row, std::int32_t height, std::int32_t itemType) {
    forceInit();
    itemType = std::max(itemType, 1);
    if (hasEnded()) return;
    // Checked before anything is stored, so a type without a panel leaves the open row as it was.
    if (!panelOf(itemType)) return LogError("the table has no panel for item type", itemType);
    selectRow = row;
    currItemType = itemType;
    setInfoAuto(row, height);
}

void DorvoTableScroll::setInfoAuto(std::int32_t, std::int32_t height) {
    forceInit();
    // A negative height counts as 0, which closes the band.
    addHeight = std::max(height, 0);
    refreshPos();
}

void DorvoTableScroll::showSelectInfo(std::int32_t row, std::int32_t height) {
    setInfo(row, height, currItemType);
    // The position is 1 at the top and falls towards 0. With rows of 100, a content length of 1600
    // and a view of 600, 1000 is hidden and row 3 gives 1 - 300 / 1000 = 0.7. The band is left out
    // of the row's start because it lies below the row. A list that fits the view isn't scrolled,
    // which also keeps the divisor above 0.
    double hidden = contentLength() - getViewHeight();
    if (hidden > 0 && panelOf(currItemType))
        setScrollPos(1, static_cast<float>(1 - static_cast<double>(row) * itemHeight() / hidden));
}

void DorvoTableScroll::refreshPos() {
    if (!content()) return;
    // A selectRow of -1 becomes row 0. While addHeight is 0, setItemPos still leaves that row
    // unselected.
    selectRow = std::max(selectRow, 0);
    setContentBackSize();
    hidePanels();  // the open row shows its own again
    dropEndedItems();
    for (const Item& item : std::vector(items())) setItemPos(*item, item->row, 0);
}

// With selectRow 2 and addHeight 50, row 2 keeps its base start and row 3 begins 50 further down.
double DorvoTableScroll::lineStart(int axis, std::int32_t line) const {
    return DorvoGridScroll::lineStart(axis, line) + (axis == 1 && line > selectRow ? addHeight : 0);
}

void DorvoTableScroll::setItemPos(DorvoItemRender& item, std::int32_t row, std::int32_t col) {
    setItemPos(item, row, col, false);
}

void DorvoTableScroll::setItemPos(DorvoItemRender& item, std::int32_t row, std::int32_t col, bool isClear) {
    forceInit();
    selectRow = std::max(selectRow, 0);
    double top = isClear ? DorvoGridScroll::lineStart(1, row) : lineStart(1, row);
    float pivot = item.rectTransform() ? item.rectTransform()->pivot().x : 0;
    // The item is placed by its pivot: column 0 with a width of 200 and a pivot of 0.5 gives x =
    // 100. The row's start is measured downwards, hence the minus sign.
    item.moveTo({(static_cast<double>(col) + pivot) * itemWidth(), -top});
    item.row = row;
    item.col = col;
    item.cellHeight = addHeight;
    // With `isClear` the item keeps the selection and panel it had, unless the band has no height.
    if (!isClear) {
        item.isSelect = row == selectRow;
        item.infoContent = item.isSelect ? panelOf(currItemType) : nullptr;
    }
    if (addHeight == 0) item.isSelect = false;
    item.showInfoConten();
}

// Scrolling -----------------------------------------------------------------------------------------------------------

void DorvoTableScroll::onScroll(bool bNeedSendQueryEvent) {
    if (bNeedSendQueryEvent && getScrollPos(1) < 0.5f) sendQueryEvent(towardsEnd);
    if (!content()) return;
    // Closing a band above the view shifts the content by the band's height, so `first` still
    // names the same row afterwards.
    std::int32_t first = firstHeldLine(topRow());
    closeOutside(first);
    holdLinesFrom(first);
}

/// The band counts as a part of its row.
double DorvoTableScroll::topRow() {
    // With rows of 100, selectRow 2 and addHeight 50, 150 scrolled gives 1.5 and 400 gives 3.5. At
    // 220 the maximum of 2 and 1.7 holds the result at the open row.
    double scrolled = scrolledLength(), row = scrolled / itemHeight();
    return row <= selectRow ? row : std::max<double>(selectRow, (scrolled - addHeight) / itemHeight());
}

void DorvoTableScroll::closeOutside(std::int32_t firstRow) {
    // The band stays while its row is between firstRow and firstRow + viewportRow(): rows 5 to 13
    // for a firstRow of 5 and 8 rows in view.
    if (addHeight == 0 || (selectRow >= firstRow && selectRow - firstRow <= viewportRow())) return;
    // The rows in view move up with a band that closes above them, and the player is reading those.
    if (selectRow < firstRow) view()->shiftContent({0, -addHeight});
    // Cleared only now, as the shift above needs the old height.
    addHeight = 0;
    refreshPos();
}

void DorvoTableScroll::describe(ClassOf<DorvoTableScroll>& it) {
    using Self = DorvoTableScroll;
    it.extends<DorvoGridScroll>();
    it.operation("setInfo", &Self::setInfo);
    it.operation("setInfoAuto", &Self::setInfoAuto);
    it.operation("showSelectInfo", &Self::showSelectInfo);
    it.operation("refreshPos", &Self::refreshPos);
    // The lambda settles which overload is meant and lets scripts leave out `isClear`, which then
    // counts as false.
    it.operation(
        "setItemPos", +[](Self& self, DorvoItemRender& item, std::int32_t row, std::int32_t col,
                          std::optional<bool> isClear) { self.setItemPos(item, row, col, isClear.value_or(false)); });
    it.operation("onDestroyed", &Self::Dispose);
    it.field("InfoArr", &Self::InfoArr);
    it.field("scaleVuale", &Self::scaleVuale);
    it.property("selectRow", &Self::selectRow);
    it.property("addHeight", &Self::addHeight);
}
DORVO_CLASS(DorvoTableScroll);

}  // namespace dorvo
