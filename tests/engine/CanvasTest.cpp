/*
 * Checks how canvases, images, masks, texts and cameras turn a tree of scene objects into pixels,
 * hits and meshes. The fixture sets a 100 by 80 screen and puts one canvas on a root object; the
 * tests hang graphics below it, change them, and read colours back from the drawn picture. Screen
 * is reached through static calls, so its size and picture are shared state that every test starts
 * by resetting. A change shows up in the picture or in a mesh only after a draw or an explicit
 * rebuild, which is why many steps end in a pixel lookup.
 */
#include <gtest/gtest.h>

#include <glm/geometric.hpp>
#include <limits>

#include "engine/drawing/Screen.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/World.h"
#include "engine/script/EngineClasses.h"
#include "engine/script/ScriptState.h"
#include "engine/time/Clock.h"
#include "engine/ui/Canvas.h"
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

    // Places a coloured rectangle by its distance from the parent's left and bottom edges, so
    // under the root with a scale factor of 1 its numbers are also pixels: {10, 10, 20, 20} covers
    // 10 up to 30 both ways. Without a parent given in below, it hangs under the canvas root.
    Ref<Image> image(Rect place, Color color, const Ref<SceneObject>& below = nullptr) {
        Ref<SceneObject> object = SceneObject::makeRect("image", Ref<Transform>(&(below ? below : root)->transform()));
        Ref<RectTransform> rect = object->rectTransform();
        rect->setInset(RectTransform::Edge::left, place.x, place.width);
        rect->setInset(RectTransform::Edge::bottom, place.y, place.height);
        Ref<Image> image = object->add<Image>();
        image->setColor(color);
        return image;
    }
    // Draws before it reads, so the colour reflects all changes made so far. Tests also call it
    // with (0, 0) and drop the result when they need only the drawing.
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
    // Both squares cover 20 to 30, so this pixel shows which one is painted last: green as the
    // later sibling, red once it has moved to the end.
    EXPECT_EQ(pixel(25, 25), Color32(0, 255, 0));
    EXPECT_EQ(pixel(9, 10), Color32(0, 0, 0));
    below->transform().moveToLast();
    EXPECT_EQ(pixel(25, 25), Color32(255, 0, 0));
    Ref<Canvas> own = above->sceneObject().add<Canvas>();
    // A sorting order alone leaves a nested canvas at its place in the tree; it counts only after
    // overriding is switched on.
    own->setSortingOrder(1);
    EXPECT_EQ(pixel(25, 25), Color32(255, 0, 0));
    own->setOverridesSorting(true);
    EXPECT_EQ(pixel(25, 25), Color32(0, 255, 0));
}

TEST_F(CanvasTest, AMaskClipsWhatLiesBelowIt) {
    Ref<Image> window = image({10, 10, 20, 20}, red);
    Ref<RectMask> mask = window->sceneObject().add<RectMask>();
    // The place is measured from the window's corner at (10, 10), so the content spans 20 to 70 on
    // the screen while the mask ends at 30. That leaves (25, 25) visible and (35, 25) cut off, for
    // hits as well as for drawing.
    Ref<Image> content = image({10, 10, 50, 50}, blue, window->owner());
    EXPECT_EQ(pixel(25, 25), Color32(0, 0, 255));
    EXPECT_EQ(pixel(35, 25), Color32(0, 0, 0));
    EXPECT_TRUE(content->isHit({25, 25}, nullptr));
    EXPECT_FALSE(content->isHit({35, 25}, nullptr));
    mask->setEnabled(false);
    EXPECT_EQ(pixel(35, 25), Color32(0, 0, 255));
}

TEST_F(CanvasTest, ItsRectangleFollowsTheScreenInDesignUnits) {
    Ref<RectTransform> rect = root->rectTransform();
    EXPECT_EQ(rect->rect().width, 100);
    Ref<Text> text = SceneObject::makeRect("text", rect)->add<Text>();
    text->setText("M");
    text->rebuild();
    Vector2 shape = text->mesh().vertices[1].uv;
    // Design units are pixels divided by the factor: 100 / 0.5 gives 200 here, and the 60 pixel
    // screen further down gives 120.
    canvas->setScaleFactor(0.5f);
    EXPECT_EQ(rect->rect().width, 200);
    text->rebuild();
    EXPECT_NE(text->mesh().vertices[1].uv, shape);  // drawn anew, as sharply as the screen can show it
    Screen::setSize(60, 80);
    EXPECT_EQ(rect->rect().width, 120);
    // At half scale this covers pixels 55 to 60 across and 75 to 80 up, the top right corner of
    // the 60 by 80 screen, so 59 is red and 54 just misses it.
    Ref<Image> corner = image({110, 150, 10, 10}, red);
    EXPECT_EQ(pixel(59, 79), Color32(255, 0, 0));
    EXPECT_EQ(pixel(54, 79), Color32(0, 0, 0));
}

