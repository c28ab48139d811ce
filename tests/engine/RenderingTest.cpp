// Cameras: their targets, hooks and effects, and what makes them draw again.
#include <gtest/gtest.h>

#include "engine/drawing/CameraHooks.h"
#include "engine/drawing/CommandList.h"
#include "engine/drawing/CullingGroup.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Sampler.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/renderers/LineRenderer.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/log/Log.h"
#include "engine/object/ClassOf.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/RawImage.h"
#include "support/Errors.h"

namespace dorvo {
namespace {

// The last has no initializer: a Color32 begins as opaque white.
constexpr Color32 black{0, 0, 0}, red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255}, white;

class Hook : public Component, public WillRenderListener {
public:
    static void describe(ClassOf<Hook>& it) { it.extends<Component>(); }
    // Must be set before the next drawing, since calling an empty std::function throws.
    std::function<void(Camera&)> body;
    void onWillRender(Camera& camera) override { body(camera); }
};

class Effect : public Component, public ImageEffect {
public:
    static void describe(ClassOf<Effect>& it) { it.extends<Component>(); }
    using Texture = const Ref<RenderTexture>&;
    std::function<void(Texture, Texture)> body;
    void onRenderImage(Texture source, Texture destination) override { body(source, destination); }
};

// Fails as soon as it is asked for its parts, for whichever camera.
class Broken : public Renderer {
public:
    static void describe(ClassOf<Broken>& it) { it.extends<Renderer>(); }
    std::vector<Part> parts(const Camera&) override { throw Error("broken"); }
};

/// A screen of 40 by 40, and cameras that see 4 by 4 units.
class RenderingTest : public ::testing::Test {
protected:
    // With 4 units on 40 pixels, a unit is 10 pixels and the origin lies at pixel 20. The
    // positions in the tests are worked out from that.
    RenderingTest() { Screen::setSize(40, 40); }
    // The listener holds this fixture by its address, so it must not outlive it.
    ~RenderingTest() override { log::stopListening(listener); }

    static Ref<Camera> camera(float depth = 0, int layer = 0, const Ref<RenderTexture>& target = nullptr) {
        Ref<Camera> camera = SceneObject::make("camera")->add<Camera>();
        camera->transform().setPosition({0, 0, -5});
        // The size is half the height. Standing at z = -5 with planes at 0 and 10, the camera sees
        // z from -5 to 5, and the origin is halfway in depth.
        camera->orthographic = true, camera->orthographicSize = 2;
        camera->nearPlane = 0, camera->farPlane = 10;
        // Transparent, so that a texture keeps the alpha of what is drawn into it.
        camera->background = {0, 0, 0, 0};
        // One layer only, which lets several cameras share a world without seeing each other's
        // things.
        camera->cullingMask = 1 << layer;
        camera->setDepth(depth);
        camera->setTarget(target);
        return camera;
    }
    static Ref<Material> materialOf(Shader::Pass pass, int queue = 3000) {
        return create<Material>(create<Shader>("own", std::vector{pass}, queue));
    }
    // Comes before the default queue of 3000 that materialOf() gives.
    static Ref<Material> solid() { return materialOf({{}, Shader::Blend::opaque, true, true}, 2000); }
    /// Around its object, facing the cameras.
    static Ref<MeshRenderer> square(float side, Color32 color, const Ref<Material>& material, int layer = 0) {
        VertexList geometry;
        geometry.addRect({-side / 2, -side / 2, side, side}, color);
        Ref<MeshRenderer> renderer = SceneObject::make("square")->add<MeshRenderer>();
        renderer->sceneObject().setLayer(layer);
        // A mesh of its own, whereas the material is the caller's and may be shared.
        renderer->setMesh(create<Mesh>());
        renderer->mesh()->setGeometry(geometry);
        renderer->setSharedMaterial(material);
        return renderer;
    }
    // Makes a new root and canvas at each call. At the default side of 40 the image fills the
    // screen.
    static Ref<RawImage> onScreen(const Ref<Texture>& texture, float side = 40) {
        Ref<SceneObject> root = SceneObject::makeRect("UI Root");
        root->add<Canvas>();
        Ref<RawImage> image = SceneObject::makeRect("image", root->rectTransform())->add<RawImage>();
        image->rectTransform().setSizeDelta({side, side});
        image->setTexture(texture);
        return image;
    }
    static Ref<Texture2D> plain(Color32 color) { return create<Texture2D>(Picture(1, 1, color)); }
    // Draws a whole frame before it reads, so hooks and effects run again at each call. To look at
    // several pixels of one frame, read Screen::picture() after the first.
    static Color32 pixel(int x = 20, int y = 20) {
        Screen::draw();
        return Screen::picture().at(x, y);
    }
    // True if another drawing with nothing changed leaves the version as it was.
    static bool standsStill() {
        std::uint64_t version = Screen::version();
        Screen::draw();
        return Screen::version() == version;
    }

