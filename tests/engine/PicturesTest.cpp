// Whole screens, compared with pictures that a person has looked at.
#include <gtest/gtest.h>

#include <cmath>

#include "engine/drawing/Screen.h"
#include "engine/drawing/renderers/LineRenderer.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/drawing/renderers/SpriteRenderer.h"
#include "engine/object/ClassOf.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/Outline.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/RectMask.h"
#include "engine/ui/Text.h"
#include "support/Pictures.h"

namespace dorvo {
namespace {

using testing::screenLooksLike;

constexpr Color white{1, 1, 1, 1}, night{0.12f, 0.13f, 0.2f, 1}, gold{1, 0.8f, 0.3f, 1}, teal{0.2f, 0.6f, 0.6f, 1};

/// A button with round corners, a light rim and a shading from top to bottom.
Ref<Sprite> buttonSprite(int size = 48) {
    Picture picture(size, size);
    float radius = size / 3.0f;
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            // How far a coordinate reaches into the rounded zone at either end, and zero between
            // the two. For size 48 the zones are 16 wide: 0.5 and 47.5 both give 15.5, while 24
            // gives 0.
            auto beyond = [&](float at) { return std::max(std::max(radius - at, at - (size - radius)), 0.0f); };
            // Depth inside the outline, negative outside it. Halfway up the left side it is 16 -
            // 15.5 = 0.5, which makes an alpha of 127; in the corner it is 16 - 21.9, which is
            // clamped to 0.
            float edge = radius - std::hypot(beyond(x + 0.5f), beyond(y + 0.5f));
            // Pixels less than 4 deep form the rim. Further in, the shade climbs with y, by 100
            // over the whole height.
            int shade = edge < 4 ? 250 : 110 + y * 100 / size;
            picture.at(x, y) = {shade, shade * 3 / 4, 90, int(std::clamp(edge * 255, 0.0f, 255.0f))};
        }
    // The corner radius serves as the border on all four sides, so that slicing leaves the round
    // corners unstretched.
    return create<Sprite>(create<Texture2D>(std::move(picture)), Rect{0, 0, float(size), float(size)}, Vector2(0.5f),
                          Vector4(radius));
}

/// An arrow to the upper right on a chequered ground: mirrored, turned or cut off it looks wrong at once.
Ref<Texture2D> arrowTexture(int size = 64) {
    Picture picture(size, size);
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            // Squares of 8 pixels, which the arrow covers where the two meet.
            bool dark = (x / 8 + y / 8) % 2;
            // The shaft is a band along the diagonal, the head a triangle in the corner where x
            // and y are high. The 36 does not grow with the size, so in a larger picture the head
            // keeps its pixels and not its share.
            bool shaft = std::abs(x - y) < 5 && x > 8 && x<size - 10, head = x> size / 2 && y > size / 2 &&
                         x + y > size * 2 - 36;
            picture.at(x, y) = shaft || head ? Color32(230, 60, 40)
                               : dark        ? Color32(190, 200, 210)
                                             : Color32(240, 240, 240);
        }
    return create<Texture2D>(std::move(picture));
}

// GoogleTest builds the fixture anew for each test, so each begins with a root of its own that
// carries a canvas and a dark ground over the whole screen. The helpers hang graphics below that
// root unless they are given another parent. A test ends with the name of the picture that its
// screen has to match.
class PicturesTest : public ::testing::Test {
protected:
    // The root exists by now, since members are initialized before this body runs. The ground is
    // placed first, so that whatever a test adds comes after it in the tree.
    PicturesTest() {
        Screen::setSize(320, 240);
        root->add<Canvas>();
        place<Image>({0, 0, 320, 240})->setColor(night);
    }

    /// From the top left, as one reads.
    template <class T>
    Ref<T> place(Rect at, const Ref<SceneObject>& below = nullptr) {
        // The insets count from the edges of the parent, so a negative offset sticks out of it.
        // The masks are tested with that.
        Ref<SceneObject> object = SceneObject::makeRect("graphic", (below ? below : root)->rectTransform());
        object->rectTransform()->setInset(RectTransform::Edge::left, at.x, at.width);
        object->rectTransform()->setInset(RectTransform::Edge::top, at.y, at.height);
        return object->add<T>();
    }
    // The sprite may be null: the rows of the list have nothing but their colour.
    Ref<Image> image(Rect at, const Ref<Sprite>& sprite, Color color = white, const Ref<SceneObject>& below = nullptr) {
        Ref<Image> image = place<Image>(at, below);
        image->setSprite(sprite);
        image->setColor(color);
        return image;
    }
    Ref<Text> text(Rect at, const std::string& words, int size, TextAnchor anchor = TextAnchor::middleCenter,
                   const Ref<SceneObject>& below = nullptr) {
        Ref<Text> text = place<Text>(at, below);
        text->setText(words);
        text->setFontSize(size);
        text->setAlignment(anchor);
        return text;
    }

