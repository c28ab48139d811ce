/*
 * Drives the scrolling lists, which show many entries through a few reused items, by touch, by
 * script and by setting the content's position. Most tests call make and fill from ListTest,
 * change something, let frames pass and then ask showsRightEntries whether each cell in view has
 * its entry. Expected numbers follow from cells of 100 by 80 and from one spare line of items
 * beyond the view. Several tests also end or refill a list in the middle of a drag or event, where
 * the list must neither log errors nor leave anything behind.
 */
#include "ListTest.h"
#include "config/DorvoCore.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Texture2D.h"
#include "engine/drawing/renderers/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasRenderer.h"
#include "engine/ui/Image.h"
#include "engine/ui/events/EventSystem.h"
#include "engine/ui/events/GraphicRaycaster.h"
#include "resources/ResManager.h"
#include "scene/LayerEnum.h"
#include "support/Errors.h"
#include "support/Frames.h"
#include "ui/DorvoUIRoot.h"
#include "ui/widgets/lists/scrolling/DorvoGridHScroll.h"
#include "ui/widgets/lists/scrolling/DorvoHBoxExtendScroll.h"
#include "ui/widgets/lists/scrolling/DorvoHBoxScaleScroll.h"
#include "ui/widgets/lists/scrolling/DorvoScrollRectLoop.h"
#include "ui/widgets/lists/scrolling/DorvoTableScroll.h"
#include "ui/widgets/lists/scrolling/DorvoVBoxScroll.h"

