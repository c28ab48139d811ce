/*
 * Lays out small trees of rectangles and compares where they land with sums that can be done by
 * hand. The tests change a group, an element or a fitter, let a frame pass so that the layout
 * runs, and read the places through placeOf(). Axis 0 is the width and axis 1 the height
 * throughout. Canvas, boxes and frames come from the TouchScreen fixture.
 */
#include "engine/drawing/Screen.h"
#include "engine/object/ClassOf.h"
#include "engine/ui/CanvasScaler.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/layout/ContentSizeFitter.h"
#include "engine/ui/layout/GridLayoutGroup.h"
#include "engine/ui/layout/LayoutElement.h"
#include "engine/ui/layout/LayoutPass.h"
#include "engine/ui/layout/LineLayoutGroup.h"
#include "support/TouchScreen.h"

namespace dorvo {
namespace {

class LayoutTest : public testing::TouchScreen {
protected:
    /// Left, top, width and height inside the parent, from its top left corner.
    std::string placeOf(const Ref<SceneObject>& object) {
        // Local positions run upwards from the parent's pivot, so the top is found by subtracting
        // from the parent's top edge. Rounding keeps float noise out of the compared text, and
        // each number is followed by a space, the last one too. The parent must have a
        // RectTransform.
        Ref<RectTransform> rect = object->rectTransform();
        Rect outer = as<RectTransform>(rect->parent())->rect(), inner = rect->rect();
        Vector3 at = rect->localPosition();
        std::string text;
        for (float part : {at.x + inner.x - outer.x, outer.top() - at.y - inner.top(), inner.width, inner.height})
            text += std::to_string(static_cast<int>(std::lround(part))) + " ";
        return text;
    }
    // The element is handed back so that a test can change its wishes later.
    Ref<LayoutElement> wants(const Ref<SceneObject>& object, Vector2 size) {
        Ref<LayoutElement> element = object->add<LayoutElement>();
        for (int axis : {0, 1}) element->setPreferredSize(axis, size[axis]);
        return element;
    }
};

TEST_F(LayoutTest, TheDesignFillsTheScreen) {
    Ref<CanvasScaler> scaler = canvas->add<CanvasScaler>();
    Ref<RectTransform> root = canvas->rectTransform();
    // The design is 640 by 1136. Match 0 keeps its width and match 1 its height, and the other
    // side follows the screen's shape: 300 by 600 at match 1 gives a scale of 600 / 1136 and so a
    // width of 568. The root's right corner must still fall on the screen's edge in pixels.
    struct {
        int width, height;
        float match;
        Vector2 size;
    } cases[] = {
        {320, 568, 0, {640, 1136}},
        {640, 640, 0, {640, 640}},
        {640, 640, 1, {1136, 1136}},
        {300, 600, 1, {568, 1136}},
    };
    for (auto& one : cases) {
        Screen::setSize(one.width, one.height);
        scaler->setMatch(one.match);
        frames(1);
        EXPECT_NEAR(root->rect().width, one.size.x, 0.01);
        EXPECT_NEAR(root->rect().height, one.size.y, 0.01);
        EXPECT_NEAR(root->worldCorners()[2].x, one.width, 0.01);
    }
}

TEST_F(LayoutTest, ACellThatOpensMovesTheOthers) {
    Ref<SceneObject> list = box("list", {0, 0, 200, 10});
    Ref<VerticalLayoutGroup> group = list->add<VerticalLayoutGroup>();
    group->setSpacing(5);
    // Left, right, top, bottom. The 200 wide list leaves its cells 180, which they fill although
    // they prefer 50.
    group->setPadding({10, 10, 20, 0});
    group->setExpands(0, true);
    list->add<ContentSizeFitter>()->setFit(1, ContentSizeFitter::Fit::preferred);
    Ref<SceneObject> header = box("header", {}, list), content = box("content", {}, list), next = box("next", {}, list);
    wants(header, {50, 30});
    Ref<LayoutElement> open = wants(content, {50, 100});
    wants(next, {50, 30});
    content->setActive(false);
    frames(1);
    // The closed cell takes neither room nor spacing: the next one starts at 20 + 30 + 5 = 55, and
    // the list is 55 + 30 = 85 high.
    EXPECT_EQ(placeOf(header), "10 20 180 30 ");
    EXPECT_EQ(placeOf(next), "10 55 180 30 ");
    EXPECT_FLOAT_EQ(list->rectTransform()->rect().height, 85);
    content->setActive(true);
    frames(1);
    // Now 55 + 100 + 5 = 160.
    EXPECT_EQ(placeOf(next), "10 160 180 30 ");
    open->setPreferredSize(1, 10);
    // With a height of 10 the next cell moves to 55 + 10 + 5 = 70. No frame passes before the
    // check, so the pass must do all the work itself.
    LayoutPass::runNow(*list->rectTransform());  // at once
    EXPECT_EQ(placeOf(next), "10 70 180 30 ");
    // An ignored element stays active but is left out like a closed one, spacing included.
    open->setIgnored(true);
    frames(1);
    EXPECT_EQ(placeOf(next), "10 55 180 30 ");
}

TEST_F(LayoutTest, ALineSharesItsRoom) {
    Ref<SceneObject> line = box("line", {0, 0, 300, 40});
    Ref<HorizontalLayoutGroup> group = line->add<HorizontalLayoutGroup>();
    group->setChildAlignment(TextAnchor::middleCenter);
    Ref<SceneObject> a = box("a", {}, line), b = box("b", {}, line);
    Ref<LayoutElement> wantsA = wants(a, {50, 20}), wantsB = wants(b, {100, 60});
    frames(1);
    // The wishes sum to 150 of 300, and centring puts half of the rest, 75, in front. Across the
    // line, a is centred at (40 - 20) / 2 = 10, while b wants 60 and is cut to the 40 there are.
    EXPECT_EQ(placeOf(a) + placeOf(b), "75 10 50 20 125 0 100 40 ");
    // The only flexible child takes all 150 that are left over: 100 + 150 = 250.
    wantsB->setFlexibleSize(0, 1);
    frames(1);
    EXPECT_EQ(placeOf(a) + placeOf(b), "0 10 50 20 50 0 250 40 ");
    line->rectTransform()->setSizeDelta({120, 40});  // each gives what it can spare
    // The line is 30 short of the 150 wanted. Down to their minimums a can spare 50 and b 10, so
    // each gives up half of that: 25 and 5.
    wantsB->setMinimumSize(0, 90);
    frames(1);
    EXPECT_EQ(placeOf(a) + placeOf(b), "0 10 25 20 25 0 95 40 ");

    group->setSizesChildren(0, false);  // they keep the size they have
    a->rectTransform()->setSize(0, 20);
    b->rectTransform()->setSize(0, 30);
    // The widths of 20 and 30 leave 70 free, so the pair starts at 35. Heights are still set by
    // the group, as only axis 0 was switched.
    group->setExpands(0, false);
    frames(1);
    EXPECT_EQ(placeOf(a) + placeOf(b), "35 10 20 20 55 0 30 40 ");
}

TEST_F(LayoutTest, GridsCountColumnsOrRows) {
    Ref<SceneObject> grid = box("grid", {0, 0, 250, 100});
    Ref<GridLayoutGroup> group = grid->add<GridLayoutGroup>();
    group->setCellSize({50, 20});
    group->setSpacing({10, 5});
    std::vector<Ref<SceneObject>> cells;
    for (int i = 0; i < 5; ++i) cells.push_back(box("cell", {}, grid));
    using C = GridLayoutGroup::Constraint;
    // The places are those of the second and the fifth cell, the sizes what the grid asks for. A
    // flexible grid places as many columns as fit, four in 250, but asks for a nearly square
    // block: three columns, 3 * 50 + 2 * 10 = 170. Its count is ignored. Start axis 1 fills
    // downwards first, so with two rows the fifth cell opens the third column at 120.
    struct {
        C constraint;
        int count;
        int axis;
        const char *second, *last;
        float width, height;
    } cases[] = {
        {C::flexible, 1, 0, "60 0 50 20 ", "0 25 50 20 ", 170, 45},
        {C::fixedColumns, 2, 0, "60 0 50 20 ", "0 50 50 20 ", 110, 70},
        {C::fixedColumns, 1, 0, "0 25 50 20 ", "0 100 50 20 ", 50, 120},
        {C::fixedRows, 1, 0, "60 0 50 20 ", "240 0 50 20 ", 290, 20},
        {C::fixedRows, 2, 1, "0 25 50 20 ", "120 0 50 20 ", 170, 45},
    };
    for (auto& one : cases) {
        group->setConstraint(one.constraint);
        group->setConstraintCount(one.count);
        group->setStartAxis(one.axis);
        frames(1);
        EXPECT_EQ(placeOf(cells[1]), one.second);
        EXPECT_EQ(placeOf(cells[4]), one.last);
        EXPECT_FLOAT_EQ(group->wantedSize(0).preferred, one.width);
        EXPECT_FLOAT_EQ(group->wantedSize(1).preferred, one.height);
    }
}

TEST_F(LayoutTest, ABubbleGrowsWithItsText) {
    Ref<SceneObject> bubble = box("bubble", {0, 0, 10, 10});
    bubble->add<VerticalLayoutGroup>()->setPadding({10, 10, 10, 10});
    Ref<ContentSizeFitter> fitter = bubble->add<ContentSizeFitter>();
    fitter->setFit(1, ContentSizeFitter::Fit::preferred);
    // Only the height is fitted. The width is fixed at 120, less 20 of padding leaves 100 for the
    // text, and its lines break at that width. The width must therefore be settled before the
    // height is asked for.
    bubble->rectTransform()->setSize(0, 120);
    Ref<SceneObject> label = SceneObject::makeRect("label", Ref<Transform>(&bubble->transform()));
    Ref<Text> text = label->add<Text>();
    text->setText("one");
    frames(1);
    float oneLine = bubble->rectTransform()->rect().height;
    EXPECT_GT(oneLine, 20 + text->fontSize() - 1);
    text->setText("several words that take more than one line");
    frames(1);
    EXPECT_FLOAT_EQ(label->rectTransform()->rect().width, 100);
    EXPECT_GT(bubble->rectTransform()->rect().height, oneLine * 1.5f);
    EXPECT_FLOAT_EQ(bubble->rectTransform()->rect().height, text->preferredHeight() + 20);
}

TEST_F(LayoutTest, ASlicedPictureAsksForItsBordersOnly) {
    Ref<SceneObject> bubble = box("bubble", {0, 0, 10, 10});
    Image& image = *bubble->get<Image>();
    Ref<Texture2D> picture = create<Texture2D>(Picture(96, 96));
    // The borders are left, bottom, right, top. Sliced, the picture can shrink until only they
    // remain: 1 + 4 = 5 wide and 2 + 8 = 10 high.
    image.setSprite(create<Sprite>(picture, Rect{0, 0, 96, 96}, Vector2(0), Vector4(1, 2, 4, 8)));
    Ref<ContentSizeFitter> fitter = bubble->add<ContentSizeFitter>();
    for (int axis : {0, 1}) fitter->setFit(axis, ContentSizeFitter::Fit::preferred);
    frames(1);
    EXPECT_EQ(bubble->rectTransform()->sizeDelta(), Vector2(96, 96));
    image.setType(Image::Type::sliced);
    frames(1);
    EXPECT_EQ(bubble->rectTransform()->sizeDelta(), Vector2(5, 10));
}

TEST_F(LayoutTest, ComponentsThatAreSwitchedOnAndOffAreNoticed) {
    Ref<SceneObject> column = box("column", {0, 0, 200, 10});
    column->add<VerticalLayoutGroup>();
    column->add<ContentSizeFitter>()->setFit(1, ContentSizeFitter::Fit::preferred);
    // Each row gets a single component that asks for a size, so switching that off must bring the
    // row to zero.
    auto row = [&] { return SceneObject::makeRect("row", Ref<Transform>(&column->transform())); };
    Ref<Text> text = row()->add<Text>();
    text->setText("one");
    // Without children this group asks for its padding alone, 7 at the top.
    Ref<VerticalLayoutGroup> inner = row()->add<VerticalLayoutGroup>();
    inner->setPadding({0, 0, 7, 0});
    auto height = [&] { return frames(1), column->rectTransform()->rect().height; };
    // The third row is made here, before the full height is measured below. The rows have no
    // spacing, so the column must shrink by exactly the share of the one switched off and grow
    // back after.
    std::pair<Ref<Component>, float> cases[] = {{text, text->preferredHeight()}, {inner, 7}, {wants(row(), {9, 9}), 9}};
    float all = height();
    for (auto& [component, share] : cases) {
        component->setEnabled(false);
        EXPECT_EQ(height(), all - share) << component->toText();
        component->setEnabled(true);
        EXPECT_EQ(height(), all) << component->toText();
    }
}

}  // namespace
}  // namespace dorvo