    // Declared before the listener that counts in it, and therefore initialized first.
    int errors = 0;
    int listener = log::listen([this](const log::Line& line) { errors += line.kind == log::Kind::exception; });
};

TEST_F(RenderingTest, WhatAPictureShowsIsDrawnBeforeItInTheSameFrame) {
    // The thing is seen in inner, inner in outer, and outer on the screen. A change of colour has
    // to pass through all three within one frame.
    Ref<RenderTexture> inner = create<RenderTexture>(8, 8, 24), outer = create<RenderTexture>(16, 16, 24);
    camera(2, 1, inner), camera(1, 2, outer);  // by their depth they would come in the wrong order
    Ref<MeshRenderer> thing = square(2, white, solid(), 1);
    square(4, white, solid(), 2)->sharedMaterial()->set("_MainTex", inner);
    square(4, white, solid(), 2)->sharedMaterial()->set("_MainTex", outer);  // never sees itself
    onScreen(outer);
    // The thing is 2 units wide and covers pixels 10 to 30, so the point at 2, 2 shows the empty
    // background.
    for (Color32 color : {red, green}) {
        thing->sharedMaterial()->set("_Color", Color(color));
        EXPECT_EQ(pixel(), color);
        EXPECT_EQ(pixel(2, 2), black);
        EXPECT_TRUE(standsStill());
    }
    // Foreign content in a camera's target must not last: the next frame draws it again, and blue
    // never reaches the corner.
    Drawing::clear(inner, blue);
    EXPECT_EQ(pixel(2, 2), black);
    // Lost pixels have to be drawn again too, though nothing in the scene has changed.
    inner->releasePixels();
    EXPECT_EQ(pixel(), green);
}

TEST_F(RenderingTest, WhatIsHalfTransparentLooksTheSameThroughATexture) {
    Ref<RenderTexture> texture = create<RenderTexture>(8, 8);
    camera(0, 1, texture);
    camera()->background = white;
    square(2, {255, 255, 255, 128}, Material::plain(), 1);
    onScreen(texture);
    Screen::draw();
    // The colour must stay full white and not be mixed with the black of the transparent
    // background. Stored as 128 and blended once more over white, it would show as about 191.
    EXPECT_EQ(texture->picture().at(4, 4), Color32(255, 255, 255, 128));
    for (Color32 shown : Screen::picture().pixels) ASSERT_GE(shown.r, 254);  // no grey, and no dark rim
}

TEST_F(RenderingTest, ATextureThatIsNotClearedKeepsWhatWasDrawn) {
    Ref<RenderTexture> trail = create<RenderTexture>(40, 40);
    camera(0, 0, trail)->clear = Camera::Clear::nothing;
    Ref<MeshRenderer> pen = square(1, red, Material::plain());
    Screen::draw();
    // 1.5 units are 15 pixels, which takes the pen from pixel 20 to pixel 35.
    pen->transform().setPosition({1.5f, 0, 0});
    Screen::draw();
    EXPECT_EQ(trail->picture().at(20, 20), red);
    EXPECT_EQ(trail->picture().at(35, 20), red);
    // The pen still stands at pixel 35. Red there would mean that the camera had turned to the
    // screen when it lost its target.
    trail->destroy();
    EXPECT_EQ(pixel(35, 20), black);
    EXPECT_EQ(errors, 0);
}

TEST_F(RenderingTest, AShadowThatIsRecordedJustBeforeRenderingFallsInThatFrame) {
    // The light looks at layer 9, where nothing is, so its depth comes from the recorded commands
    // alone. Its depth of 5 would put it after the eye, which needs its result.
    Ref<Camera> eye = camera(), light = camera(5, 9, create<RenderTexture>(64, 64, 24, RenderTexture::Format::depth));
    light->clear = Camera::Clear::depth;
    light->transform().setPosition({-3, 0, -3});
    // It looks along x and z alike, so a thing at z = -1 throws its shadow one unit to the right
    // on the wall at z = 0: pixel 30.
    light->transform().setLocalEulerAngles({0, 45, 0});
    Ref<CommandList> commands = create<CommandList>();
    light->addCommands(commands);
    // The matrix is taken here, once, so the light must already stand in its place.
    auto receive = [toLight = light->worldToClip()](const DrawItem& item, Shading& shading) {
        shading.valueCount = 3;
        shading.vertexStep = [matrix = toLight * item.toWorld](std::size_t, Vertex& vertex, float* values) {
            // The projection is orthographic and w stays 1, so no division is needed. Across and
            // up, -1 to 1 becomes 0 to 1 for the lookup, while z stays as the depth is stored.
            Vector4 place = matrix * Vector4(vertex.position, 1);
            values[0] = place.x / 2 + 0.5f, values[1] = place.y / 2 + 0.5f, values[2] = place.z;
        };
        shading.coloring = [depth = DepthSampler(item.material->texture("_DepthTex").get())](const PixelBatch& pixels) {
            // Something nearer to the light than this pixel puts it in shadow. The wall itself is
            // not among the commands and cannot shade itself.
            for (int i = 0; i < pixels.count; ++i)
                if (depth.at(pixels.values[0][i], pixels.values[1][i]) < pixels.values[2][i]) pixels.colors[i] = blue;
        };
    };
    square(4, white, materialOf({receive}))->sharedMaterial()->set("_DepthTex", light->target());
    Ref<MeshRenderer> role = square(0.6f, red, solid());
    std::vector<Camera*> heard;
    role->sceneObject().add<Hook>()->body = [&](Camera& camera) {
        heard.push_back(&camera);
        // Emptied first, or the role would also throw its shadow from where it stood before.
        commands->clear();
        commands->drawMesh(role->mesh(), role->transform().localToWorld(), role->sharedMaterial());
    };
    // The role stands at height 0 and then at 1, which are rows 20 and 30. The other row, 50 - y,
    // has to be free of shadow: one that came a frame late would still lie there.
    for (int y : {20, 30}) {
        role->transform().setPosition({0, y / 10.0f - 2, -1});
        EXPECT_EQ(pixel(30, y), blue);
        EXPECT_EQ(Screen::picture().at(20, y), red);
        EXPECT_EQ(Screen::picture().at(30, 50 - y), white);
    }
    Ref<Camera> second = camera(1);
    Screen::draw();
    role->transform().setPosition({9, 0, 0});  // out of sight
    Screen::draw();
    // Three drawings with the role in sight, the third for two cameras. The light does not see its
    // layer, and the last drawing finds it out of sight, so neither calls the hook.
    EXPECT_EQ(heard, (std::vector{eye.get(), eye.get(), eye.get(), second.get()}));
}

TEST_F(RenderingTest, EffectsTakeTheirTurnsOnTheCamerasImageAndLeaveTheUiAlone) {
    testing::expectErrors();
    // Sees nothing and only lays blue over the whole screen, as a ground for the second camera,
    // which clears no colour.
    camera(-1, 5)->background = blue;
    Ref<Camera> eye = camera();
    eye->clear = Camera::Clear::depth;
    // The right half, so the centre of its view is pixel 30 and the red square covers 25 to 35.
    eye->setViewport({0.5f, 0, 0.5f, 1});
    eye->offersDepth = true;
    square(1, red, solid());
    onScreen(plain(white), 4);
    // Adds an effect that sends each pixel through the given function. The material is captured by
    // value, which keeps it alive as long as the effect.
    auto add = [&](Color32 (*change)(Color32)) {
        Ref<Material> material = materialOf({[change](const DrawItem&, Shading& shading) {
            shading.coloring = [change](const PixelBatch& pixels) {
                std::transform(pixels.colors, pixels.colors + pixels.count, pixels.colors, change);
            };
        }});
        Ref<Effect> effect = eye->sceneObject().add<Effect>();
        effect->body = [material](auto& source, auto& destination) {
            Drawing::pass(source, destination, *material, 0);
        };
        return effect;
    };
    // Red becomes green and blue becomes red. The last effect then divides red by 5, so the order
    // of the two shows in the result.
    Ref<Effect> turning = add([](Color32 color) { return Color32(color.b, color.r, color.g); });
    eye->sceneObject().add<Effect>()->body = [&](auto&, auto&) {
        // The square lies 5 away between planes at 0 and 10, which is 0 on a scale from -1 to 1.
        EXPECT_NEAR(DepthSampler(eye->depthTexture().get()).at(0.5f, 0.5f), 0, 1e-4f);
        throw Error("passed over");
    };
    add([](Color32 color) { return Color32(color.r / 5, color.g, color.b); });
    EXPECT_EQ(pixel(30, 20), green);
    EXPECT_EQ(errors, 1);
    // Blue of the first camera, turned to red and divided: 255 / 5 = 51. So effects also get what
    // was drawn before their camera.
    EXPECT_EQ(pixel(30, 2), Color32(51, 0, 0));
    EXPECT_EQ(pixel(10, 2), blue);
    // Within the viewport but on the image of the canvas, which no effect may touch.
    EXPECT_EQ(pixel(21, 20), white);
    turning->setEnabled(false);
    EXPECT_EQ(pixel(30, 20), Color32(51, 0, 0));
}

TEST_F(RenderingTest, AMaterialsColourOffsetAndScaleShow) {
    Picture halves(2, 1, white);
    halves.at(1, 0) = blue;
    Ref<RawImage> image = onScreen(create<Texture2D>(halves));
    // A copy, since the plain material is shared and must keep its values.
    Ref<Material> material = create<Material>(*Material::plain());
    image->setMaterial(material);
    // The pixel lies at u = 39.5 / 40, in the blue half. Scaled by 0.2 it falls to about 0.2, in
    // the white one.
    EXPECT_EQ(pixel(39, 20), blue);
    material->setTextureScale("_MainTex", {0.2f, 1});
    EXPECT_EQ(pixel(39, 20), white);
    material->set("_Color", Color(green));
    EXPECT_EQ(pixel(39, 20), green);
    material->setTextureOffset("_MainTex", {0.8f, 0});
    // At the left edge u is now just over 0.8, in the blue half, and blue times green is black.
    EXPECT_EQ(pixel(0, 20), black);
}

TEST_F(RenderingTest, EveryTextureOfAMaterialIsWatched) {
    camera();
    Ref<Material> material = materialOf({[](const DrawItem& item, Shading& shading) {
        // Read only inside the shading, so nothing but the material itself tells that the picture
        // depends on this texture.
        shading.tint = Sampler(item.material->texture("_Decal").get()).at(0, 0);
    }});
    square(2, white, material);
    Ref<Texture2D> decal = plain(red);
    material->set("_Decal", decal);
    EXPECT_EQ(pixel(), red);
    decal->setPixel(0, 0, green);
    decal->apply();
    EXPECT_EQ(pixel(), green);
    // A value that the shading does not read changes nothing on the screen.
    material->set("_Other", 1);
    EXPECT_EQ(pixel(), green);
    decal->destroy();
    // A destroyed texture counts as none, and sampling none gives white.
    EXPECT_EQ(pixel(), white);
    EXPECT_TRUE(standsStill());
}

TEST_F(RenderingTest, WhatFailsIsLeftOutAndDepthHidesNoUi) {
    testing::expectErrors();
    camera();
    SceneObject::make("broken")->add<Broken>();
    square(4, red, materialOf({[](const DrawItem&, Shading&) { throw Error("no shading"); }}));
    Ref<MeshRenderer> near = square(3, green, solid());
    // Only 0.1 in front of the camera, nearer than anything else, and still the canvas comes on
    // top.
    near->transform().setPosition({0, 0, -4.9f});
    near->sceneObject().add<Hook>()->body = [](Camera&) { throw Error("deaf"); };
    onScreen(plain(blue), 10);
    EXPECT_EQ(pixel(), blue);
    // One each from the parts, the shading and the hook. The square whose hook failed is drawn all
    // the same.
    EXPECT_EQ(errors, 3);
    EXPECT_EQ(pixel(10, 10), green);
}

TEST_F(RenderingTest, WhatIsSolidHidesNoGlassInFrontOfItAndACanvasByItsOrder) {
    Ref<Camera> eye = camera();
    Ref<MeshRenderer> wall = square(4, red, solid()), glass = square(2, {0, 0, 255, 128}, Material::plain());
    glass->transform().setPosition({0, 0, -1});
    const Color32 through = pixel();
    EXPECT_TRUE(through.r > 100 && through.b > 100);
    // A higher order brings the wall after the glass, but the glass is nearer and must still show
    // in front.
    wall->setSortingOrder(5);
    EXPECT_EQ(pixel(), through);

    Ref<RawImage> window = onScreen(plain(green), 10);
    auto* canvas = window->sceneObject().getAbove<Canvas>();
    canvas->setMode(Canvas::Mode::camera), canvas->setCamera(eye), canvas->setPlaneDistance(3);
    canvas->setSortingOrder(5);
    EXPECT_EQ(pixel(), green);
    // Beside the canvas, which covers pixels 15 to 25, but still on the glass, which covers 10 to
    // 30.
    EXPECT_EQ(pixel(12), through);
    canvas->setSortingOrder(4);
    // The canvas is nearer, but the wall's order of 5 is above its 4.
    EXPECT_EQ(pixel(), red);
}

TEST_F(RenderingTest, WhatIsSolidOnACanvasHidesNothingInFrontOfThat) {
    for (bool inPerspective : {false, true}) {
        SCOPED_TRACE(inPerspective);
        Ref<Camera> eye = camera();
        // At distance 5 an angle of 43.6 degrees spans 2 * 5 * tan 21.8 = 4 units, as much as the
        // orthographic view. The near plane leaves 0, where a perspective cannot be computed.
        eye->orthographic = !inPerspective, eye->fieldOfView = 43.6f, eye->nearPlane = 0.1f;
        Ref<SceneObject> root = SceneObject::makeRect("UI Root");
        Ref<Canvas> canvas = root->add<Canvas>();
        canvas->setMode(Canvas::Mode::camera), canvas->setCamera(eye), canvas->setPlaneDistance(5);
        auto page = [&](Color color, float width, std::int32_t order) {
            Ref<SceneObject> page = SceneObject::makeRect("page", root->rectTransform());
            page->rectTransform()->setSizeDelta({width, 40});
            RawImage* image = page->add<RawImage>().get();
            image->setColor(color);
            // Without a canvas of its own, the page belongs to the root's.
            if (order == 0) return page;
            page->add<Canvas>()->setOverridesSorting(true);
            page->get<Canvas>()->setSortingOrder(order);
            return page;
        };
        // It stands out of its page, to all sides of it.
        auto coin = [&](Color32 color, float side, const Ref<SceneObject>& page, float nearer = 1) {
            Ref<MeshRenderer> coin = square(side, color, solid());
            // Placed in the world before it gets its parent, and it must stay there: the depth
            // check at the end counts on z = -1.
            coin->transform().setPosition({0, 0, -nearer});
            if (page) coin->transform().setParent(Ref<Transform>(&page->transform()), true);
            return coin;
        };
        // One drawing, read at four columns. Column 1 shows the root page, 8 the big coin, 14 the
        // window and 20 the middle, where the small things lie.
        auto row = [&](int y = 20) {
            Screen::draw();
            std::string seen;
            for (int x : {1, 8, 14, 20}) {
                const Color32 color = Screen::picture().at(x, y);
                seen += color == white ? 'w' : color == red ? 'r' : color == green ? 'g' : color == blue ? 'b' : '-';
            }
            return seen;
        };
        page({1, 1, 1, 1}, 40, 0);
        coin(red, 2.8f, root);
        EXPECT_EQ(row(), "wrrr");
        // Covers pixels 12 to 28. The red coin stands out in front of it, but belongs to a lower
        // canvas.
        Ref<SceneObject> window = page({0, 0, 1, 1}, 16, 100);
        EXPECT_EQ(row(), "wrbb");
        Ref<MeshRenderer> chest = coin(green, 0.8f, window, 0.5f);  // further away than the coin
        EXPECT_EQ(row(), "wrbg");
        // Row 30 lies above the chest, so the window shows there again.
        EXPECT_EQ(row(30), "wrbb");
        EXPECT_TRUE(standsStill());
        Ref<MeshRenderer> light = coin(white, 0.8f, window, 0.2f);  // behind the chest
        light->setSharedMaterial(Material::plain()), light->setSortingOrder(101);
        Ref<SceneObject> tip = page({1, 1, 1, 1}, 4, 100);
        EXPECT_EQ(row(), "wrbw");
        // Beside the tip, which covers 18 to 22. White here would mean that the light shone
        // through the solid chest.
        EXPECT_EQ(Screen::picture().at(17, 20), green);
        chest->setSortingOrder(200);  // above the tip
        EXPECT_EQ(row(), "wrbg");
        Ref<MeshRenderer> wall = coin(green, 1.3f, nullptr, 2);  // on no canvas it hides what is behind it
        EXPECT_EQ(row(), "wrgg");
        wall->sceneObject().destroyNow();
        window->get<Canvas>()->setSortingOrder(0), chest->setSortingOrder(0);
        tip->get<Canvas>()->setOverridesSorting(false);  // on the root, which has the window's number now
        EXPECT_EQ(row(), "wrbw");
        window->setActive(false), tip->setActive(false);
        EXPECT_EQ(row(), "wrrr");
        eye->setTarget(create<RenderTexture>(40, 40, 24));
        Screen::draw();
        // The red coin at z = -1 is the nearest solid thing left, and its depth has to stand in
        // the target, however often canvases started afresh.
        const Vector4 place = eye->worldToClip() * Vector4(0, 0, -1, 1);
        EXPECT_NEAR(DepthSampler(eye->target().get()).at(0.5f, 0.5f), place.z / place.w, 1e-5f);
        // The second round uses the same world, so nothing of the first may stay in it.
        root->destroyNow(), eye->sceneObject().destroyNow();
    }
}

TEST_F(RenderingTest, CamerasMayComeAndGoWhileTheyAreDrawn) {
    Ref<Camera> first = camera(), second = camera(1);
    square(2, red, solid())->sceneObject().add<Hook>()->body = [&](Camera&) {
        // The hook runs again for other cameras and frames, but the change is made once.
        if (!second) return;
        second->sceneObject().destroyNow();
        // Enough new cameras to make a growing list move in memory while it is being walked
        // through. With the first camera they make 21.
        for (int i = 0; i < 20; ++i) camera(-1, 3);
        EXPECT_EQ(Camera::all().size(), 21u);
    };
    EXPECT_EQ(pixel(), red);
    EXPECT_EQ(errors, 0);
}

TEST_F(RenderingTest, ALineTurnsItsBroadSideToEachCamera) {
    // Each camera has a half 20 pixels wide, with the line in the middle at pixel 10 and 30. The
    // points read are 3 pixels beside that.
    camera()->setViewport({0, 0, 0.5f, 1});
    Ref<Camera> beside = camera(1);
    beside->setViewport({0.5f, 0, 0.5f, 1});
    // From here a band turned to the first camera would show just its edge.
    beside->transform().setPosition({-5, 0, 0});
    beside->transform().setLocalEulerAngles({0, 90, 0});
    SceneObject::make("line")->add<LineRenderer>()->setPoints({{0, -1, 0}, {0, 1, 0}});
    EXPECT_EQ(pixel(13, 20), white);
    EXPECT_EQ(pixel(33, 20), white);
    EXPECT_TRUE(standsStill());
}

TEST_F(RenderingTest, ACullingGroupFollowsTheSpheresThatItShares) {
    Ref<Camera> eye = camera();
    eye->orthographic = false, eye->fieldOfView = 90, eye->nearPlane = 1;
    // The list is shared with the group: the loop writes into it and never hands it over again.
    auto spheres = std::make_shared<CullingGroup::Spheres>(1);
    CullingGroup group;
    group.setCamera(eye);
    group.setSpheres(spheres);
    // At distance 5 the view reaches 5 to the side, at 45 degrees. A sphere of radius 1 touches it
    // up to 5 + 1.41 = 6.41, so 6.3 is seen and 6.5 is not. The planes stand at z = -4 and z = 5,
    // so -5.1 and 6.1 are just out and 5.9 is just in.
    for (auto [center, seen] : {std::pair(Vector3(0, 0, 0), true),
                                {{6.3f, 0, 0}, true},
                                {{6.5f, 0, 0}, false},
                                {{0, -6.5f, 0}, false},
                                {{0, 0, -5.1f}, false},
                                {{0, 0, 5.9f}, true},
                                {{0, 0, 6.1f}, false}}) {
        spheres->front() = {center, 1};
        EXPECT_EQ(group.isVisible(0), seen) << center.x << " " << center.y << " " << center.z;
    }
    // An index beyond the list is answered with false.
    EXPECT_FALSE(group.isVisible(1));
}

}  // namespace
}  // namespace dorvo
