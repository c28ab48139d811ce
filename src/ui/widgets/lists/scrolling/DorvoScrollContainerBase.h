#pragma once
#include "ui/Parking.h"
#include "ui/widgets/lists/DorvoContainerComponent.h"
#include "ui/widgets/lists/scrolling/PageSnapping.h"

namespace dorvo {

/// A list of any length in the scroll view on its object. It has items only for the lines in view and one more: those
/// of a line that leaves are moved to the line that comes, and filled again. A line is a row when it scrolls up and
/// down, and a column when it scrolls sideways. All cells have one size, and the content's pivot is its top left
/// corner.
///
/// Its events, with 0 for "towards the end" and 1 for "towards the start": "boxQueryNewDataEvent" when the player nears
/// an end, "onScrollEvent" while it moves. With pages, "onGridPageMoveEndEvent" tells where it came to rest. A new list
/// is shown at the position of the old one.
class DorvoScrollContainerBase : public DorvoContainerComponent {
public:
    static void describe(ClassOf<DorvoScrollContainerBase>& it);

    bool isHorizontal() const { return axis_ == 0; }
    bool isVertical() const { return axis_ == 1; }

    // The cells in view, and their size. A number below 1 is logged and ignored.
    std::int32_t viewportRow() const { return cells_[1]; }
    std::int32_t viewportCol() const { return cells_[0]; }
    std::int32_t itemWidth() const { return cellSize_[0]; }
    std::int32_t itemHeight() const { return cellSize_[1]; }
    void setViewportRow(std::int32_t rows) { setPositive(cells_[1], rows, "viewportRow"); }
    void setViewportCol(std::int32_t columns) { setPositive(cells_[0], columns, "viewportCol"); }
    void setItemWidth(std::int32_t width) { setPositive(cellSize_[0], width, "itemWidth"); }
    void setItemHeight(std::int32_t height) { setPositive(cellSize_[1], height, "itemHeight"); }
    double getViewWidth() { return getViewLength(0); }
    double getViewHeight() { return getViewLength(1); }
    float getContentWidth();
    float getContentHeight();
    /// How far from the left of the content a column begins (axis 0), or a row from its top.
    virtual double lineStart(int axis, std::int32_t line) const { return static_cast<double>(line) * cellSize_[axis]; }
    Ref<SceneObject> getChildContent() override;
    Ref<ScrollRect> getScrollRectComponent() override;
    virtual void setItemPos(DorvoItemRender& item, std::int32_t row, std::int32_t col);

    // The position: 0 is the left or lower end, 1 the right or upper one.
    float getScrollPos(int axis);
    void setScrollPos(int axis, float position);
    void scrollToTop() { setScrollPos(axis_, 1); }
    void scrollToBottom() { setScrollPos(axis_, 0); }
    void stopMove();
    /// Gives the lines in view their items. The view calls it when it has moved.
    virtual void onScroll(bool bNeedSendQueryEvent);

    // The position from list to list.
    void saveLastScrollPos();
    /// At the start when the content no longer reaches so far.
    void recoverLastScrollPos();
    /// The next list has so many more lines at its front.
    void setFrontPosSkipNum(std::int32_t lines);

    // Drags: those of its items, and its own once it has `addDragEvent`. Only these turn pages.
    void onBeginDrag(PointerEventData& event) override;
    void onMoveDrag(PointerEventData& event) override;
    void onEndDrag(PointerEventData& event) override;
    void onItemDragBegin(PointerEventData& event) override { onBeginDrag(event); }
    void onItemDrag(PointerEventData& event) override { onMoveDrag(event); }
    void onItemDragEnd(PointerEventData& event) override { onEndDrag(event); }
    void onItemLifted() override { dragBegin(); }
    void onItemDropped() override { dragEnd(); }
    void putBack(DorvoItemRender& item) override;
    /// Where a page is being pulled to.
    void setTargetPos(float position);

    // It is parked, not deactivated.
    void show(bool isFirst = false) override { parking_.show(*this); }
    void hide() override { parking_.hide(*this); }
    bool isShow() const override { return parking_.isShown(*this); }
    void onCopied(const Component& original) override {
        parking_.follow(static_cast<const DorvoScrollContainerBase&>(original).parking_, *this);
    }

    /// Makes a few of the items that are missing, or turns pages.
    void onUpdate() override;

    PageSnapping paging;       // each new list has a page for every line that can be its first in view
    float scrollEvtTime = -1;  // the least seconds between scroll events; 0 or less sends none

    static inline bool flag12 = true;                // without it the old list stands still while it is replaced:
    static inline bool isBeforeSetDataBool = false;  // no item of any list is filled again

protected:
    /// Axis 0 scrolls sideways.
    explicit DorvoScrollContainerBase(int axis) : axis_(axis) {}
    void myAwake() override;
    std::unique_ptr<DorvoSelectWrapBase> createSelectWarpMode() override;
    void restResize() override;
    void showList() override;
    void onBeforeSetLuaData() override;
    void onSetLuaData() override;

    virtual void initView();
    /// Along its axis.
    virtual double contentLength() const { return static_cast<double>(lineCount()) * cellSize_[axis_]; }
    void setContentBackSize();
    /// Gives all items the size and the place of their cells.
    virtual void initChildRect();
    virtual Vector2 itemPivot() const { return {0, 1}; }

    std::int32_t lineCount() const;
    double viewLength(int axis) const { return static_cast<double>(cells_[axis]) * cellSize_[axis]; }
    /// How much of the content lies before the view.
    double scrolledLength();
    /// The line from which on the items stand when this one is the first in view.
    std::int32_t firstHeldLine(double line) const;
    void holdLinesFrom(std::int32_t first);
    enum Direction { towardsEnd, towardsStart };
    void sendQueryEvent(Direction direction);

    /// None without a scroll view, and after its end.
    Ref<RectTransform> content();
    WidgetPart<ScrollRect> view{this};

private:
    double getViewLength(int axis);
    static void setPositive(std::int32_t& place, std::int32_t value, const char* name);
    std::int32_t lineLength() const { return cells_[1 - axis_]; }
    std::int64_t poolSize() const { return lineLength() * (std::int64_t{cells_[axis_]} + 1); }
    void shape(DorvoItemRender& item);
    void placeInCell(const Item& item);
    Item createItem(std::int32_t dataID);
    bool needLaterCreateRenderItem();
    void beginCreating();
    void createSomeItems();
    void endCreating();
    void onViewMoved(const Value&);
    void rememberPosition();
    void reportScroll(bool sendsEvents);
    void sendDirection(const char* name, Direction direction, std::optional<double>& lastSent, double pause);

    const int axis_;
    std::int32_t cells_[2] = {1, 1}, cellSize_[2] = {1, 1};  // across, down
    Parking parking_{true};
    std::optional<std::int32_t> nextToCreate_;  // the entry that gets the next new item, while they are being made
    std::int32_t lastStartLine = 0;
    bool scrolledDuringDrag_ = false;  // so it is one item short until the drop

    bool bCanSendQueryEvent = false;  // once it has shown a list
    float oldScrollPos = -1;
    std::optional<double> queryTime, scrollTime;  // when those events were sent last
    Vector2 lastPosition_{0}, savedPosition_{0};  // of the content
    float frontSkip_ = 0;
};

}  // namespace dorvo
