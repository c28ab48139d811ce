/*
 * Keeps a pool of items, one line more than fits in view, on the entries around the scroll
 * position. A new list enters through showList: with a full pool the base shows it, otherwise
 * beginCreating and then createSomeItems, called from onUpdate, supply the missing items until
 * endCreating. After that, moves of the view reach onScroll, which notes the position, reports it
 * and lets holdLinesFrom hand items on. Filling an item may run scripts that start another list,
 * so the steps that do so compare the list's id afterwards and stop when it has changed.
 */
#include "ui/widgets/lists/scrolling/DorvoScrollContainerBase.h"

#include <algorithm>
#include <cmath>

#include "config/DorvoCore.h"
#include "core/DorvoEventEnum.h"
#include "core/DorvoTimeUtils.h"
#include "engine/object/Finite.h"
#include "engine/time/Clock.h"
#include "services/DorvoLuaIO.h"
#include "ui/widgets/lists/DorvoItemRender.h"
#include "ui/widgets/lists/DorvoSelectWrapBase.h"
#include "ui/widgets/lists/scrolling/DorvoScrollRectLoop.h"

namespace dorvo {
namespace {

using Self = DorvoScrollContainerBase;

constexpr double secondsBetweenQueries = 2;
constexpr float hair = 1e-6f;  // by which a position at an end may miss it

template <auto setting>
void describePaging(ClassOf<Self>& it, const char* field, const char* property = nullptr) {
    using Setting = std::remove_cvref_t<decltype(PageSnapping().*setting)>;
    // The plus turns the lambda into a plain function pointer. A setting with a property name is
    // registered twice: the field writes it directly, the property calls forceInit first.
    auto get = +[](Self& self) { return self.paging.*setting; };
    auto set = +[](Self& self, Setting value) { self.paging.*setting = value; };
    it.field(field, get, set);
    if (!property) return;
    it.property(
        property, get, +[](Self& self, Setting value) {
            self.forceInit();
            self.paging.*setting = value;
        });
}

}  // namespace

void DorvoScrollContainerBase::myAwake() {
    if (view()) view()->onValueChanged().add({this, &Self::onViewMoved});
    // This may change the number of cells, as the one-row kind does, so it comes before the
    // content is sized and the items are placed.
    initView();
    DorvoContainerComponent::myAwake();
    setContentBackSize();
    initChildRect();
}

std::unique_ptr<DorvoSelectWrapBase> DorvoScrollContainerBase::createSelectWarpMode() {
    return std::make_unique<DorvoSelectWarpScroll>(*this);
}

// Geometry ------------------------------------------------------------------------------------------------------------

void DorvoScrollContainerBase::setPositive(std::int32_t& place, std::int32_t value, const char* name) {
    // The numbers start at 1 and lower ones are refused, so divisions by lineLength() or a cell
    // size never meet a zero.
    if (value >= 1)
        place = value;
    else
        LogError(std::string(name) + " must be at least 1", value);
}

/// Some kinds settle how many cells they have when they are set up.
double DorvoScrollContainerBase::getViewLength(int axis) {
    forceInit();
    return viewLength(axis);
}

Ref<RectTransform> DorvoScrollContainerBase::content() { return !hasEnded() && view() ? view()->content() : nullptr; }
Ref<ScrollRect> DorvoScrollContainerBase::getScrollRectComponent() { return view(); }
Ref<SceneObject> DorvoScrollContainerBase::getChildContent() { return content() ? content()->owner() : nullptr; }
float DorvoScrollContainerBase::getContentWidth() { return content() ? content()->rect().width : 0; }
float DorvoScrollContainerBase::getContentHeight() { return content() ? content()->rect().height : 0; }

std::int32_t DorvoScrollContainerBase::lineCount() const {
    // Rounds up: 7 entries in lines of 3 give 6 / 3 + 1 = 3 lines. An empty list needs its own
    // case, because -1 / 3 is 0 and would give one line.
    return entryCount() == 0 ? 0 : (entryCount() - 1) / lineLength() + 1;
}

void DorvoScrollContainerBase::initView() {
    if (!view()) return;
    view()->horizontal = isHorizontal();
    view()->vertical = isVertical();
}

void DorvoScrollContainerBase::setContentBackSize() {
    Vector2 size(viewLength(0), viewLength(1));
    // Across the scrolling axis the content is just as long as the cells in view; only along it
    // does it grow with the list.
    size[axis_] = static_cast<float>(contentLength());
    if (content()) content()->setSizeDelta(size);
}

void DorvoScrollContainerBase::restResize() {
    if (!autoResize() || !content()) return;
    auto shown = std::ranges::count_if(childItems(), [](const Item& item) { return item->sceneObject().isActive(); });
    // Two active items in a view of five columns make it two columns wide. With none it keeps the
    // width of one.
    auto columns = std::clamp<std::int64_t>(shown, 1, viewportCol());
    setSize({columns * itemWidth(), height()});
}

void DorvoScrollContainerBase::initChildRect() {
    dropEndedItems();
    for (const Item& item : items()) {
        shape(*item);
        placeInCell(item);
    }
}

void DorvoScrollContainerBase::shape(DorvoItemRender& item) {
    item.addRectTransform();
    RectTransform& rectangle = *item.rectTransform();
    // Both anchors lie on the top left corner, so the size delta is the item's whole size and its
    // place is counted from there.
    rectangle.setAnchorMin({0, 1});
    rectangle.setAnchorMax({0, 1});
    rectangle.setPivot(itemPivot());
    rectangle.setSizeDelta({itemWidth(), itemHeight()});
}

void DorvoScrollContainerBase::placeInCell(const Item& item) {
    if (!item || item->hasEnded() || item->dataID < 0) return;
    std::int32_t line = item->dataID / lineLength(), across = item->dataID % lineLength();
    isVertical() ? setItemPos(*item, line, across) : setItemPos(*item, across, line);
}

void DorvoScrollContainerBase::setItemPos(DorvoItemRender& item, std::int32_t row, std::int32_t col) {
    forceInit();
    // The pivot's offset from the cell's top left corner, in cells. With a centred pivot it is
    // (0.5, -0.5), so row 2, column 1 of cells 100 by 50 puts the item at (150, -125).
    Vector2 inCell = itemPivot() - Vector2(0, 1);
    item.moveTo((Vector2(col, -static_cast<float>(row)) + inCell) * Vector2(itemWidth(), itemHeight()));
    item.row = row;
    item.col = col;
}

// A new list ----------------------------------------------------------------------------------------------------------

bool DorvoScrollContainerBase::needLaterCreateRenderItem() {
    return nextToCreate_ || std::ssize(childItems()) != poolSize();
}

void DorvoScrollContainerBase::showList() {
    if (!content()) return;
    if (needLaterCreateRenderItem())
        beginCreating();
    else
        DorvoContainerComponent::showList();
}

void DorvoScrollContainerBase::onBeforeSetLuaData() {
    if (nextToCreate_) return;  // done for the list that was never shown
    // While this is set, holdLinesFrom returns at once, so going back to the start below doesn't
    // fill the old list's items again.
    isBeforeSetDataBool = !flag12;
    // Must come before the content is moved, since onScroll then notes the start as the last
    // position.
    saveLastScrollPos();
    content()->setAnchoredPosition(Vector2(0));
    onScroll(false);
    isBeforeSetDataBool = false;
}

void DorvoScrollContainerBase::onSetLuaData() {
    ListId list = currentList();
    lastStartLine = 0;
    // The content gets its new size before the position is recovered, because that position is
    // checked against the size.
    setContentBackSize();
    initChildRect();
    if (isCurrent(list)) recoverLastScrollPos();
    if (!isCurrent(list)) return;
    paging.reset();
    // Ten entries with three in view give 8 pages, whose first entries are 0 to 7.
    if (paging.enabled) paging.pageNum = entryCount() - cells_[axis_] + 1;
    DorvoContainerComponent::onSetLuaData();
    if (!isCurrent(list)) return;
    onScroll(false);
    // Set last, so that the scrolls made while the first list is set up are not reported.
    bCanSendQueryEvent = true;
}

/// The items that it has are filled now; the others are made over the next frames, in which it stands still.
void DorvoScrollContainerBase::beginCreating() {
    ListId list = currentList();
    onBeforeSetLuaData();
    if (!isCurrent(list)) return;
    beginList();
    // Read again after beginList, so that the checks in the loop compare with the list now being
    // filled.
    list = currentList();
    // The player can't scroll until endCreating calls initView, which sets the directions again.
    view()->horizontal = view()->vertical = false;
    // If there is no item for an entry, the loop leaves nextToCreate_ at that entry and
    // createSomeItems goes on from it. Even when all have one it stays set, and the next update
    // finishes the list.
    for (nextToCreate_ = 0; *nextToCreate_ < std::min<std::int64_t>(entryCount(), poolSize()); ++*nextToCreate_) {
        Item item = addItemImm(*nextToCreate_);
        if (!item || !isCurrent(list)) return;
        placeInCell(item);
    }
}

/// Filled, but not placed yet. None without a template.
DorvoContainerComponent::Item DorvoScrollContainerBase::createItem(std::int32_t dataID) {
    Item item = copyTemplate();
    if (!item) return nullptr;
    shape(*item);
    item->show();
    addItemImmByItem(item, dataID);
    return item;
}

void DorvoScrollContainerBase::createSomeItems() {
    ListId list = currentList();
    std::int64_t wanted = std::min<std::int64_t>(entryCount(), poolSize());
    // The larger the frame's delta, the fewer items are made: a setting of 5 and a delta of 2
    // allow three. At least one entry is dealt with in each update, so slow frames can't stall the
    // list.
    std::int32_t budget = std::max(1, DorvoLuaIO::scroll_update_n - DorvoTimeUtils::getDeltaTimeFrame());
    for (; budget > 0 && *nextToCreate_ < wanted; --budget) {
        // The count moves on before the item is made, so the end is reached even without a
        // template. After a change of list nextToCreate_ belongs to the new one, hence the check
        // before it is used again.
        Item item = createItem((*nextToCreate_)++);
        if (!isCurrent(list)) return;
        placeInCell(item);
    }
    if (*nextToCreate_ >= wanted) endCreating();
}

void DorvoScrollContainerBase::endCreating() {
    // Has to be cleared first: holdLinesFrom does nothing while it is set, and onSetLuaData relies
    // on it to fill the lines at the recovered position.
    nextToCreate_.reset();
    initView();  // before the scripts hear of it: they may select an entry, which scrolls
    onSetLuaData();
    restResize();
}

void DorvoScrollContainerBase::onUpdate() {
    if (currentList() == 0 || !content()) return;  // looking for its content would count as its first use
    if (nextToCreate_) return createSomeItems();
    DorvoContainerComponent::onUpdate();
    if (content() && paging.step(*view(), axis_)) sendEvent(DorvoEventEnum::onGridPageMoveEndEvent, paging.targetIndex);
}

// Scrolling -----------------------------------------------------------------------------------------------------------

float DorvoScrollContainerBase::getScrollPos(int axis) { return content() ? view()->normalizedPosition(axis) : 0; }

void DorvoScrollContainerBase::setScrollPos(int axis, float position) {
    if (content()) view()->setNormalizedPosition(axis, std::clamp(position, 0.0f, 1.0f));
}

void DorvoScrollContainerBase::stopMove() {
    if (content()) view()->stopMovement();
}

void DorvoScrollContainerBase::onViewMoved(const Value&) {
    if (nextToCreate_ || !content()) return;
    // Kept to find out whether the handlers or the tutorial moved the content during onScroll. If
    // so, a second, silent pass gives the new lines their items.
    Vector2 position = content()->anchoredPosition();
    onScroll(true);
    if (!content()) return;
    if (DorvoCore::s_bFreshmanHelp)
        content()->setAnchoredPosition(Vector2(0));  // the tutorial points at the first line
    // The view doesn't tell what is moved while it tells.
    if (content()->anchoredPosition() != position) onScroll(false);
}

void DorvoScrollContainerBase::onScroll(bool bNeedSendQueryEvent) {
    if (!content()) return;
    rememberPosition();
    if (bCanSendQueryEvent) reportScroll(bNeedSendQueryEvent);
    // Worked out only after the events are sent, because their handlers may have scrolled on.
    holdLinesFrom(firstHeldLine(scrolledLength() / cellSize_[axis_]));
}

double DorvoScrollContainerBase::scrolledLength() {
    double position = std::clamp(getScrollPos(axis_), 0.0f, 1.0f);
    // Sideways the position grows from the start, up and down it falls from 1 at the top. For
    // content 1000 high with 400 in view, a vertical position of 0.75 means 600 * 0.25 = 150
    // scrolled.
    return std::max(contentLength() - viewLength(axis_), 0.0) * (isHorizontal() ? position : 1 - position);
}

std::int32_t DorvoScrollContainerBase::firstHeldLine(double line) const {
    return static_cast<std::int32_t>(std::clamp<double>(line, 0, std::max(lineCount() - cells_[axis_] - 1, 0)));
}

/// The items of the entries that leave take those that come, both in ascending order.
void DorvoScrollContainerBase::holdLinesFrom(std::int32_t first) {
    // The exchange comes last, so lastStartLine stays as it was when one of the other conditions
    // stops the method. The same line as before needs no work.
    if (hasEnded() || nextToCreate_ || isBeforeSetDataBool || std::exchange(lastStartLine, first) == first) return;
    scrolledDuringDrag_ = isDraging();
    ListId list = currentList();
    std::int64_t begin = std::int64_t{first} * lineLength();
    std::int64_t end = std::min<std::int64_t>(begin + poolSize(), knownEntries());
    // The scripts that fill an item may scroll on, and all has been done anew then.
    auto goesOn = [&] { return isCurrent(list) && lastStartLine == first; };
    // Searched afresh for each entry, since filling an item may change the others. A lifted item
    // is passed over because it is still being dragged.
    auto leavingItem = [&]() -> Item {
        for (const Item& item : items())
            if (item && !item->hasEnded() && !item->isLifted() && (item->dataID < begin || item->dataID >= end))
                return item;
        return nullptr;
    };

    for (auto dataID = static_cast<std::int32_t>(begin); dataID < end; ++dataID) {
        if (findItemByDataID(dataID)) continue;
        Item item = leavingItem();
        if (item)
            updateDataID(item, dataID);
        else if (hasFreeItem() || isDraging())
            item = addItemImm(dataID);
        else
            item = createItem(dataID);  // the scripts have disposed of one
        if (!goesOn()) return;
        placeInCell(item);
        if (item) item->show();  // one that was free would leave its cell empty for a frame
    }
    // Gives up the items still outside the range, as when fewer entries are left than the pool has
    // room for.
    while (removeItem(leavingItem())) {
    }
    sortByDataID(false);
}

// Events --------------------------------------------------------------------------------------------------------------

void DorvoScrollContainerBase::reportScroll(bool sendsEvents) {
    // Stored for silent scrolls too, so the next direction is judged from where the content really
    // was.
    float position = getScrollPos(axis_), before = std::exchange(oldScrollPos, position);
    if (!sendsEvents) return;
    bool across = isHorizontal();
    // A position that hasn't changed counts as both directions. At 0.9 sideways it therefore asks
    // for entries at the end, and at 0.1 for entries at the start.
    bool onwards = across ? position >= before : position <= before;
    bool backwards = across ? position <= before : position >= before;
    if (onwards && (across ? position > 0.5f : position < 0.5f))
        sendQueryEvent(towardsEnd);
    else if (backwards && (across ? position < 0.2f : position >= 0.8f))
        sendQueryEvent(towardsStart);
    // Here an unchanged position is reported as towards the end.
    if (scrollEvtTime > 0)
        sendDirection(DorvoEventEnum::onScrollEvent, onwards ? towardsEnd : towardsStart, scrollTime, scrollEvtTime);
}

void DorvoScrollContainerBase::sendQueryEvent(Direction direction) {
    // Both directions share queryTime, so a query at one end also holds back one at the other for
    // two seconds.
    sendDirection(DorvoEventEnum::boxQueryNewDataEvent, direction, queryTime, secondsBetweenQueries);
}

void DorvoScrollContainerBase::sendDirection(const char* name, Direction direction, std::optional<double>& lastSent,
                                             double pause) {
    if (lastSent && Clock::realTime() - *lastSent <= pause) return;
    // Noted before the event goes out, so a handler that scrolls can't set off the same event
    // again at once.
    lastSent = Clock::realTime();
    dispatchEvent(create<DorvoEvent>(name, static_cast<std::int32_t>(direction)));
}

// The position from list to list --------------------------------------------------------------------------------------

void DorvoScrollContainerBase::rememberPosition() {
    Vector2 position = view()->normalizedPosition();
    // Positions past either end, as when the content is pulled beyond it, are not remembered, so a
    // new list never starts from one.
    if (std::min(position.x, position.y) >= -hair && std::max(position.x, position.y) <= 1 + hair)
        lastPosition_ = content()->anchoredPosition();
}

void DorvoScrollContainerBase::saveLastScrollPos() {
    forceInit();
    savedPosition_ = lastPosition_;
}

void DorvoScrollContainerBase::setFrontPosSkipNum(std::int32_t lines) {
    forceInit();
    frontSkip_ = static_cast<float>(lines) * static_cast<float>(cellSize_[axis_]);
}

void DorvoScrollContainerBase::recoverLastScrollPos() {
    if (!content()) return;
    Rect window = view()->viewport()->rect();
    // The smaller of the window and the area of the cells is what can be seen; the rest of the
    // content is the distance it can be scrolled.
    Vector2 inView = glm::min(Vector2(window.width, window.height), Vector2(viewLength(0), viewLength(1)));
    Vector2 hidden = Vector2(getContentWidth(), getContentHeight()) - inView;
    // The content moves left to show later columns and up to show later rows, so x counts down and
    // y counts up.
    Vector2 scrolled(-savedPosition_.x, savedPosition_.y), position(0);
    // With 600 hidden, a saved distance of 550 or 600.5 is kept, while 700 falls back to the
    // start. An axis with nothing hidden stays at 0.
    for (int axis : {0, 1})
        if (hidden[axis] > 0 && scrolled[axis] < hidden[axis] + 1)  // at the very end too, however it was rounded
            position[axis] = savedPosition_[axis] + (axis == axis_ ? frontSkip_ : 0);
    // The skip counts for one recovery only, even if the position fell back to the start.
    frontSkip_ = 0;
    content()->setAnchoredPosition(position);
    if (auto loop = as<DorvoScrollRectLoop>(view())) loop->setContentStartPosition(position.x, position.y);
    onScroll(false);
}

// Drags ---------------------------------------------------------------------------------------------------------------

void DorvoScrollContainerBase::onBeginDrag(PointerEventData& event) {
    clearSensitivity();
    if (view()) view()->onBeginDrag(event);
    paging.beginDrag();
}

void DorvoScrollContainerBase::onMoveDrag(PointerEventData& event) {
    checkSensitivity();
    if (view()) view()->onDrag(event);
}

void DorvoScrollContainerBase::onEndDrag(PointerEventData& event) {
    clearSensitivity();
    if (view()) view()->onEndDrag(event);
    // A view that still reports a drag keeps the page's drag open too.
    if (!view() || !view()->isDragging()) paging.endDrag();
}

void DorvoScrollContainerBase::setTargetPos(float position) {
    forceInit();
    paging.targetPos = position;
}

void DorvoScrollContainerBase::putBack(DorvoItemRender& item) {
    // A row or column of -1 means there is no cell to go back to.
    if (item.row == -1 || item.col == -1) return;
    setItemPos(item, item.row, item.col);
    // The old line is passed on while -1 takes its place in lastStartLine. No held line is -1, so
    // holdLinesFrom can't take it for unchanged and fills the cells missed during the drag.
    if (std::exchange(scrolledDuringDrag_, false)) holdLinesFrom(std::exchange(lastStartLine, -1));
    sortByDataID(false);
}

void DorvoScrollContainerBase::describe(ClassOf<DorvoScrollContainerBase>& it) {
    it.extends<DorvoContainerComponent>();
    it.field("viewportRow", &Self::viewportRow, &Self::setViewportRow);
    it.field("viewportCol", &Self::viewportCol, &Self::setViewportCol);
    it.field("itemWidth", &Self::itemWidth, &Self::setItemWidth);
    it.field("itemHeight", &Self::itemHeight, &Self::setItemHeight);
    it.operation("getViewWidth", &Self::getViewWidth);
    it.operation("getViewHeight", &Self::getViewHeight);
    it.operation("getContentWidth", &Self::getContentWidth);
    it.operation("getContentHeight", &Self::getContentHeight);
    it.operation("setItemPos", &Self::setItemPos);

    it.operation("getScrollPosX", +[](Self& self) { return self.getScrollPos(0); });
    it.operation("getScrollPosY", +[](Self& self) { return self.getScrollPos(1); });
    it.operation("setScrollPosX", +[](Self& self, float position) { self.setScrollPos(0, position); });
    it.operation("setScrollPosY", +[](Self& self, float position) { self.setScrollPos(1, position); });
    it.operation("stopMove", &Self::stopMove);
    it.field("_scrollEvtTime", &Self::scrollEvtTime);
    it.property(
        "scrollEvtTime", +[](Self& self) { return self.scrollEvtTime; },
        +[](Self& self, float seconds) {
            self.forceInit();
            self.scrollEvtTime = seconds;
        });

    it.operation("saveLastScrollPos", &Self::saveLastScrollPos);
    it.operation("recoverLastScrollPos", &Self::recoverLastScrollPos);
    it.operation("setFrontPosSkipNum", &Self::setFrontPosSkipNum);
    // The getters read the position last noted by a scroll, while the setters write the one
    // recoverLastScrollPos returns to. saveLastScrollPos overwrites the second with the first.
    it.operation("get_lastScrolPosX", +[](Self& self) { return self.lastPosition_.x; });
    it.operation("get_lastScrolPosY", +[](Self& self) { return self.lastPosition_.y; });
    it.operation("set_saveScrollPosX", +[](Self& self, float x) { self.savedPosition_.x = finite(x, "x"); });
    it.operation("set_saveScrollPosY", +[](Self& self, float y) { self.savedPosition_.y = finite(y, "y"); });

    it.operation("_onBeginDrag", &Self::onBeginDrag);
    it.operation("_onDrag", &Self::onMoveDrag);
    it.operation("_onEndDrag", &Self::onEndDrag);
    // The view on the same object hears these by itself.
    it.operation("OnBeginDrag", +[](Self&, Ref<PointerEventData>) {});
    it.operation("OnEndDrag", +[](Self&, Ref<PointerEventData>) {});
    it.operation("setTargetPos", &Self::setTargetPos);
    describePaging<&PageSnapping::enabled>(it, "_enablePageMove", "enablePageMove");
    describePaging<&PageSnapping::pageNum>(it, "_pageNum", "pageNum");
    describePaging<&PageSnapping::smooting>(it, "smooting");
    describePaging<&PageSnapping::distanceEnd>(it, "distanceEnd");

    // Both are static, so a script that sets them does so for all lists at once.
    it.variable("flag12", &flag12);
    it.variable("isBeforeSetDataBool", &isBeforeSetDataBool);
    it.takeAnyNumber({"setScrollPosX", "setScrollPosY"});
}
DORVO_CLASS(DorvoScrollContainerBase);

}  // namespace dorvo