TEST_F(CanvasTest, OneThatMovesBelowAnotherTakesItsOwnPlaceThere) {
    canvas->setScaleFactor(0.5f);
    Ref<SceneObject> panel = SceneObject::makeRect("panel");
    panel->rectTransform()->setAnchorMin({0, 0});
    panel->rectTransform()->setAnchorMax({1, 1});
    // With anchors at both ends of the parent, the delta is added to the parent's width: 200 - 20
    // = 180 below the root. This layout has to survive the time the panel stands alone and fills
    // the screen, or it could not return after the move.
    panel->rectTransform()->setSizeDelta({-20, 0});
    panel->add<Canvas>();
    EXPECT_EQ(panel->rectTransform()->rect().width, 100);  // alone it fills the screen
    panel->transform().setParent(root->rectTransform());
    EXPECT_EQ(panel->rectTransform()->rect().width, 180);
    EXPECT_EQ(panel->transform().localScale(), Vector3(1));
    // Drawing fits topmost canvases to the screen, so the width is asked again to see that a
    // nested one is left as it is.
    pixel(0, 0);
    EXPECT_EQ(panel->rectTransform()->rect().width, 180);
}

TEST_F(CanvasTest, OneThatOverridesItsSortingIsFittedOnlyWhenItIsDrawnAsTheTopmost) {
    Ref<SceneObject> window = SceneObject::makeRect("window");
    Ref<SceneObject> badge = SceneObject::makeRect("badge", window->rectTransform());
    badge->rectTransform()->setSizeDelta({10, 20});
    window->setActive(false);  // like a template it wakes up complete
    badge->add<Canvas>()->setOverridesSorting(true);
    window->setActive(true);
    // The copy has to be taken before the first draw, while the badge still has its size of 10 by
    // 20; drawing fits the original's badge to the screen.
    Ref<SceneObject> placed = window->copy();
    placed->transform().setParent(Ref<Transform>(&root->transform()));
    auto sizeIn = [](const Ref<SceneObject>& window) {
        Screen::draw();
        return Vector2(window->transform().child(0)->sceneObject().rectTransform()->sizeDelta());
    };
    EXPECT_EQ(sizeIn(placed), Vector2(10, 20));
    // The window has no canvas itself and no parent, so the badge's canvas is the topmost one
    // there and takes the full 100 by 80.
    EXPECT_EQ(sizeIn(window), Vector2(100, 80));
}

TEST_F(CanvasTest, ACameraSeesItWhereverItLooks) {
    Ref<SceneObject> eye = SceneObject::make("UI Camera");
    Ref<Camera> camera = eye->add<Camera>();
    camera->orthographic = true;
    // Half the height seen: 80 units on 80 pixels makes one unit one pixel, so the expected places
    // equal the design units.
    camera->orthographicSize = 40;
    camera->background = {0, 0, 0, 1};
    eye->transform().setPosition({500, 20, 3});
    eye->transform().setLocalEulerAngles({0, 90, 0});
    canvas->setMode(Canvas::Mode::camera);
    canvas->setCamera(camera);
    // Spans 70 to 90 and 60 to 70, so its middle, where its transform lies, is expected at (80,
    // 65).
    Ref<Image> marked = image({70, 60, 20, 10}, red);
    EXPECT_EQ(pixel(75, 65), Color32(255, 0, 0));
    Vector3 seen = camera->worldToScreen(marked->transform().position());
    EXPECT_NEAR(seen.x, 80, 0.01f);
    EXPECT_NEAR(seen.y, 65, 0.01f);
    EXPECT_TRUE(marked->isHit({75, 65}, camera.get()));
    EXPECT_FALSE(marked->isHit({65, 65}, camera.get()));
    for (int turn = 1; turn < 20; ++turn) {  // wherever it stands, what doesn't move isn't drawn again
        eye->transform().setPosition({turn * 7.77f, turn * -3.3f, turn * 0.1f});
        eye->transform().setLocalEulerAngles({turn * 3.7f, turn * 17.3f, turn * 1.1f});
        // The first draw takes in the camera's new place; only the second must leave the version
        // alone.
        pixel(0, 0);
        std::uint64_t version = Screen::version();
        pixel(0, 0);
        EXPECT_EQ(Screen::version(), version) << turn;
    }
    EXPECT_EQ(pixel(75, 65), Color32(255, 0, 0));
    camera->cullingMask = ~(1 << 5);
    marked->sceneObject().setLayer(5);  // the canvas's own layer counts, so that nothing on it gets lost
    EXPECT_EQ(pixel(75, 65), Color32(255, 0, 0));
    root->setLayer(5);
    EXPECT_EQ(pixel(75, 65), Color32(0, 0, 0));
}