namespace dorvo {
namespace {

using ScrollingListTest = testing::ListTest;

TEST_F(ScrollingListTest, LongListsShowEveryEntryInItsPlaceWithAFewItems) {
    struct Case {
        std::function<void()> make;
        std::int32_t entries, items, axis;
    };
    // The item counts are the lines in view plus one, times the cells in a line: (5 + 1) * 1, (5 +
    // 1) * 3 and (4 + 1) * 3.
    for (const Case& one : {Case{[&] { make<DorvoVBoxScroll>(1, 5); }, 10000, 6, 1},
                            Case{[&] { make<DorvoGridScroll>(3, 5); }, 5000, 18, 1},
                            Case{[&] { make<DorvoGridHScroll>(4, 3); }, 5000, 15, 0}}) {
        one.make();
        fill(one.entries);
        // Mixes jumps from end to end with short steps. Of 10000 rows, 0.0002 is about two rows,
        // so items can be reused partly, while 0.0007 is about seven, more than the six items
        // there are.
        for (float position : {0.0f, 1.0f, 0.0f, 0.0003f, 0.37f, 0.3702f, 0.3695f, 0.9996f, 1.0f, 0.5f}) {
            list->setScrollPos(one.axis, position);
            frames(1);
            ASSERT_TRUE(showsRightEntries()) << one.entries << " at " << position;
        }
        Vector2 before = content->anchoredPosition();
        // The finger travels 85 left and 220 up, so the distances asked for below, 100 and 300,
        // are reached only if the list runs on after the release.
        drag({90, 110}, {5, 330}, 3);
        release({5, 330});
        for (int frame = 0; frame < 20; ++frame, frames(1)) ASSERT_TRUE(showsRightEntries()) << "flung";
        EXPECT_GT(glm::distance(before, content->anchoredPosition()), one.axis == 0 ? 100 : 300);
        EXPECT_EQ(content->childCount(), one.items);
        EXPECT_EQ(heard(), "") << "a drag is no click";
        list->Dispose();
        frames(1);
    }
}

TEST_F(ScrollingListTest, ItemsAreMadeAFewAFrameAndOnlyTheLineThatComesIsFilled) {
    make<DorvoGridScroll>(2, 3);
    lua("listen(list, 'onCompleteEvent')");
    list->setDataProviderLua(1, 100);
    // The template may take some frames to arrive, so this waits for the first items instead of a
    // fixed number of frames.
    for (int frame = 0; frame < 10 && content->childCount() == 0; ++frame) frames(1);
    // Two columns by 3 + 1 lines make eight items: five in the first frame, three in the next.
    // Until the list is complete, the view can't be scrolled vertically.
    EXPECT_EQ(content->childCount(), 5);
    EXPECT_FALSE(view->vertical);
    frames(1);
    EXPECT_EQ(heard(), "onCompleteEventnil ");
    EXPECT_EQ(filled(), "8");
    EXPECT_TRUE(view->vertical && !view->horizontal);

    // One unit more than a row puts row 0 out of view, and its two items become entries 8 and 9 of
    // row 4. The other six mustn't be filled again.
    content->setAnchoredPosition({0, cellHeight + 1});
    frames(1);
    EXPECT_EQ(filled(), "2");
    EXPECT_EQ(list->findItemByDataID(9)->sceneObject().name(), "DorvoItemRender|9");
    // Entry 0 has no item any more, so there is nothing to refresh and the call returns false.
    EXPECT_EQ(lua("return tostring(list:refreshByIndex(0)) .. tostring(list:refreshByIndex(4))"), "falsetrue");
    // The list's top is at y 340, so the click is 40 + 81 = 121 down the content: row 1, second
    // column, entry 3.
    click({150, 300});
    EXPECT_EQ(heard(), "reflash4 click3 ");
}

TEST_F(ScrollingListTest, ANewListKeepsThePositionWhereItReachesSoFar) {
    make<DorvoVBoxScroll>(1, 3);
    // A fill with an entry beyond the new length raises an error, so old indices can't slip
    // through unnoticed.
    lua("onFill = function(item, entry) assert(entry < length) end");
    struct Case {
        float scrolled;
        std::int32_t entries, skipped;
        float expected;
    };
    // Skipping two new entries in front moves the offset by 2 * 80, from 500 to 660, and keeps the
    // same rows in view. Twenty entries can scroll to 20 * 80 - 240 = 1360, which is just kept.
    // Eight reach 400 at most, so 1000 no longer fits and the list starts at the top, not at its
    // new end.
    for (Case one : {Case{500, 40, 0, 500},
                     {500, 40, 2, 660},
                     {1360, 20, 0, 1360},
                     {1000, 8, 0, 0},
                     {900, 1, 0, 0},
                     {900, 0, 0, 0}}) {
        give("length", 20);
        fill(20);
        content->setAnchoredPosition({0, one.scrolled});
        frames(1);
        // Set before the new provider, so that the limit already holds for whatever is filled
        // during the change.
        give("length", one.entries);
        list->setFrontPosSkipNum(one.skipped);
        fill(one.entries, 2);
        EXPECT_EQ(content->anchoredPosition().y, one.expected) << one.scrolled << " with " << one.entries;
        EXPECT_TRUE(showsRightEntries());
    }
}

TEST_F(ScrollingListTest, ALoopViewDragsOnFromWhereAGrownListWasPut) {
    make<DorvoVBoxScroll, DorvoScrollRectLoop>(1, 5);
    fill(30);
    drag({50, 120}, {50, 320});
    float before = content->anchoredPosition().y;
    // The finger is still down while ten entries are put in front. The next move of 10 must add to
    // the shifted offset; a view that went on from the offset at the start of the drag would jump
    // back by 800.
    list->setFrontPosSkipNum(10);
    list->setDataProviderLua(2, 40);
    moveTo({50, 330});
    EXPECT_NEAR(content->anchoredPosition().y, before + 10 * cellHeight + 10, 0.1);
}

TEST_F(ScrollingListTest, NearingAnEndAsksForMoreOnceInTwoSeconds) {
    make<DorvoVBoxScroll>(1, 3);
    fill(100);
    // 61 frames are just over two seconds, enough for a request made during filling to stop
    // blocking the next one.
    frames(61);
    lua("listen(list, 'boxQueryNewDataEvent')");
    // Position 1 is the start of the list and 0 its end. The event's value tells which end was
    // neared, 0 or 1.
    auto scrollTo = [&](float position) { return list->setScrollPos(1, position), frames(1), heard(); };
    EXPECT_EQ(scrollTo(0.6f), "");
    EXPECT_EQ(scrollTo(0.4f), "boxQueryNewDataEvent0 ");
    EXPECT_EQ(scrollTo(0.3f), "");
    frames(61);
    // The two seconds are over, but moving from 0.3 to 0.35 leads away from the end, so nothing is
    // asked for.
    EXPECT_EQ(scrollTo(0.35f), "") << "away from the end";
    lua("listen(list, 'onScrollEvent'); list.scrollEvtTime = 0.5");
    // onScrollEvent carries the direction, not the half of the list: it gives 1 for moving towards
    // the start and 0 on the way from 0.7 down to 0.6. The step to 0.7 comes within the half
    // second set by scrollEvtTime and stays silent; 16 frames are just over it.
    EXPECT_EQ(scrollTo(0.9f), "boxQueryNewDataEvent1 onScrollEvent1 ");
    EXPECT_EQ(scrollTo(0.7f), "");
    frames(16);
    EXPECT_EQ(scrollTo(0.6f), "onScrollEvent0 ");
}

TEST_F(ScrollingListTest, ASelectedEntryIsScrolledIntoViewAndMarked) {
    make<DorvoVBoxScroll>(1, 3);
    fill(20);
    lua("listen(list, 'onChangeEvent')");
    struct Case {
        std::int32_t index;
        float scrolled;
        const char* heard;
    };
    // The view is 240 high. Entry 9 ends at 800, so scrolling stops at 560 with it as the last
    // row; entry 8 is then in view already and nothing moves. Entry 2 lies above and is brought to
    // the top at 160. Index 20 is out of range and ignored, while -1 clears the selection and is
    // reported.
    for (Case one : {Case{9, 560, "setSelected9 onChangeEvent9 "},
                     {8, 560, "setSelected8 onChangeEvent8 "},
                     {2, 160, "setSelected2 onChangeEvent2 "},
                     {20, 160, ""},
                     {-1, 160, "onChangeEvent-1 "}}) {
        list->setSelectedIndex(one.index);
        EXPECT_NEAR(content->anchoredPosition().y, one.scrolled, 0.1) << one.index;
        EXPECT_EQ(heard(), one.heard);
    }
}

TEST_F(ScrollingListTest, APagedListComesToRestOnTheNearestPage) {
    make<DorvoHBoxScroll>(3, 1)->paging.enabled = true;
    fill(5);
    // Pages advance by one cell: five entries with three in view can rest at 5 - 3 + 1 = 3 places.
    EXPECT_EQ(lua("listen(list, 'onGridPageMoveEndEvent'); return list.pageNum"), "3");
    drag({250, 140}, {170, 140}, 8);
    // The finger rests before letting go, so the distance dragged decides and not its speed. 80 of
    // 100 units is nearer to page 1, which is 100 of the 200 units that can be scrolled.
    frames(20);
    release({170, 140});
    frames(40);
    EXPECT_EQ(heard(), "onGridPageMoveEndEvent1 ");
    EXPECT_NEAR(list->getScrollPos(0), 0.5, 0.001);
}

TEST_F(ScrollingListTest, ADraggedItemFollowsTheFingerAndGoesBack) {
    make<DorvoVBoxScroll>(1, 3)->dragItemEnable = true;
    fill(20);
    Ref<DorvoItemRender> item = list->findItemByDataID(1);
    drag({50, 220}, {400, 600});
    EXPECT_TRUE(list->isDraging());
    EXPECT_EQ(item->transform().parent(), DorvoUIRoot::Instance()->getTransform());
    // The UI root has its origin at (320, 568) on the screen. The item's upper left corner goes to
    // the finger, whichever point of it was gripped.
    EXPECT_LT(glm::distance(Vector2(item->getLocalPosition()), Vector2(400 - 320, 600 - 568)), 1);
    list->setDataProviderLua(2, 10);  // waits for the drop
    release({400, 600});
    frames(1);
    EXPECT_EQ(list->entryCount(), 10);
    EXPECT_TRUE(showsRightEntries());

    item = list->findItemByDataID(1);
    drag({50, 220}, {400, 600});
    // The lifted item hangs under the UI root and not under the list, so the list has to destroy
    // it separately.
    list->Dispose();
    frames(1);
    EXPECT_FALSE(item) << "it would stay on the screen";
}

TEST_F(ScrollingListTest, ADraggedItemIsSeenInFrontOfAllWindowsWithWhatIsOnItAndHidesNoneFromThePointer) {
    make<DorvoVBoxScroll>(1, 3)->dragItemEnable = true;
    fill(20);
    auto paint = [](const Ref<SceneObject>& box, Color color, std::int32_t order = 0) {
        // Order 0 leaves the object on the canvas it lies in; any other order gives it a canvas of
        // its own.
        box->get<Image>()->setColor(color);
        if (order == 0) return;
        box->add<Canvas>()->setOverridesSorting(true);
        box->get<Canvas>()->setSortingOrder(order);
    };
    // The list draws at 100, the badge at 101 and the glow at 102. Lifting has to raise all three
    // above the dialog at 990 while keeping their order among themselves, and still stay below the
    // edge at 999.
    list->sceneObject().add<Canvas>()->setOverridesSorting(true);
    list->sceneObject().get<Canvas>()->setSortingOrder(100);
    Ref<SceneObject> row = box("row", {0, 0, 100, 80}, list->findItemByDataID(1)->owner());
    paint(row, {1, 0, 0, 1});
    paint(box("badge", {20, 20, 20, 20}, row), {0, 1, 0, 1}, 101);
    Ref<SceneObject> glow = SceneObject::makeRect("glow", row->rectTransform());
    glow->setLayer(LayerEnum::ui);
    // A picture of 100 pixels is one unit wide as a sprite, so the scale makes it 20 wide in the
    // middle of the row.
    glow->transform().setLocalScale(Vector3(20));
    glow->add<SpriteRenderer>()->setSprite(create<Sprite>(create<Texture2D>(Picture(100, 100, {0, 0, 255}))));
    glow->get<SpriteRenderer>()->setSortingOrder(102);
    Ref<SceneObject> dialog = box("dialog", {300, 400, 300, 300}), edge = box("edge", {470, 400, 20, 300});
    dialog->add<GraphicRaycaster>();
    paint(dialog, {1, 1, 0, 1}, 990), paint(edge, {0, 0, 0, 1}, 999);

    frames(1);
    const Picture before = Screen::picture();
    // The second round shows that the drop restored the sorting orders: lifting starts from the
    // same state and has to give the same picture.
    for (int time = 0; time < 2; ++time) {
        drag({50, 220}, {400, 600});
        // The lifted row covers x 400 to 500 and y 520 to 600. The points hit, in turn, the row
        // itself, the badge, the glow, the edge in front of it and the dialog just beside it.
        for (auto [x, y, color] : {std::tuple(405, 525, Color32(255, 0, 0)),
                                   {430, 550, {0, 255, 0}},
                                   {450, 560, {0, 0, 255}},
                                   {480, 525, {0, 0, 0}},
                                   {395, 525, {255, 255, 0}}})
            EXPECT_EQ(Screen::picture().at(x, y), color) << x;
        // The row is drawn on top at this point, yet the pointer must reach the dialog beneath, so
        // that it can serve as a drop target.
        EXPECT_EQ(EventSystem::objectAt({405, 525}), dialog);
        release({400, 600});
        frames(2);
        EXPECT_TRUE(Screen::picture().pixels == before.pixels);
    }
    drag({50, 220}, {400, 600});
    const Ref<SceneObject> item = row->transform().parent()->owner();
    // Inactive at the release and then active again, the item must not keep a canvas at 998, the
    // order used while it was lifted.
    item->setActive(false);
    release({400, 600});
    item->setActive(true);
    for (const Canvas::Shown& shown : Canvas::shown()) EXPECT_NE(shown.ground->rank.order, 998);
}

TEST_F(ScrollingListTest, AListThatScrolledUnderADraggedItemHasNoHoleAfterTheDrop) {
    make<DorvoVBoxScroll>(1, 3)->dragItemEnable = true;
    fill(20);
    drag({50, 220}, {400, 600});
    // The lifted item is one of just four, and rows 10 to 13 need all of them. It has to take its
    // new row as soon as it is dropped, since no frame passes before the check.
    content->setAnchoredPosition({0, 10.5f * cellHeight});
    frames(1);
    release({400, 600});
    EXPECT_TRUE(showsRightEntries());
}

TEST_F(ScrollingListTest, ADraggedItemThatIsDeactivatedIsDropped) {
    make<DorvoVBoxScroll>(1, 3)->dragItemEnable = true;
    fill(20);
    drag({50, 220}, {400, 600});
    list->findItemByDataID(1)->forceHide();
    release({400, 600});
    // A list with an item in the air holds back new data until the drop. If hiding the item left
    // it counted as lifted, these ten entries would never be taken.
    fill(10, 2);
    EXPECT_EQ(list->entryCount(), 10);
    EXPECT_TRUE(showsRightEntries());
}

TEST_F(ScrollingListTest, ADragOutlivesTheItemOnWhichItBegan) {
    for (std::string action : {"Dispose", "forceHide"}) {
        SCOPED_TRACE(action);
        make<DorvoHBoxScroll>(3, 1)->paging.enabled = true;
        fill(9);
        lua("listen(list, 'onGridPageMoveEndEvent')");
        // The press at x 250 lands on item 2, which is then removed or hidden with the finger
        // still on it.
        drag({250, 140}, {200, 140});
        const float before = content->anchoredPosition().x;
        lua("list:findItemByDataID(2):" + action + "()");
        for (float x : {180, 160}) moveTo({x, 140});
        // From x 200 to 160 the content must follow by 40 although the pressed item no longer
        // takes part.
        EXPECT_NEAR(content->anchoredPosition().x, before - 40, 0.1);
        frames(20);
        release({160, 140});
        frames(40);
        // The whole drag is 90 units, so the list settles on the page at 100.
        EXPECT_NEAR(content->anchoredPosition().x, -cellWidth, 0.1);
        EXPECT_EQ(heard(), "onGridPageMoveEndEvent1 ");
        list->Dispose();
        frames(1);
    }
}

TEST_F(ScrollingListTest, AnItemThatWasDisposedOfIsReplacedWhenTheListMovesOn) {
    make<DorvoVBoxScroll>(1, 3);
    fill(20);
    list->findItemByDataID(1)->Dispose();
    // Scrolling by more than the four items covers gives every one of them a new row, which is
    // when the disposed one has to be made anew. The count stays at 3 + 1.
    content->setAnchoredPosition({0, 5.5f * cellHeight});
    frames(1);
    EXPECT_TRUE(showsRightEntries());
    EXPECT_EQ(content->childCount(), 4);
}

TEST_F(ScrollingListTest, AnItemThatSlidesInAsItIsFilledNeverShowsInItsCellFirst) {
    make<DorvoVBoxScroll>(1, 3);
    fill(20);
    // Set after filling, so only items reused later slide in. At 1.5 rows the item of row 0
    // becomes row 4; by the end of that frame it must already stand at its starting place on the
    // left.
    lua("onFill = function(item) item:playTweenAnim1(640) end");
    content->setAnchoredPosition({0, 1.5f * cellHeight});
    frames(1);
    EXPECT_LT(list->findItemByDataID(4)->getLocalPosition().x, -500);
    frames(15);
    EXPECT_TRUE(showsRightEntries());
}

TEST_F(ScrollingListTest, TheTutorialKeepsAListAtItsStart) {
    make<DorvoVBoxScroll>(1, 3);
    fill(20);
    DorvoCore::s_bFreshmanHelp = true;
    // A drag as long as this would move the list nearly five rows if it weren't held.
    drag({50, 110}, {50, 500});
    EXPECT_EQ(content->anchoredPosition(), Vector2(0));
    EXPECT_TRUE(showsRightEntries());
}

TEST_F(ScrollingListTest, WithoutFlag12TheOldListIsNotFilledAgainBeforeANewOne) {
    make<DorvoVBoxScroll>(1, 3);
    fill(20);
    content->setAnchoredPosition({0, 10 * cellHeight});
    frames(1);
    // There are four items, so the difference between 12 and 8 is one pass over all of them: the
    // old list being filled again.
    for (auto [flag, fills] : {std::pair{true, "12"}, {false, "8"}}) {
        DorvoScrollContainerBase::flag12 = flag;
        // Discards the fills counted so far, so the number read below belongs to this refill
        // alone.
        filled();
        fill(20, 2);
        EXPECT_EQ(filled(), fills);
        EXPECT_TRUE(showsRightEntries());
    }
}

TEST_F(ScrollingListTest, ItemsThatComeInEndInTheirCells) {
    make<DorvoVBoxScroll>(1, 3);
    fill(50);
    lua("a, b = list:findItemByDataID(0), list:findItemByDataID(1); a:playTweenAnim1(640); b:readyPlayTweenAnim2()");
    EXPECT_LT(list->findItemByDataID(0)->getLocalPosition().x, -500);
    EXPECT_EQ(lua("local hidden = not b:isShow(); b:playTweenAnim2(); return hidden and b:isShow()"), "True");
    // The cell of entry 1 is at -80, so this item starts more than 30 below it. It stayed hidden
    // from readyPlayTweenAnim2 until the animation began.
    EXPECT_LT(list->findItemByDataID(1)->getLocalPosition().y, -cellHeight - 30);
    // The items are given new rows while their animations run. They have to end in the new cells
    // and not in those where they set out.
    list->scrollToBottom();
    frames(15);
    lua("a:playTweenAnim1(640)");
    EXPECT_TRUE(showsRightEntries());
}

TEST_F(ScrollingListTest, AHiddenListIsNotHitAndComesBack) {
    make<DorvoVBoxScroll>(1, 3);
    fill(5);
    // Hiding doesn't add up: after two calls a single show() is enough.
    lua("list:hide(); list:hide()");
    click({50, 300});
    EXPECT_EQ(heard(), "");
    lua("list:show()");
    click({50, 300});
    EXPECT_EQ(heard(), "click0 ");
}

TEST_F(ScrollingListTest, WithFlag1WhatWasHiddenByItsAlphaComesBack) {
    // Set before the list is made, so that all its items are hidden by this way from the start.
    DorvoComponent::flag1 = true;
    make<DorvoVBoxScroll>(1, 3);
    auto opaque = [&] {
        std::string entries;
        for (const Ref<DorvoItemRender>& item : content->sceneObject().getBelow<DorvoItemRender>())
            if (item->isShow() && item->sceneObject().getBelow<CanvasRenderer>().at(0)->alpha() > 0)
                entries += std::to_string(item->dataID);
        return entries;
    };
    fill(9);
    // Four items remain from the nine entries, so two of them become transparent. Item 2 has to
    // turn opaque again for the third entry further down, also after the whole list was hidden in
    // between.
    fill(2);
    EXPECT_EQ(opaque(), "01");
    list->hide();
    EXPECT_EQ(opaque(), "");
    list->show();
    fill(3);
    EXPECT_EQ(opaque(), "012");
}

TEST_F(ScrollingListTest, ScriptsMayEndOrRefillAListInsideAllThatItCalls) {
    for (std::string action :
         {"list:Dispose()", "SceneObject.Destroy(list.sceneObject)", "list:setDataProviderLua(7, 3)",
          "list:setDataProviderLua(7, 500)", "list:scrollToTop()"}) {
        for (std::string moment :
             {"first", "later", "onCompleteEvent", "boxQueryNewDataEvent", "onScrollEvent", "onChangeEvent"}) {
            SCOPED_TRACE(action + " in " + moment);
            make<DorvoGridScroll>(2, 2)->scrollEvtTime = 0.01f;
            give("moment", moment);
            // `done` keeps the action from running again inside itself, as a refill calls onFill
            // once more. Only "first" and "later" have an entry number in the table; for the event
            // names the lookup gives nil, which equals no entry, and the listener acts instead.
            lua("done = false; local function act() if not done then done = true; " + action + R"( end end
                onFill = function(item, entry) if entry == ({first = 2, later = 98})[moment] then act() end end
                list:addEventListener(moment, act))");
            list->setDataProviderLua(1, 100);
            frames(5);
            // These steps bring about each moment in turn: the frames before give the first fill
            // and completion, this gives entry 98, the scroll and the request for more, and the
            // selection gives the change. If the list has ended earlier, the calls that follow
            // must do nothing and log nothing.
            lua("list:scrollToBottom()");
            frames(1);
            lua("list.selectedIndex = 1");
            frames(4);
            EXPECT_EQ(lua("return done"), "True");
            EXPECT_TRUE(!list || showsRightEntries());
            if (list) list->Dispose();
            frames(1);
            ASSERT_EQ(errors, "");
        }
    }
}

TEST_F(ScrollingListTest, ScriptsMayEndOrRefillAListUnderTheFinger) {
    for (std::string action : {"list:Dispose()", "list:setDataProviderLua(7, 1)", "item:Dispose()"}) {
        for (std::string event : {"onDragStart", "onDragDropMove", "onDragDropRelease", "onGridPageMoveEndEvent"}) {
            for (bool lifts : {false, true}) {
                // A lifted item moves alone and turns no page, so that event wouldn't come.
                if (lifts && event == "onGridPageMoveEndEvent") continue;
                SCOPED_TRACE(action + " in " + event + (lifts ? " of a lifted item" : ""));
                make<DorvoHBoxScroll>(3, 1)->paging.enabled = true;
                list->dragItemEnable = lifts;
                fill(9);
                give("event", event);
                // The same action listens on the item and on the list, because events may come
                // from either.
                lua("done, item = false, list:findItemByDataID(2); local function act() done = true; " + action +
                    " end item:addEventListener(event, act); list:addEventListener(event, act)");
                frames(1);
                drag({250, 140}, {200, 140});
                frames(5);
                release({200, 140});
                frames(15);
                EXPECT_EQ(lua("return done"), "True");
                EXPECT_FALSE(list && list->isDraging());
                // A disposed item leaves its cell empty until the list scrolls on, so that case is
                // left out of the check of entries.
                EXPECT_TRUE(!list || action == "item:Dispose()" || showsRightEntries());
                if (list) list->Dispose();
                frames(1);
                ASSERT_EQ(errors, "");
            }
        }
    }
}

TEST_F(ScrollingListTest, ListsOfAWindowShareTheirTemplateUntilTheLastHasEnded) {
    ResManager::registerScene("shop");
    auto templates = [] { return DorvoUIRoot::delUIobj->transform().childCount(); };
    std::int32_t before = templates();
    std::vector<Ref<DorvoScrollContainerBase>> lists;
    for (std::int32_t pid : {4, 5}) {
        lists.push_back(make<DorvoVBoxScroll>(1, 3));
        list->bindPop = "shop";
        // Spelled with a double slash and a tab, yet the path has to lead to the same template; a
        // second one would make the count before + 2.
        if (pid == 5) list->s_createItemRenderer = "component//list/\titemRenderer";
        list->setDataProviderLua(pid, 10);
    }
    settle();
    EXPECT_TRUE(showsRightEntries());
    // The count is read before each list ends, so the template has to survive the first Dispose
    // and go with the second.
    for (const auto& one : lists) {
        EXPECT_EQ(templates(), before + 1);
        one->Dispose();
        frames(1);
    }
    EXPECT_EQ(templates(), before);
    // Each list gave up its data when it ended: pid 4 first, then pid 5.
    EXPECT_EQ(lua("return dropped"), "45");
}

TEST_F(ScrollingListTest, MistakesAreLoggedAndTheNextListWorks) {
    testing::expectErrors();
    make<DorvoVBoxScroll>(1, 3);
    // Takes the log as it looks at it, so each mistake has to produce its own message.
    auto logs = [&](const char* words) { return std::exchange(errors, "").find(words) != std::string::npos; };
    lua("list.viewportRow = 0");
    EXPECT_TRUE(logs("viewportRow must be at least 1"));
    list->s_createItemRenderer = "";
    fill(10);
    EXPECT_TRUE(logs("s_createItemRenderer is empty"));
    list->s_createItemRenderer = "component/list/missing";
    fill(10);
    EXPECT_TRUE(logs("can't be loaded"));
    list->s_createItemRenderer = "component/list/itemRenderer";
    // The error strikes in the middle of a fill; entries 2 and 3 must still be filled after it.
    lua("onFill = function(item, entry) assert(entry ~= 1, 'a bad row') end");
    fill(10);
    EXPECT_TRUE(logs("a bad row"));
    // Four items are 3 + 1 lines, so the refused viewportRow of 0 left the old value of 3 in
    // force.
    EXPECT_EQ(list->items().size(), 4u);
    EXPECT_TRUE(showsRightEntries());
}

TEST_F(ScrollingListTest, ATableMakesRoomForItsOpenRowAndClosesItWithoutAJump) {
    Ref<DorvoTableScroll> table = make<DorvoTableScroll>(1, 5);
    Ref<SceneObject> info = box("info", {0, 0, 100, 120}, table->owner());
    table->InfoArr = {info->rectTransform()};
    fill(40);
    // Distance down from the top of the content, with the sign turned round to be positive.
    auto topOf = [&](std::int32_t row) { return -table->findItemByDataID(row)->getLocalPosition().y; };
    table->setInfo(3, 120, 0);
    // The content has room for one row more than there are entries, plus the open panel. Rows
    // after the open one move down by the panel's 120.
    EXPECT_EQ(table->getContentHeight(), 41 * 80 + 120);
    EXPECT_TRUE(info->isActive() && info->transform().parent() == table->findItemByDataID(3)->getTransform());
    EXPECT_EQ(topOf(3), 240);
    EXPECT_EQ(topOf(4), 320 + 120);

    drag({50, 110}, {50, 510}, 10);
    EXPECT_EQ(topOf(8), 640 + 120) << "it has scrolled in below the open row";
    // With 400 scrolled, the panel from 320 to 440 is still partly in view. The next move takes
    // the offset to 500 and the panel out of view, so it may close.
    float onScreen = topOf(6) - content->anchoredPosition().y;
    moveTo({50, 610});
    moveTo({50, 611});
    EXPECT_EQ(table->addHeight, 0);
    EXPECT_FALSE(info->isActive());
    // Closing pulls the rows below up by 120, and the content must shift by as much. Row 6 then
    // moves on the screen by the finger's 101 alone.
    EXPECT_NEAR(topOf(6) - content->anchoredPosition().y, onScreen - 101, 0.1);
    EXPECT_TRUE(showsRightEntries());
    release({50, 611});

    table->showSelectInfo(20, 200);
    frames(1);
    EXPECT_NEAR(content->anchoredPosition().y, 1600, 0.1);
    EXPECT_TRUE(info->isActive() && info->transform().parent() == table->findItemByDataID(20)->getTransform());
    table->setSelectedIndex(23);
    // Row 23 begins at 23 * 80 + 200 = 2040. To be the last of five rows in view it stands 320
    // below the top, with the panel's height counted in.
    EXPECT_NEAR(topOf(23) - content->anchoredPosition().y, 4 * cellHeight, 0.1) << "below the band, and all in view";
    // There is one panel, at index 0, so index 2 is refused and row 20 stays open.
    table->setInfo(21, 50, 2);
    EXPECT_NE(std::exchange(errors, ""), "");
    EXPECT_EQ(table->selectRow, 20);
    fill(30);
    EXPECT_FALSE(info->isActive());
    EXPECT_TRUE(showsRightEntries());
}

TEST_F(ScrollingListTest, CarouselsStyleTheirItemsByTheirDistanceFromTheMiddle) {
    auto scaleOf = [&](std::int32_t entry) { return list->findItemByDataID(entry)->getScale().x; };
    make<DorvoHBoxScaleScroll>(5, 1)->rectTransform()->setPivot(Vector2(0.5f));
    fill(20);
    content->setAnchoredPosition({-300, 0});
    frames(1);
    // With 300 scrolled, the view's middle is at 550, the middle of entry 5. The scale falls from
    // 1.5 by 0.25 over one cell and rests at 1 from two cells on.
    for (auto [entry, scale] : {std::pair{5, 1.5f}, {4, 1.25f}, {6, 1.25f}, {3, 1}, {8, 1}})
        EXPECT_NEAR(scaleOf(entry), scale, 0.001) << entry;
    // The last of 5 + 1 siblings is drawn over the others, so the largest item overlaps its
    // neighbours.
    EXPECT_EQ(list->findItemByDataID(5)->transform().siblingIndex(), 5) << "on top";

    Ref<DorvoHBoxExtendScroll> dipping = make<DorvoHBoxExtendScroll>(5, 1);
    dipping->rectTransform()->setPivot(Vector2(0.5f));
    dipping->scaleVuale = 0.6f, dipping->posY = 30;
    fill(20);
    // Unscrolled, the middle falls on entry 2. It keeps full size and sits posY lower than the
    // row's middle line at -40; one cell away the drop is gone and the scale is halfway to
    // scaleVuale, which is the lower limit.
    for (auto [entry, scale, y] : {std::tuple{2, 1.0f, -70}, {1, 0.8f, -40}, {5, 0.6f, -40}}) {
        EXPECT_NEAR(scaleOf(entry), scale, 0.001) << entry;
        EXPECT_NEAR(list->findItemByDataID(entry)->getLocalPosition().y, y, 0.001) << entry;
    }
}

TEST_F(ScrollingListTest, ATemplateMayComeInTheBackgroundAndARegionNeedsNoCopyOfIt) {
    DorvoContainerComponent::loadItemRendererAsync = true;
    lua("DorvoLuaIO.setResV('cn/')");
    make<DorvoVBoxScroll>(1, 3);
    // Two providers arrive before the template does. The later one counts: 50 entries fill all 3 +
    // 1 items, which two entries couldn't.
    list->setDataProviderLua(1, 2);
    list->setDataProviderLua(2, 50);  // while it is on its way
    ASSERT_TRUE(testing::framesUntil([&] { return content->childCount() == 4; }, 30));
    settle();
    EXPECT_TRUE(showsRightEntries());
}

}  // namespace
}  // namespace dorvo