    // The helpers look it up at each call, so a test may put another root here.
    Ref<SceneObject> root = SceneObject::makeRect("UI Root");
};

TEST_F(PicturesTest, Images) {
    Ref<Sprite> button = buttonSprite(), arrow = create<Sprite>(arrowTexture());
    image({10, 10, 48, 48}, button);
    // Less room than the two borders of 16 need together.
    image({70, 10, 24, 24}, button);
    image({100, 10, 90, 90}, button)->setType(Image::Type::simple);
    image({200, 10, 110, 50}, button)->setType(Image::Type::sliced);
    // A square picture in a box of 110 by 30: keeping its shape, it can be no wider than 30.
    image({200, 70, 110, 30}, arrow)->setPreservesAspect(true);
    float x = 10;
    // The methods stand side by side, from x = 10 to x = 250 in steps of 60. At 0.7 each of them
    // has a cut to show, and the arrow tells from which end the filling began.
    for (Image::Fill method : {Image::Fill::horizontal, Image::Fill::vertical, Image::Fill::radial90,
                               Image::Fill::radial180, Image::Fill::radial360}) {
        Ref<Image> part = image({x, 110, 50, 50}, arrow);
        part->setType(Image::Type::filled);
        part->setFillMethod(method);
        part->setFillAmount(0.7f);
        x += 60;
    }
    image({10, 170, 120, 60}, arrow)->setType(Image::Type::tiled);
    image({150, 175, 50, 50}, arrow)->transform().setLocalEulerAngles({0, 0, 30});
    Ref<RawImage> scrolled = place<RawImage>({230, 170, 80, 60});
    scrolled->setTexture(arrowTexture());
    // The rectangle below runs to 1.75 across and to 1.25 upwards, so the texture has to repeat.
    // It was made for this image alone, and the others keep their own wrap.
    scrolled->texture()->setWrap(Texture::Wrap::repeat);
    scrolled->setUvRect({0.5f, 0.25f, 1.25f, 1});
    EXPECT_TRUE(screenLooksLike("images"));
}

TEST_F(PicturesTest, TextsInTwoScripts) {
    text({10, 5, 300, 30}, "Welcome back, traveller!", 22);
    text({10, 35, 300, 30}, "欢迎回来，旅行者！", 22)->setColor(gold);
    // Both scripts in a paragraph too long for one line: Latin words should stay whole, while
    // Chinese may break between characters but not before a comma or a full stop.
    text({10, 70, 145, 110}, "Mixed 混排的文字 wraps where <b>people</b> would <i>break</i> it，标点不在行首。", 15,
         TextAnchor::upperLeft);
    // The colour tag stays open while the size tag inside it is closed, and a line break follows.
    // Faulty markup must still give a steady picture.
    text({165, 70, 145, 110}, "<color=#ff8866>Unclosed <size=24>大字</size>\nright and low", 15,
         TextAnchor::lowerRight);
    Ref<Text> outlined = text({10, 185, 145, 45}, "Outlined 描边", 20);
    outlined->setColor(gold);
    outlined->sceneObject().add<Outline>()->setColor({0.4f, 0, 0, 1});
    Ref<Text> fitted = text({165, 185, 145, 45}, "As large as it may be 尽量大", 10);
    fitted->setBestFit(true);
    EXPECT_TRUE(screenLooksLike("texts"));
}

TEST_F(PicturesTest, AListBehindNestedMasks) {
    Ref<Image> window = image({30, 20, 260, 200}, buttonSprite(), teal);
    window->setType(Image::Type::sliced);
    Ref<SceneObject> view = SceneObject::makeRect("view", window->owner()->rectTransform());
    view->rectTransform()->setSizeDelta({220, 150});
    view->add<RectMask>();
    // The rows begin 15 above the view, 40 apart, so their tops lie at -15, 25, 65, 105, 145 and
    // 185. In a view 150 high the first is cut, the fifth shows 5 units and the sixth lies wholly
    // outside.
    for (int row = 0; row < 6; ++row) {
        Ref<SceneObject> line = image({0, row * 40.0f - 15, 220, 36}, nullptr, {1, 1, 1, 0.2f}, view)->owner();
        text({50, 0, 160, 36}, "第 " + std::to_string(row + 1) + " 行 row", 18, TextAnchor::middleLeft, line);
        // A second mask within the first. In the top row the hole reaches from -12 to 18, so there
        // both masks have to cut at once.
        Ref<SceneObject> hole = SceneObject::makeRect("hole", line->rectTransform());
        hole->rectTransform()->setInset(RectTransform::Edge::left, 8, 30);
        hole->rectTransform()->setInset(RectTransform::Edge::top, 3, 30);
        hole->add<RectMask>();
        // Larger than the hole by 10 on every side, so an edge of this picture that shows means
        // that the inner mask failed.
        image({-10, -10, 50, 50}, create<Sprite>(arrowTexture()), white, hole);
    }
    EXPECT_TRUE(screenLooksLike("masks"));
}