TEST_F(CanvasTest, WhatHidesFarAwayIsNotDrawn) {
    Screen::setSize(2000, 80);
    canvas->setScaleFactor(0.5f);
    Ref<Image> window = image({0, 0, 4000, 160}, red);
    EXPECT_EQ(pixel(1999, 40), Color32(255, 0, 0));
    // The rectangle grows to 4500 units each way from its middle, so it would still span the pixel
    // across and up; only the depth of 1002 can keep it out of the picture.
    window->transform().setLocalPosition({1002, 1002, 1002});
    window->rectTransform().setSizeDelta({9000, 9000});
    EXPECT_EQ(pixel(1999, 79), Color32(0, 0, 0));
}

TEST_F(CanvasTest, TheTwoAlphasAreIndependent) {
    Ref<Image> veil = image({0, 0, 100, 80}, {1, 1, 1, 0.5f});
    EXPECT_NEAR(pixel(5, 5).r, 128, 1);
    // The renderer's alpha multiplies the colour's: white at 0.5 * 0.5 over black gives about 64.
    // Setting the colour's alpha back to 1 leaves the renderer's 0.5 in force, hence 128 again.
    veil->canvasRenderer().setAlpha(0.5f);
    EXPECT_NEAR(pixel(5, 5).r, 64, 1);
    veil->setColor({1, 1, 1, 1});
    EXPECT_NEAR(pixel(5, 5).r, 128, 1);
}

TEST_F(CanvasTest, OnlyWhatChangedIsDrawnAgain) {
    Ref<Image> one = image({10, 10, 20, 20}, red), other = image({60, 40, 20, 20}, green);
    pixel(0, 0);
    std::uint64_t version = Screen::version();
    pixel(0, 0);
    EXPECT_EQ(Screen::version(), version);
    // Moves the square from 10..30 to 40..60, so both the place it left and the one it reached
    // have to be painted again.
    one->transform().setLocalPosition(one->transform().localPosition() + Vector3(30, 0, 0));
    EXPECT_EQ(pixel(15, 15), Color32(0, 0, 0));
    EXPECT_EQ(pixel(45, 15), Color32(255, 0, 0));
    EXPECT_GT(Screen::version(), version);
    other->sceneObject().destroyNow();
    EXPECT_EQ(pixel(65, 45), Color32(0, 0, 0));
    one->setMaterial(create<Material>(Shader::find("dorvo/DorvoUINoDepthTestShader")));
    EXPECT_EQ(pixel(45, 15), Color32(255, 0, 0));
    // Only the material changes here, not the graphic that uses it, and the picture must still
    // follow.
    one->material()->set("_ClipRectMask", Vector4(-1, -1, -0.5f, 1));
    EXPECT_EQ(pixel(45, 15), Color32(0, 0, 0));
}

// Makes random changes, drawing after each, and compares the picture with one drawn from nothing.
// The fixed seed lets a failing round be repeated, and the translucent colours reveal an area that
// was painted twice or not cleared first.
TEST_F(CanvasTest, WhatIsDrawnPieceByPieceIsWhatIsDrawnAtOnce) {
    Random::seed(1);
    auto any = [](float end) { return Random::between(0, end); };
    std::vector<Ref<Image>> images;
    for (int i = 0; i < 12; ++i)
        images.push_back(image({any(90), any(70), 5 + any(30), 5 + any(30)}, {any(1), any(1), any(1), any(1)}));
    // Puts one image under another's mask, so that clipping also takes part in the random changes.
    images[3]->sceneObject().add<RectMask>();
    images[4]->transform().setParent(images[3]->owner()->rectTransform());
    Ref<Text> text = SceneObject::makeRect("text", root->rectTransform())->add<Text>();
    for (int round = 0; round < 150; ++round) {
        Ref<Image> one = images[Random::whole(0, 12)];
        switch (Random::whole(0, 7)) {
            case 0: one->transform().setLocalPosition({any(100) - 50, any(80) - 40, 0}); break;
            case 1: one->setColor({any(1), any(1), any(1), any(1)}); break;
            case 2: one->setEnabled(!one->isEnabled()); break;
            case 3: one->transform().moveToLast(); break;
            case 4: one->transform().setLocalEulerAngles({0, 0, any(90)}); break;
            case 5:
                one->setSprite(one->sprite() ? nullptr
                                             : create<Sprite>(create<Texture2D>(Picture(9, 9, {0, 90, 200, 99}))));
                break;
            case 6: text->setText(std::to_string(round)); break;
        }
        Screen::draw();
        Picture pieces = Screen::picture();
        // The size has to differ for a moment, since the aim is to return to 100 by 80 with
        // nothing kept from earlier rounds.
        Screen::setSize(10, 10);
        Screen::setSize(100, 80);  // forgets what was drawn
        Screen::draw();
        ASSERT_EQ(pieces.pixels, Screen::picture().pixels) << round;
    }
}

