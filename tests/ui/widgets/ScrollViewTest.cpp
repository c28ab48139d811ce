/*
 * Steps scroll views through frames with simulated fingers and script calls, then reads where the
 * content ended up and how large it is. The fixture builds a view as large as the screen around
 * content of a given size and keeps that content in a field, so a second view in the same test
 * turns later checks to the new content. Frame counts matter: a fresh scroll rect leaves its
 * content alone for ten frames, and a pinch needs one frame with both fingers down before they
 * move.
 */
#include "app/DorvoGame.h"
#include "config/DorvoCore.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "support/UiTest.h"
#include "ui/widgets/DorvoScrollRect.h"
#include "ui/widgets/DorvoScrollRectSimple.h"
#include "ui/widgets/DorvoScrollView.h"
#include "ui/widgets/override_ScrollRect.h"

namespace dorvo {
namespace {

class ScrollViewTest : public testing::UiTest {
protected:
    /// It fills the screen.
    template <class View>
    Ref<View> view(Vector2 contentSize) {
        Ref<SceneObject> object = box("view", {0, 0, 640, 1136});
        content = box("content", {0, 0, contentSize.x, contentSize.y}, object)->rectTransform();
        Ref<View> made = object->add<View>();
        made->setContent(content);
        // Clamping without inertia makes the end place depend on the input alone, not on drift or
        // spring-back in later frames.
        made->movement = ScrollRect::Movement::clamped;
        made->inertia = false;
        return made;
    }
    /// Two fingers come down, and in the next frame each moves away from the other by so much.
    void pinch(Vector2 outwards) {
        Input::fingerDown(1, first), Input::fingerDown(2, second);
        frames(1);
        // Both fingers move by the full vector, so {25, 15} parts them by 50 and 30 more. Negative
        // values bring them together.
        Input::fingerMove(1, first - outwards), Input::fingerMove(2, second + outwards);
        frames(1);
    }
    void lift() { Input::releaseAll(), frames(2); }