TEST_F(PicturesTest, NestedCanvasesInTheirOrder) {
    // Makes a card with a canvas of its own below the root's. The name on it says where it
    // belongs, so a wrong order can be read off the picture.
    auto card = [&](float x, float y, Color color, const std::string& name, int order) {
        Ref<Image> card = image({x, y, 130, 90}, buttonSprite(), color);
        card->setType(Image::Type::sliced);
        text({0, 0, 130, 90}, name, 18, TextAnchor::middleCenter, card->owner());
        Ref<Canvas> canvas = card->sceneObject().add<Canvas>();
        canvas->setSortingOrder(order);
        // Order 0 stands for a card that does not override, and so keeps its place in the tree.
        canvas->setOverridesSorting(order != 0);
        return card;
    };
    // The highest card comes first in the tree, and the second overlaps all the others. Drawn in
    // plain tree order, the first would lie under the second.
    card(20, 20, {1, 0.5f, 0.5f, 1}, "top: 1100", 1100);
    card(60, 70, {0.5f, 1, 0.5f, 1}, "middle: 999", 999);
    card(100, 120, {0.5f, 0.5f, 1, 1}, "in the tree", 0);
    card(170, 60, {1, 1, 0.5f, 1}, "low: -1", -1);
    EXPECT_TRUE(screenLooksLike("sorting"));
}

TEST_F(PicturesTest, ShadersOfTheUi) {
    Ref<Sprite> button = buttonSprite(64), arrow = create<Sprite>(arrowTexture());
    // Gives the image a material of its own and returns it, so that values set for one image leave
    // its neighbours alone.
    auto with = [&](Ref<Image> image, const char* shader) {
        Ref<Material> material = create<Material>(Shader::find(shader));
        image->setMaterial(material);
        return material;
    };
    image({10, 10, 64, 64}, arrow);
    with(image({84, 10, 64, 64}, arrow), "dorvo/DorvoUIShader");
    Picture noise(32, 32);
    // Waves in the red channel only, between 7 and 247: i % 32 is the column and i / 32 the row.
    for (int i = 0; i < 32 * 32; ++i)
        noise.pixels[i] = Color32(127 + int(120 * std::sin(i % 32 * 0.7f) * std::sin(i / 32 * 0.5f)), 0, 0);
    Ref<Texture2D> pattern = create<Texture2D>(std::move(noise));
    // The same picture at amounts of 0, 0.3, 0.6 and 0.9, from left to right.
    for (int step = 0; step < 4; ++step) {
        Ref<Material> dissolving =
            with(image({10.0f + step * 74, 84, 64, 64}, arrow), "dorvo/DorvoUIDissolveEffectShader");
        dissolving->set("_DissolveTex", pattern);
        dissolving->set("_Amount", step * 0.3f);
    }
    with(image({158, 10, 64, 64}, arrow), "dorvo/DorvoUINoDepthTestShader")
        ->set("_ClipRectMask", Vector4(0.1f, 0.5f, 0.3f, 0.85f));
    // A sprite whose transparency lies in a texture apart: without the right material it is a full square.
    Ref<Sprite> split = create<Sprite>(arrowTexture());
    // Black and white in place of alpha. The button was made at 64 so that its pixels match these
    // one for one by index.
    Picture shape(64, 64);
    for (int i = 0; i < 64 * 64; ++i)
        shape.pixels[i] = button->texture()->pixels()[i].a > 0 ? Color32(255, 255, 255) : Color32(0, 0, 0);
    split->setAlphaTexture(create<Texture2D>(std::move(shape)));
    image({10, 160, 64, 64}, split);
    image({84, 160, 64, 64}, split)->setMaterial(Material::alphaSplit());
    image({158, 160, 96, 64}, split)->setMaterial(Material::alphaSplit());
    EXPECT_TRUE(screenLooksLike("shaders"));
}

