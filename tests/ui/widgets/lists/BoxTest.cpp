/*
 * Checks lists whose items already lie in the scene: grids, tab bars, menus, accordions and
 * pagers, and also a dragged item under a test root and objects kept by key. Most tests build a
 * box with makeBox, which also hands it to the scripts as `list`, then change it from C++ or Lua,
 * let frames pass and read back what the script side counted or noted. Screen y grows upwards, so
 * the first row of such a box lies between y 400 and 500. Whether children are added before or
 * after the box's first use matters, so the order of makeBox, settle and addChildren is part of
 * what is tested.
 */
#include "ListTest.h"
#include "diagnostics/trials/DorvoTest_gui.h"
#include "engine/drawing/Material.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/layout/ContentSizeFitter.h"
#include "engine/ui/layout/GridLayoutGroup.h"
#include "engine/ui/layout/LayoutElement.h"
#include "ui/widgets/DorvoButton.h"
#include "ui/widgets/lists/DorvoContainerCompItem.h"
#include "ui/widgets/lists/PageView.h"
#include "ui/widgets/lists/boxes/DorvoAccordion.h"
#include "ui/widgets/lists/boxes/DorvoAccordionCell.h"
#include "ui/widgets/lists/boxes/DorvoGrid.h"
#include "ui/widgets/lists/boxes/DorvoHTabbar.h"
#include "ui/widgets/lists/boxes/DorvoMenu.h"

namespace dorvo {
namespace {

class BoxTest : public testing::ListTest {
protected:
    /// With children of 100 by 100, from its top left corner at (0, 500).
    template <class T>
    Ref<T> makeBox(int children, int shown = 0) {
        Ref<SceneObject> object = box("box", {0, 100, 400, 400});
        object->add<GridLayoutGroup>();
        Ref<T> made = object->add<T>();
        // A `shown` above 0 lets the box show that many entries without a data provider, as the
        // menu and tab tests do. With 0 the test has to supply entries itself, if it needs them.
        made->initShowAllItem = shown > 0, made->initShowDataNum = shown;
        made->s_createItemRenderer = "component/list/itemRenderer";
        addChildren(object, children);
        give("list", made);
        return made;
    }
    void addChildren(const Ref<SceneObject>& object, int count) {
        for (int i = 0; i < count; ++i) {
            Ref<SceneObject> child = box("child", {0, 0, 100, 100}, object);
            child->add<Button>();
            labels.push_back(SceneObject::makeRect("Label", child->rectTransform())->add<Text>());
        }
    }