/// Writes its text again whenever its vertices are marked, as the widget that keeps spaces together does.
TEST_F(CanvasTest, TheDirtyNoticeMayChangeTheTextAgain) {
    Ref<Text> text = SceneObject::makeRect("text", root->rectTransform())->add<Text>();
    // Setting the text inside the notice can raise the notice again. The nested call finds no
    // plain space left and sets the same words, so the chain ends only if unchanged text raises no
    // further notice.
    text->listenToDirtyVertices([text = text.get()] {
        std::string words = text->text();
        for (std::size_t at; (at = words.find(' ')) != words.npos;) words.replace(at, 1, "\u00a0");
        text->setText(words);
    });
    text->setText("no break here");
    EXPECT_EQ(text->text(), "no\u00a0break\u00a0here");
}

/// A full mesh of its own, for the tests of what graphics ask of their subclasses.
class Ring : public MaskableGraphic {
public:
    static void describe(ClassOf<Ring>& it) { it.extends<MaskableGraphic>(); }
    int built = 0;

protected:
    // Counts its calls, so that tests can tell a rebuild from a mere draw, and fills a strip 2
    // units wide along the left edge.
    void buildMesh(VertexList& mesh) override {
        ++built;
        Rect rect = rectTransform().rect();
        mesh.addRect({rect.x, rect.y, 2, rect.height}, color());
    }
};

TEST_F(CanvasTest, AGraphicIsBuiltOnceAFrameAndWhenItsRectangleChanges) {
    Ref<Ring> ring = SceneObject::makeRect("ring", root->rectTransform())->add<Ring>();
    // Marking only notes that the mesh is out of date; the three marks lead to a single build at
    // the next draw.
    for (int i = 0; i < 3; ++i) ring->markVerticesDirty();
    pixel(0, 0);
    EXPECT_EQ(ring->built, 1);
    pixel(0, 0);
    EXPECT_EQ(ring->built, 1);
    ring->rectTransform().setSizeDelta({30, 30});
    pixel(0, 0);
    EXPECT_EQ(ring->built, 2);
}

TEST_F(CanvasTest, PlacesThatAreNoNumbersDoNoHarm) {
    Ref<Image> lost = image({10, 10, 20, 20}, red), other = image({50, 10, 20, 20}, green);
    lost->sceneObject().add<RectMask>();
    image({0, 0, 10, 10}, blue, lost->owner());
    // Setters refuse such numbers, but the largest scale makes corners endless, and no numbers once it is turned.
    float largest = std::numeric_limits<float>::max();
    // Half of 20 times the largest float overflows to infinity, and turning that subtracts
    // infinities, which gives no number. At 1e30 the corners stay finite, so red really covers the
    // screen and (95, 75) turns red. Green is the later sibling and must stay on top in all four
    // cases.
    for (auto [scale, angle] : {std::pair{largest, 45.0f}, {largest, 0}, {0, 0}, {1e30f, 0}}) {
        lost->transform().setLocalScale(Vector3(scale));
        lost->transform().setLocalEulerAngles({0, 0, angle});
        EXPECT_EQ(pixel(95, 75), scale == 1e30f ? Color32(255, 0, 0) : Color32(0, 0, 0));
        EXPECT_EQ(pixel(60, 15), Color32(0, 255, 0));
    }
}