/// A cube with a shade for each side.
VertexList cube() {
    VertexList cube;
    for (int axis = 0; axis < 3; ++axis)
        for (float side : {-1.0f, 1.0f}) {
            std::array<Vertex, 4> corners;
            constexpr Vector2 square[]{{-1, -1}, {-1, 1}, {1, 1}, {1, -1}};
            for (int i = 0; i < 4; ++i) {
                // The axis is held at the side, and the square fills the other two in turn: for
                // axis 1 its x goes to z and its y to x. Both sides use the same order of corners,
                // so seen from outside one of them winds the other way round.
                corners[i].position[axis] = side;
                corners[i].position[(axis + 1) % 3] = square[i].x;
                corners[i].position[(axis + 2) % 3] = square[i].y;
                corners[i].uv = (square[i] + 1.0f) / 2.0f;
                // Red and green are 120, 180 or 240 by the axis, and blue tells the two sides of
                // an axis apart.
                int shade = 120 + axis * 60;
                corners[i].color = {shade, shade, side > 0 ? 255 : 150};
            }
            cube.addQuad(corners);
        }
    return cube;
}

TEST_F(PicturesTest, TheWorldBehindTheCanvas) {
    // The canvas of the fixture goes at once, dark ground included. It would otherwise lie on the
    // screen together with the one made further down.
    root->destroyNow();
    Ref<SceneObject> eye = SceneObject::make("camera");
    Ref<Camera> camera = eye->add<Camera>();
    eye->transform().setPosition({0, 3, -6});
    eye->transform().setLocalEulerAngles({25, 0, 0});
    Ref<Material> solid = create<Material>(
        create<Shader>("solid", std::vector<Shader::Pass>{{{}, Shader::Blend::opaque, true, true}}, 2000));
    solid->set("_MainTex", arrowTexture());
    Ref<Mesh> mesh = create<Mesh>();
    mesh->setGeometry(cube());
    // The centres are 1.7 apart across and 1 in depth, while a cube measures 2. Where they meet,
    // only depth compared pixel by pixel gives the right line.
    for (Vector3 place : {Vector3(-0.8f, 0, 0), Vector3(0.9f, 0.2f, 1)}) {  // they run into one another
        Ref<SceneObject> object = SceneObject::make("cube");
        object->transform().setPosition(place);
        object->transform().setLocalEulerAngles({0, 30, 0});
        Ref<MeshRenderer> renderer = object->add<MeshRenderer>();
        renderer->setMesh(mesh);
        renderer->setSharedMaterial(solid);
    }
    Ref<Mesh> ground = create<Mesh>();
    VertexList lawn;
    // It spans 80 units with uv up to 20, so the picture repeats every 4 units. It begins at z =
    // -20 and the camera stands at -6, so the quad has to be clipped before it is projected.
    lawn.addQuad({Vertex{{-40, -4.5f, -20}, {90, 150, 90}, {0, 0}}, Vertex{{-40, -4.5f, 60}, {90, 150, 90}, {0, 20}},
                  Vertex{{40, -4.5f, 60}, {90, 150, 90}, {20, 20}}, Vertex{{40, -4.5f, -20}, {90, 150, 90}, {20, 0}}});
    ground->setGeometry(lawn);
    Ref<MeshRenderer> floor = SceneObject::make("ground")->add<MeshRenderer>();  // it reaches far behind the camera
    floor->setMesh(ground);
    floor->setSharedMaterial(solid);
    floor->material()->texture("_MainTex")->setWrap(Texture::Wrap::repeat);
    Ref<SceneObject> flag = SceneObject::make("sprite");
    flag->transform().setPosition({2, 1, -1});
    flag->add<SpriteRenderer>()->setSprite(buttonSprite(96));
    Ref<LineRenderer> line = SceneObject::make("line")->add<LineRenderer>();
    line->setPoints({{-3, -1, -2}, {-1, -1.4f, -2}, {1, -1.4f, -2}, {3, 2, 0}});
    line->startWidth = 0.3f, line->endWidth = 0.05f;
    line->startColor = gold, line->endColor = {1, 0, 0, 1};

    // The helpers below hang their graphics on this new root.
    root = SceneObject::makeRect("UI Root");
    Ref<Canvas> canvas = root->add<Canvas>();
    canvas->setMode(Canvas::Mode::camera);
    canvas->setCamera(camera);
    // The centre of the first cube lies 3 * sin 25 + 6 * cos 25 = 6.7 along the view, so the plane
    // cuts through that cube.
    canvas->setPlaneDistance(6.5f);  // the nearer cube stands out of it
    image({20, 20, 150, 200}, buttonSprite(), {1, 1, 1, 0.8f})->setType(Image::Type::sliced);
    text({0, 200, 320, 40}, "The world 世界", 20);
    EXPECT_TRUE(screenLooksLike("world"));
}

}  // namespace
}  // namespace dorvo