    const Vector2 first{200, 400}, second{400, 600};
    Ref<RectTransform> content;
};

TEST_F(ScrollViewTest, ItsContentIsLeftAloneInTheFirstFrames) {
    for (bool simple : {false, true}) {
        if (simple)
            view<DorvoScrollRectSimple>({1000, 2000});
        else
            view<DorvoScrollRect>({1000, 2000});
        // The clamped range is 640 - 1000 = -360 to 0, so 50 lies outside it and is pulled back to
        // 0 as soon as the quiet frames are over.
        content->setAnchoredPosition({50, 0});
        frames(10);
        EXPECT_EQ(content->anchoredPosition().x, 50);
        frames(2);
        EXPECT_NEAR(content->anchoredPosition().x, 0, 0.01);
    }
}

TEST_F(ScrollViewTest, WhatMovedInTheFirstFramesIsToldAfterThem) {
    for (bool simple : {false, true}) {
        Ref<ScrollRect> made = simple ? Ref<ScrollRect>(view<DorvoScrollRectSimple>({1000, 2000}))
                                      : Ref<ScrollRect>(view<DorvoScrollRect>({1000, 2000}));
        give("v", made->sceneObject().add<DorvoScrollView>());
        lua("moves = 0 v:addEventListener('onChangeEvent', function() moves = moves + 1 end)");
        frames(3);
        // This moves the content while the view is still quiet. It has to be told afterwards, as
        // one event, and not be lost.
        lua("v:setScrollPosY(1)");
        frames(5);
        EXPECT_EQ(lua("return moves"), "0");
        frames(8);
        EXPECT_EQ(lua("return moves"), "1");
    }
}

TEST_F(ScrollViewTest, ScriptsPlaceItAndHearThatItMoved) {
    give("v", view<DorvoScrollRect>({1000, 2000})->sceneObject().add<DorvoScrollView>());
    frames(13);
    lua("moves = 0 v:addEventListener('onChangeEvent', function() moves = moves + 1 end)");
    // Shares outside 0 to 1 are clamped: 1.7 counts as 1, which is 640 - 1000 = -360, and -0.2
    // counts as 0. Both are set before the next frame and give one event together.
    EXPECT_EQ(lua("v:setScrollPosX(1.7) v:setScrollPosY(-0.2) return v:getContentHeight()"), "2000");
    frames(3);
    EXPECT_NEAR(content->anchoredPosition().x, -360, 0.01);
    EXPECT_NEAR(content->anchoredPosition().y, 0, 0.01);
    EXPECT_EQ(lua("return moves"), "1");

    give("none", box("none", {0, 0, 9, 9})->add<DorvoScrollView>());
    EXPECT_NE(lua("return none:getScrollPosX()").find("needs a scroll view"), std::string::npos);
}

TEST_F(ScrollViewTest, APinchIsReportedScrollsNothingAndHandsOverWithoutAJump) {
    view<DorvoScrollRect>({1000, 2000})->sceneObject().add<DorvoScrollView>();
    content->setAnchoredPosition({-100, -100});
    std::string heard;
    auto note = [&](DorvoEvent& event) { heard += event.name + event.data.toText(); };
    for (const char* name : {"zoomBigEvent", "zoomSmallEvent"}) DorvoCore::game->addEventListener(name, note, "test");
    frames(12);
    pinch({-3, -1});
    lift();
    pinch({25, 15});
    // The number is the change of the fingers' distance along x and y, added up: 2 * (-3 - 1) =
    // -8, then 2 * (25 + 15) = 80.
    EXPECT_EQ(heard, "zoomSmallEvent-8zoomBigEvent80");

    Input::fingerUp(2, second);
    frames(2);
    // The first move after the handover scrolls nothing and becomes the new starting point. From
    // there 300 to 280 counts, which is 20.
    moveTo({150, 300});
    EXPECT_EQ(content->anchoredPosition(), Vector2(-100, -100));
    moveTo({150, 280});
    EXPECT_NEAR(content->anchoredPosition().y, -120, 0.01);
    lift();
}

TEST_F(ScrollViewTest, APhotoIsZoomedBetweenItsBounds) {
    // One step multiplies the scale by 1.035 or 0.966. Growth is refused at 3 but not cut off
    // there, so 2.95 still becomes 3.05325. The rows with 680 and 660 differ only in height, which
    // alone can stop a shrink. At 0.3 even huge content shrinks no further.
    const struct {
        Vector2 size;
        float scale, outwards, expected;
    } cases[] = {{{1000, 2000}, 2.95f, 5, 3.05325f},
                 {{1000, 2000}, 3, 5, 3},
                 {{700, 680}, 1, -5, 0.966f},
                 {{700, 660}, 1, -5, 1},
                 {{9000, 9000}, 0.3f, -5, 0.3f}};
    for (const auto& [size, scale, outwards, expected] : cases) {
        Ref<override_ScrollRect> photo = view<override_ScrollRect>(size);
        content->setLocalScale({scale, scale, 1});
        pinch(Vector2(outwards));
        EXPECT_NEAR(content->localScale().y, expected, 1e-4) << size.y << " at " << scale;
        lift();
        photo->sceneObject().destroyNow();
    }
}

TEST_F(ScrollViewTest, WhatIsBetweenTheFingersStaysThere) {
    view<override_ScrollRect>({1000, 2000});
    content->setAnchoredPosition({-100, -300});
    auto between = [&] {  // as a share of the photo
        Vector2 point = *content->toLocalPoint((first + second) / 2.0f, DorvoCore::uiCamera.get());
        return point / Vector2(1000, 2000) + content->pivot();
    };
    frames(1);
    Vector2 before = between();
    // Each round starts at the same two points and opens evenly, so the middle stays at (300,
    // 500). Twenty steps give 1.035^20, about 1.99.
    for (int step = 0; step < 20; ++step, lift()) pinch(Vector2(5));
    ASSERT_GT(content->localScale().x, 1.9f);
    EXPECT_LT(glm::distance(between(), before), 0.001f);
}

TEST_F(ScrollViewTest, APinchThatBeganAsADragOpensNoGapAndFlingsNothing) {
    view<override_ScrollRect>({1000, 2000})->inertia = true;
    Vector2 left{150, 400}, right{550, 600};
    // The drag by 50 comes first so that the content has speed when the second finger lands. With
    // inertia on, that speed must not carry it on after the pinch.
    Input::fingerDown(1, first), frames(1);
    Input::fingerMove(1, left), frames(1);
    Input::fingerMove(1, left += Vector2(1, 0)), Input::fingerDown(2, right), frames(1);
    for (int step = 0; step < 6; ++step) {
        Input::fingerMove(1, left += Vector2(2, 0)), Input::fingerMove(2, right -= Vector2(30, 0)), frames(1);
        // The corner is taken into the parent's space. If it rose above the parent's lower edge,
        // an empty strip would show there.
        const Vector3 corner = content->matrixTo(*content->parent()) * Vector4(content->localCorners()[0], 1);
        EXPECT_LT(corner.y, as<RectTransform>(content->parent())->rect().y + 0.1f) << step;
    }
    ASSERT_LT(content->localScale().x, 0.9f);
    const Vector2 pinched = content->anchoredPosition();
    lift(), frames(10);
    EXPECT_LT(glm::distance(content->anchoredPosition(), pinched), 0.1f);
}

TEST_F(ScrollViewTest, AnyRectangleIsZoomedAboutAPoint) {
    RectTransform& photo = *SceneObject::makeRect("photo", nullptr)->rectTransform();
    photo.setAnchoredPosition({10, 20});
    // The point keeps its place while distances from it double: 40 - (40 - 10) * 2 = -20 and 60 -
    // (60 - 20) * 2 = -20.
    override_ScrollRect::ZoomAtPositon(photo, {40, 60}, 2);
    EXPECT_EQ(photo.localScale(), Vector3(2, 2, 1));
    EXPECT_EQ(photo.position(), Vector3(-20, -20, 0));
}

}  // namespace
}  // namespace dorvo