TEST_F(CanvasTest, CamerasTurnPointsThereAndBack) {
    Ref<Camera> camera = SceneObject::make("camera")->add<Camera>();
    camera->transform().setPosition({1, 2, -5});
    camera->transform().setLocalEulerAngles({20, 30, 0});
    for (bool orthographic : {false, true}) {
        camera->orthographic = orthographic;
        Vector3 world(1.5f, 0.5f, 4), screen = camera->worldToScreen(world);
        EXPECT_LT(glm::distance(camera->screenToWorld(screen), world), 1e-3f);
        EXPECT_LT(glm::distance(camera->viewportToWorld(camera->worldToViewport(world)), world), 1e-3f);
        Ray ray = camera->screenToRay(Vector2(screen));
        // The cross product vanishes when the point lies on the ray's line, so this holds for any
        // distance along it.
        EXPECT_LT(glm::length(glm::cross(world - ray.origin, ray.direction)), 1e-3f);
    }
    // Unturned at (1, 2, -5), the camera has the point (2, 3, 0) one unit right, one up and five
    // ahead: past the screen's middle at (50, 40), with a depth of 5.
    camera->transform().setLocalEulerAngles({0, 0, 0});
    EXPECT_GT(camera->worldToScreen({2, 3, 0}).x, 50);  // x to the right, y up, z away
    EXPECT_GT(camera->worldToScreen({2, 3, 0}).y, 40);
    EXPECT_FLOAT_EQ(camera->worldToScreen({2, 3, 0}).z, 5);
}

TEST_F(CanvasTest, ScriptsBuildAScreen) {
    // Has to run before the loop, which hands the scripts the classes found in the registry.
    registerEngineClasses();
    Ref<ScriptState> scripts = create<ScriptState>();
    for (const ClassInfo* info : ClassRegistry::all()) scripts->registerClass(*info);
    // Goes through constructors, properties, methods and lookups from a script, finding the
    // fixture's root by its name. The amount 0.25 is exact in binary, so it comes back as the same
    // text.
    constexpr const char* chunk = R"(
        local Engine = Engine or _G
        local texture = Engine.Texture2D.New(2, 1)
        texture.name = "two"
        texture:Apply()
        local picture = Engine.SceneObject.New("picture")
        picture.transform:SetParent(Engine.SceneObject.Find("UI Root").transform, false)
        local image = picture:AddComponent("RawImage")
        image.texture = texture
        image:SetNativeSize()
        image.material = Engine.Material.New(Engine.Shader.Find("dorvo/DorvoUIShader"))
        image.material:SetFloat("_Amount", 0.25)
        local label = Engine.SceneObject.New("label"):AddComponent("Text")
        label.text = "ab"
        label:SetVerticesDirty()
        assert(Engine.Shader.Find("no such shader") == nil)
        assert(image.canvasRenderer:GetAlpha() == 1)
        return image.mainTexture.name .. " " .. image.mainTexture.width .. " " ..
               image.material:GetFloat("_Amount") .. " " .. tostring(label.preferredWidth > 10) .. " " .. Engine.Screen.width
    )";
    EXPECT_EQ(scripts->run(chunk, "=test").toText(), "two 2 0.25 true 100");
    scripts->close();
}

TEST_F(CanvasTest, ATextIsNotBuiltWhileItsMaskHidesIt) {
    Ref<Image> window = image({10, 10, 50, 50}, red);
    window->sceneObject().add<RectMask>();
    Ref<Text> text = SceneObject::makeRect("text", Ref<Transform>(&window->transform()))->add<Text>();
    text->rectTransform().setSizeDelta({50, 20});
    // Moves the text, draws, and tells whether a mesh exists. With centred anchors the window
    // reaches 25 units up from its middle, so a text 20 high spans 140 to 160 at height 150, out
    // of sight, and 20 to 40 at height 30, partly inside.
    auto isBuiltAt = [&](float height) {
        text->rectTransform().setAnchoredPosition({0, height});
        Screen::draw();
        return !text->mesh().vertices.empty();
    };
    text->setText("1\n2\n3\n4\n5\n6\n7\n8\n9\n10");
    EXPECT_FALSE(isBuiltAt(150));
    EXPECT_TRUE(isBuiltAt(30));
    text->setVerticalOverflow(VerticalOverflow::overflow);
    EXPECT_TRUE(isBuiltAt(150));  // its last lines hang into the window
    // A single line no longer reaches down to the window, so the mesh built for ten lines must be
    // gone after the draw.
    text->setText("1");
    EXPECT_FALSE(isBuiltAt(150));
}

}  // namespace
}  // namespace dorvo
