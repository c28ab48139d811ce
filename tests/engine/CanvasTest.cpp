#include "engine/ui/Canvas.h"

#include <gtest/gtest.h>

#include <fstream>

#include "engine/drawing/Screen.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"
#include "engine/ui/Image.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/Text.h"

namespace dorvo {
namespace {

class CanvasTest : public testing::Test {
protected:
    CanvasTest() {
        Screen::setSize(100, 80);
        root = SceneObject::makeRect("UI Root");
        canvas = root->add<Canvas>();
    }

    Ref<Image> image(Rect place, Color color, const Ref<SceneObject>& below = nullptr) {
        Ref<SceneObject> object = SceneObject::makeRect("image", Ref<Transform>(&(below ? below : root)->transform()));
        Ref<RectTransform> rect = object->rectTransform();
        rect->setInset(RectTransform::Edge::left, place.x, place.width);
        rect->setInset(RectTransform::Edge::bottom, place.y, place.height);
        Ref<Image> image = object->add<Image>();
        image->setColor(color);
        return image;
    }
    Color32 pixel(int x, int y) {
        Screen::draw();
        return Screen::picture().at(x, y);
    }

    Ref<SceneObject> root;
    Ref<Canvas> canvas;
};

constexpr Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};

TEST_F(CanvasTest, DrawsInTheOrderOfTheTreeAndLetsCanvasesOverrideIt) {
    Ref<Image> below = image({10, 10, 20, 20}, red);
    Ref<Image> above = image({20, 20, 20, 20}, green);
    EXPECT_EQ(pixel(15, 15), Color32(255, 0, 0));
    EXPECT_EQ(pixel(25, 25), Color32(0, 255, 0));
    EXPECT_EQ(pixel(9, 10), Color32(0, 0, 0));
    below->transform().moveToLast();
    EXPECT_EQ(pixel(25, 25), Color32(255, 0, 0));
    Ref<Canvas> own = above->sceneObject().add<Canvas>();
    own->setSortingOrder(1);
    EXPECT_EQ(pixel(25, 25), Color32(255, 0, 0));
    own->setOverridesSorting(true);
    EXPECT_EQ(pixel(25, 25), Color32(0, 255, 0));
}

TEST_F(CanvasTest, AMaskClipsWhatLiesBelowIt) {
    Ref<Image> window = image({10, 10, 20, 20}, red);
    Ref<RectMask> mask = window->sceneObject().add<RectMask>();
    Ref<Image> content = image({10, 10, 50, 50}, blue, window->owner());
    EXPECT_EQ(pixel(25, 25), Color32(0, 0, 255));
    EXPECT_EQ(pixel(35, 25), Color32(0, 0, 0));
    EXPECT_TRUE(content->isHit({25, 25}, nullptr));
    EXPECT_FALSE(content->isHit({35, 25}, nullptr));
    mask->setEnabled(false);
    EXPECT_EQ(pixel(35, 25), Color32(0, 0, 255));
}

}  // namespace
}  // namespace dorvo