    // Labels are appended in the order in which children are made, across all boxes of a test.
    // labels[i] is therefore the label of child i only while the test fills a single box.
    std::vector<Ref<Text>> labels;
};

TEST_F(BoxTest, TheFirstListIsFilledFiveAFrameAndLaterOnesAtOnce) {
    Ref<DorvoGrid> grid = makeBox<DorvoGrid>(0);
    grid->itemRendererClassLua = "Row";
    // An empty provider makes this the first use, before there are children. The twelve added
    // below then count as the box's own.
    grid->setDataProviderLua(1, 0);
    settle();
    addChildren(grid->owner(), 12);
    grid->setDataProviderLua(1, 15);
    // The first five are filled inside setDataProviderLua, before a frame has passed. Twelve
    // children limit the work although 15 entries were announced: 5 + 5 + 2, and then nothing is
    // left. Reading filled() also resets it, so each value covers one frame.
    for (const char* expected : {"5", "5", "2", "0"}) {
        EXPECT_EQ(filled(), expected);
        frames(1);
    }
    EXPECT_TRUE(grid->findItemByDataID(11)->isShow());
    grid->setDataProviderLua(2, 9);
    EXPECT_EQ(filled(), "9");
    frames(1);
    // Nine entries need children 0 to 8, so child 9, still showing its entry of the first list,
    // has to be hidden.
    EXPECT_FALSE(grid->getChild(9)->sceneObject().get<DorvoItemRender>()->isShow());

    // Here the child is present before the first use, which the box reports in the log. Taking the
    // text out of `errors` leaves it empty for later checks.
    makeBox<DorvoGrid>(1)->setDataProviderLua(1, 1);
    EXPECT_NE(std::exchange(errors, "").find("渲染器没有删除"), std::string::npos);
}

TEST_F(BoxTest, ItTakesWhatIsPreparedUntilItIsUsed) {
    Ref<DorvoHTabbar> bar = makeBox<DorvoHTabbar>(0);
    settle();
    addChildren(bar->owner(), 3);
    // The children came after settle(), and the scripts then set how many to show. Selecting index
    // 2 must find the third child as an item, though no data provider was ever set.
    lua("list.initShowAllItem = true list.initShowDataNum = 3 list.selectedIndex = 2");
    EXPECT_TRUE(bar->findItemByDataID(2)->selected);

    Ref<SceneObject> grid = makeBox<DorvoGrid>(0)->owner();
    settle();
    addChildren(grid, 1);
    lua("list:dragEnd()");
    // addChildren gives a child a Button but no DorvoItemRender, so the one found here was added
    // by the box when dragEnd() became its first use.
    EXPECT_TRUE(grid->getBelow<DorvoItemRender>(true).size() == 1);
}

/// A box hides at its first use what isn't its own yet, but only what shows as an item.
TEST_F(BoxTest, ACopyKeepsWhatLiesInIt) {
    Ref<DorvoGrid> grid = makeBox<DorvoGrid>(2);
    for (int i : {0, 1}) grid->getChild(i)->sceneObject().add<DorvoItemRender>()->show();
    grid->getChild(1)->sceneObject().get<DorvoItemRender>()->hide();
    // The copy is taken while child 1 is hidden as an item, and its position is then set by hand,
    // past its renderer. Hidden items stand away from z 0, so a box that hid either child at
    // findItem(0) would fail the check of z below.
    Ref<SceneObject> copy = grid->owner()->copy(canvas->rectTransform());
    copy->transform().child(1)->setLocalPosition({50, 50, 0});  // by a script
    give("list", copy->get<DorvoGrid>());
    lua("list:findItem(0)");
    frames(2);
    for (int i : {0, 1}) EXPECT_EQ(copy->transform().child(i)->localPosition().z, 0) << i;
}

TEST_F(BoxTest, ItCanBeAsLargeAsItsItems) {
    Ref<DorvoGrid> grid = makeBox<DorvoGrid>(3);
    grid->sceneObject().add<ContentSizeFitter>();
    // The two frames give the layout time to run before the size is read.
    auto sizeWhen = [&](const char* resizes) {
        lua(std::string("list.autoResize = ") + resizes);
        frames(2);
        return grid->getSize();
    };
    grid->sceneObject().get<GridLayoutGroup>()->setConstraint(GridLayoutGroup::Constraint::fixedColumns);
    grid->sceneObject().get<GridLayoutGroup>()->setConstraintCount(2);
    EXPECT_EQ(sizeWhen("false"), Vector2(400, 400));
    // Three items in two columns take two rows, so the fitted size is 2 * 100 by 2 * 100. Without
    // autoResize the fitter is present all the same but the box keeps its 400 by 400.
    EXPECT_EQ(sizeWhen("true"), Vector2(200, 200));
}

TEST_F(BoxTest, AMenuNamesItsItemsAndPutsADraggedOneBack) {
    // Four children but three entries: index 3 exists as an object without an entry. Its name must
    // be empty, as the joined result below is just "Hats".
    Ref<DorvoMenu> menu = makeBox<DorvoMenu>(4, 3);
    menu->dragItemEnable = true;
    EXPECT_EQ(lua("list:findItem(1):setValue('Hats'); return list:getNameByIndex(1) .. list:getNameByIndex(3)"),
              "Hats");
    EXPECT_EQ(labels[1]->text(), "Hats");
    settle();
    EXPECT_FALSE(labels[3]->isRunning()) << "it has no entry";
    Ref<DorvoItemRender> first = menu->findItem(0);
    Vector3 place = first->getLocalPosition();
    // The menu stacks its items downwards, 100 apart, where the plain grid layout would have room
    // for four side by side.
    EXPECT_EQ(menu->findItem(1)->getLocalPosition(), place - Vector3(0, 100, 0));
    // The press at (50, 450) is the middle of item 0, which covers x 0 to 100 and y 400 to 500.
    drag({50, 450}, {300, 200});
    EXPECT_TRUE(first->isLifted());
    release({300, 200});
    frames(1);
    EXPECT_EQ(first->getLocalPosition(), place);
}

TEST_F(BoxTest, ASelectedTabLooksItAndTakesNoClick) {
    Ref<DorvoHTabbar> bar = makeBox<DorvoHTabbar>(3, 3);
    const Color red(1, 0, 0, 1), blue(0, 0, 1, 1);
    bar->setNormalColor(blue), bar->setSelectColor(red);
    // Both sound hooks write to `heard`, so the text shows which of them ran and in what order
    // with the change event. Item 2 has a bindSoundId and goes to buttonClick with it; the others
    // go to tabButtonClick. Selection happens only because the click listener sets selectedIndex.
    lua(R"(function DorvoLuaHooks.tabButtonClick() heard = heard .. "tick " end
           function DorvoLuaHooks.buttonClick(id) heard = heard .. id .. " " end
           list:findItem(2).bindSoundId = "bell"
           listen(list, "onChangeEvent")
           for i = 0, 2 do
               list:findItem(i):addEventListener("onClickEvent", function() list.selectedIndex = i end)
           end)");
    // x 150 lies on tab 1 and x 250 on tab 2. The second click at 150 meets a tab that is selected
    // by then, so neither sound nor event may come.
    for (auto [x, expected] : {std::pair{150, "tick onChangeEvent1 "}, {150, ""}, {250, "bell onChangeEvent2 "}}) {
        click({x, 450});
        EXPECT_EQ(heard(), expected);
    }
    EXPECT_EQ(labels[1]->color(), blue);
    EXPECT_EQ(labels[2]->color(), red);
    // A tab whose button has no transition isn't marked as selected, even when its index is
    // chosen.
    bar->getChild(0)->sceneObject().get<Button>()->setTransition(Selectable::Transition::none);
    bar->setSelectedIndex(0);
    EXPECT_FALSE(bar->findItem(0)->selected);

    // The listener sits on tab 1, while the index goes from 0 to 2. The list thus ends in the
    // middle of its own selection change and must get through the rest of it.
    lua("list:findItem(1):addEventListener('selectedEvent', function() list:Dispose() end); list.selectedIndex = 2");
    frames(1);
    EXPECT_FALSE(bar);
}

TEST_F(BoxTest, ATabGetsItsSpriteAndItsMaterialBack) {
    Ref<DorvoHTabbar> bar = makeBox<DorvoHTabbar>(2, 2);
    SceneObject& tab = bar->getChild(0)->sceneObject();
    Ref<Image> image(tab.get<Image>());
    const Ref<Sprite> normal = create<Sprite>(), pressed = create<Sprite>();
    image->setSprite(normal);
    tab.get<Button>()->setTransition(Selectable::Transition::spriteSwap);
    tab.get<Button>()->setSpriteState({.highlighted = nullptr, .pressed = pressed, .disabled = nullptr});
    // The repeated 0 matters: if the bar remembered the current sprite at each selection, it would
    // take the pressed one for the normal one, and tab 0 would keep it at index 1.
    for (std::int32_t index : {0, 0, 1}) {
        bar->setSelectedIndex(index);
        EXPECT_EQ(image->sprite(), index == 0 ? pressed : normal);
    }

    // The material is noted before graying, since toGray(false) has to restore this very object
    // and not just some other colored one.
    const Ref<Material> own = image->material();
    lua("list:findItem(0):toGray(true)");
    EXPECT_EQ(image->material(), DorvoComponent::grayMaterial(false));
    lua("list:findItem(0):toGray(false)");
    EXPECT_EQ(image->material(), own);
}

TEST_F(BoxTest, AnAccordionKeepsOneCellOpen) {
    Ref<SceneObject> object = box("accordion", {0, 0, 400, 400});
    give("list", object->add<DorvoAccordion>());
    settle();  // the scripts fill it when the server has answered
    std::vector<Ref<LayoutElement>> contents;
    for (float x : {0, 100}) {
        // Boxes with a parent are placed relative to it, so both headers cover y 0 to 50, the
        // first at x 0 to 100 and the second at x 100 to 200.
        Ref<SceneObject> cell = box("cell", {x, 0, 100, 100}, object), header = box("Button", {0, 0, 100, 50}, cell);
        header->add<Button>(), header->add<DorvoButton>();
        labels.push_back(SceneObject::makeRect("Text", header->rectTransform())->add<Text>());
        contents.push_back(SceneObject::makeRect("Content", cell->rectTransform())->add<LayoutElement>());
        contents.back()->setFlexibleSize(1, 90.7f);
        // The cell component comes last, when its header, label and content are in place.
        cell->add<DorvoAccordionCell>();
    }
    lua("listen(list, 'accordionEvent'); listen(list, 'accordionShrinkEvent')");
    // Opening cell 1 first closes cell 0, and the closing is reported before the opening. A click
    // on the open cell closes it and leaves none open.
    for (auto [x, expected] : {std::pair{50, "accordionEvent0 "},
                               {150, "accordionShrinkEvent0 accordionEvent1 "},
                               {150, "accordionShrinkEvent1 "}}) {
        click({x, 25});
        EXPECT_EQ(heard(), expected);
    }
    EXPECT_FALSE(contents[1]->isRunning());
    // Three labels for two cells are accepted. setAllExpand may open both at once, past the limit
    // that clicks obey.
    lua("list:setLabels('a,b,c') list:setAllExpand(true)");
    EXPECT_EQ(labels[1]->text(), "b");
    EXPECT_TRUE(contents[0]->isRunning() && contents[1]->isRunning());
    // The fraction is dropped: a flexible height of 90.7 gives a preferred height of 90.
    EXPECT_EQ(contents[0]->wantedSize(1).preferred, 90);
    // One label is too few for two cells, and -1 is no cell. Both are logged, and the short label
    // list changes nothing, so cell 0 still reads "a".
    for (const char* mistake : {"list:setLabels('x')", "list:setExpand(-1, false)"}) {
        lua(mistake);
        EXPECT_NE(std::exchange(errors, ""), "") << mistake;
    }
    EXPECT_EQ(labels[0]->text(), "a");
    // Cell 0 is open after setAllExpand, so this click closes it and the handler ends the
    // accordion during its own event.
    lua("list:addEventListener('accordionShrinkEvent', function() list:Dispose() end)");
    click({50, 25});
    EXPECT_FALSE(object);
}

TEST_F(BoxTest, APagerTurnsOnePageForAnyDrag) {
    // The content is 1500 wide in a view of 500, so it can scroll by 1000 and the three pages rest
    // at 0, 0.5 and 1.
    Ref<SceneObject> object = box("pager", {0, 0, 500, 200}), pages = box("pages", {0, 0, 1500, 200}, object);
    addChildren(pages, 3);
    view = object->add<ScrollRect>();
    view->setContent(pages->rectTransform());
    view->vertical = false;
    Ref<PageView> pager = object->add<PageView>();
    std::string turned;
    pager->OnPageChanged = [&](std::int32_t page) { turned += std::to_string(page); };
    auto rests = [&] { return frames(10), view->normalizedPosition(0); };
    auto swipe = [&](float by) { return drag({250, 150}, {250 + by, 150}), release({250 + by, 150}), rests(); };
    EXPECT_NEAR(swipe(-30), 0, 0.001) << "no page was chosen yet";
    EXPECT_NEAR(swipe(-30), 0.5, 0.001);
    EXPECT_NEAR(swipe(-30), 1, 0.001);
    // A swipe past the last page springs back and reports no page.
    EXPECT_NEAR(swipe(-30), 1, 0.01);
    // Page 5 doesn't exist and is ignored. The step to the next page then wraps from the last page
    // to the first.
    pager->pageTo(5);
    pager->autoScrollToNextPage();
    EXPECT_NEAR(rests(), 0, 0.001);
    pager->pageTo(2);
    rests();
    EXPECT_NEAR(swipe(200), 0.5, 0.001);
    // Made up of 0, 1 and 2 from the swipes, 0 from the wrap, 2 from pageTo and 1 from the swipe
    // back. The swipe at the end and page 5 add nothing.
    EXPECT_EQ(turned, "012021");

    drag({250, 150}, {50, 150});
    // Deactivating stands in for the release here: the page has to turn although the finger is
    // still down.
    object->setActive(false), frames(2), object->setActive(true);
    EXPECT_NEAR(rests(), 1, 0.001) << "hidden under the finger, it turned the page all the same";
    release({50, 150});
}

using ItemWithoutAppTest = testing::TouchScreen;

TEST_F(ItemWithoutAppTest, ADraggedItemIsLiftedIntoTheTestRoot) {
    Ref<SceneObject> root = box("root", {0, 0, 400, 400}), shelf = box("shelf", {0, 0, 200, 200}, root);
    // This component marks the root under which an item is lifted when it is dragged. The item
    // returns to its old parent on release.
    root->add<DorvoTest_gui>();
    Ref<DorvoItemRender> item = box("item", {0, 0, 100, 100}, shelf)->add<DorvoItemRender>();
    item->setDragEnable(true);
    frames(1);
    drag({50, 50}, {300, 300});
    EXPECT_EQ(item->transform().parent()->owner(), root);
    release({300, 300});
    EXPECT_EQ(item->transform().parent()->owner(), shelf);
}

TEST_F(BoxTest, KeptObjectsGoByTheirKeyOrAllTogether) {
    Ref<SceneObject> a = SceneObject::make(), b = SceneObject::make();
    DorvoContainerCompItem::add("shop", a);
    DorvoContainerCompItem::add("mail", b);
    DorvoContainerCompItem::removeAll("shop");
    // Checked without a frame in between: the objects are marked as dying at once, and only those
    // under the given key.
    EXPECT_TRUE(a->isDying() && !b->isDying());
    DorvoContainerCompItem::removeAllByScene();
    EXPECT_TRUE(b->isDying());
}

}  // namespace
}  // namespace dorvo
