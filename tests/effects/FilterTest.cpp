/*
 * Draws a small fixed scene through the image filters and checks the pixels, usually against the
 * same scene drawn without them. The fixture builds the boards; a test then makes a camera, hangs
 * filters on its object and calls drawn(), which advances the world by one frame before it copies
 * the screen. A reference picture therefore has to be taken before the filter under test is added
 * or switched on. Two tests compare computed numbers instead: the kernels of the bloom and the
 * levels of the grading.
 */
#include <gtest/gtest.h>

#include "config/DorvoCore.h"
#include "effects/filters/Antialiasing.h"
#include "effects/filters/Bloom.h"
#include "effects/filters/DepthOfField.h"
#include "effects/filters/DorvoPostProcessComp.h"
#include "effects/filters/PostProcessingEffect.h"
#include "effects/steps/HEffectUVAnimWithShader.h"
#include "engine/assets/Resources.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/Texture2D.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "services/DorvoLuaIO.h"
#include "support/Paths.h"
#include "support/Pictures.h"

namespace dorvo {
namespace {

using namespace Tolvane;

/// Chequered boards in front of the origin, each with a lamp: near, at the distance 10, and far.
class FilterTest : public ::testing::Test {
protected:
    FilterTest() {
        // The asset folder is set before the boards are made, because each board looks up its
        // shader by name. The width of 203 is odd on purpose of none of the tests, but it does
        // mean that halving the picture leaves a remainder.
        Folders::set({.packagedAssets = testing::contentFolder()});
        Screen::setSize(203, 200);
        board({-1.2f, 1.2f, 4}, {0.7f, 0.2f, 0.3f});
        board({2, 2, 10}, {0.2f, 0.55f, 0.3f});
        board({0, -8, 30}, {0.3f, 0.4f, 0.8f});
    }

    // The scale grows with the distance, so that each board fills the same angle seen from the
    // origin: 4 / 4.5 is about 0.89 for the near one and 30 / 4.5 about 6.67 for the far one, and
    // size divided by distance is 1 / 4.5 for both.
    static void board(Vector3 place, Color color) {
        Picture squares(16, 16, {20, 20, 30});
        for (int y = 0; y < 16; ++y)
            for (int x = 0; x < 16; ++x)
                if ((x + y) % 2) squares.at(x, y) = color;
        // The lamp is a block of 4 by 4 texels from (6, 6) to (9, 9): i = 5, for example, gives 6
        // + 5 % 4 = 7 and 6 + 5 / 4 = 7.
        for (int i = 0; i < 16; ++i) squares.at(6 + i % 4, 6 + i / 4) = {255, 245, 210};
        Ref<Texture2D> texture = create<Texture2D>(squares);
        // Point sampling keeps the squares hard-edged, so that a blur or a smoothed edge in a
        // picture comes from a filter and not from the texture.
        texture->setFilter(Texture::Filter::point);
        Ref<Material> material = create<Material>(Shader::find("dorvo/DorvoEffectShaderOpaque"));
        material->set("_MainTex", texture);
        Ref<Mesh> mesh = create<Mesh>();
        mesh->setGeometry(VertexList::wholeView());
        Ref<MeshRenderer> renderer = SceneObject::make("board")->add<MeshRenderer>();
        renderer->setMesh(mesh);
        renderer->setSharedMaterial(material);
        renderer->transform().setPosition(place);
        renderer->transform().setLocalScale(Vector3(place.z / 4.5f));
    }

    // Returns the object and not the camera, since the tests add their filters beside the camera
    // on the same object.
    static Ref<SceneObject> camera(Rect viewport = {0, 0, 1, 1}) {
        Ref<Camera> made = SceneObject::make("camera")->add<Camera>();
        made->background = {0.1f, 0.1f, 0.18f, 1};
        made->setViewport(viewport);
        return made->owner();
    }

    /// With all its filters off.
    static Ref<PostProcessingEffect> effectOn(const Ref<SceneObject>& object) {
        // A new component has bloom and depth of field switched on, so both are switched off here
        // and a test enables just what it wants to see.
        Ref<PostProcessingEffect> effect = object->add<PostProcessingEffect>();
        effect->EnableFastBloom(false);
        effect->EnableDof(false);
        return effect;
    }

    // Each call runs a whole frame, so two calls in a row show two successive states of anything
    // that is animated.
    static std::vector<Color32> drawn() {
        World::frame();
        return Screen::picture().pixels;
    }
};

TEST_F(FilterTest, EachDoesWhatItsNameSays) {
    Screen::setSize(720, 480);
    // Six cells of 240 by 240 pixels in two rows of three. For i = 4 the column is 4 % 3 = 1 and
    // the viewport starts at (1/3, 0).
    auto cell = [](int i) { return camera({i % 3 / 3.0f, i < 3 ? 0.5f : 0, 1 / 3.0f, 0.5f}); };
    // The first cell carries no filter and shows the bare scene for comparison.
    cell(0);
    effectOn(cell(1))->EnableFastBloom(true);
    cell(2)->add<DorvoPostProcessComp>()->blurIterations = 3;
    Ref<PostProcessingEffect> graded = effectOn(cell(3)), focused = effectOn(cell(4)), all = effectOn(cell(5));
    for (const Ref<PostProcessingEffect>& effect : {graded, all}) {
        effect->EnableColorGrading(true);
        effect->GetColorGradingFilter()->Shadows = {0.4f, 0.7f, 1, 0.65f};
        effect->GetColorGradingFilter()->Hilights = {1, 0.4f, 0, 0.5f};
        effect->GetColorGradingFilter()->ContrastRatio = 0.1f;
    }
    for (const Ref<PostProcessingEffect>& effect : {focused, all}) {
        effect->EnableDof(true);
        // The depth of 10 is the distance of the middle board, which leaves the near and the far
        // one to be blurred.
        effect->GetDofFilter()->Depth = 10;
        effect->GetDofFilter()->Range = 6;
    }
    all->EnableFastBloom(true);
    all->GetDofFilter()->Iterations = 6;
    World::frame();
    EXPECT_TRUE(testing::screenLooksLike("filters"));
}

TEST_F(FilterTest, TheScriptsDepthOfFieldBlursWhileItIsEnabled) {
    DorvoCore::battleMiddleCam = camera()->get<Camera>();
    std::vector<Color32> plain = drawn();
    Ref<DepthOfField> effect = DorvoLuaIO::addDepthOfField();
    // Asking again must give back the component that is there. A second one on the camera would go
    // on blurring after the first is disabled below.
    EXPECT_EQ(DorvoLuaIO::addDepthOfField(), effect);
    EXPECT_FALSE(drawn() == plain);
    effect->setEnabled(false);
    EXPECT_TRUE(drawn() == plain);
}

TEST_F(FilterTest, TheScriptsBloomIsThatOfTheChainAndRestsWithoutItsShader) {
    Ref<SceneObject> object = camera();
    std::vector<Color32> plain = drawn();
    Ref<PostProcessingEffect> chain = effectOn(object);
    chain->EnableFastBloom(true);
    std::vector<Color32> glowing = drawn();
    // The bloom of the chain goes off before the separate component comes, otherwise the glow
    // would be applied twice and the pictures could not match.
    chain->EnableFastBloom(false);
    Ref<Bloom> bloom = object->add<Bloom>();
    // The comparison with the plain picture rules out that both agree merely because neither did
    // anything.
    EXPECT_TRUE(drawn() == glowing && glowing != plain);

    // The component is off while the loaded material loses its shader. Switching it on again must
    // then fail, leaving it disabled and the picture plain.
    bloom->setEnabled(false);
    Resources::load<Material>("PostEffects/FastBloom")->setShader(nullptr);
    bloom->setEnabled(true);
    EXPECT_TRUE(!bloom->isEnabled() && drawn() == plain);
}

TEST_F(FilterTest, BloomLeavesAPastelSceneItsColours) {
    for (bool isSimple : {false, true}) {
        Ref<SceneObject> object = camera();
        object->get<Camera>()->background = {0.66f, 0.85f, 0.56f, 1};
        // The first pixel lies in a corner, where the background shows and no board covers it.
        Color32 plain = drawn().front();
        if (isSimple)
            object->add<DorvoPostProcessComp>();
        else
            object->add<Bloom>();
        Color32 glowing = drawn().front();
        EXPECT_GT(glowing.g, plain.g) << isSimple;
        // The background has a green of about 217 and a blue of about 143. A glow that washed out
        // to white would bring both to 255, so a gap of more than 30 shows that the hue survives.
        EXPECT_GT(glowing.g, glowing.b + 30) << isSimple;
        // The camera goes at once, so that it does not draw in the next round as well.
        object->destroyNow();
    }
}

TEST_F(FilterTest, AntialiasingBringsSlantingEdgesNearerToAFinerDrawing) {
    // Upright squares have edges along the pixel rows, which show no steps; turning the boards by
    // 17 degrees makes them slant.
    for (const Ref<Renderer>& one : Renderer::all()) one->transform().setEulerAngles({0, 0, 17});
    Ref<SceneObject> object = camera();
    constexpr int size = 300, finer = 3;
    Screen::setSize(size * finer, size * finer);
    std::vector<Color32> fine = drawn();
    Screen::setSize(size, size);
    // Sums the squared differences in green between a fresh drawing and the fine one, in which a
    // block of 3 by 3 pixels stands for each pixel. For i = 301 and part = 5 the row is 1 * 3 + 1
    // = 4 and the column 1 * 3 + 2 = 5, thus the index 4 * 900 + 5 = 3605.
    auto error = [&] {
        double sum = 0;
        for (int i = 0; Color32 pixel : drawn()) {
            double wanted = 0;
            for (int part = 0; part < finer * finer; ++part)
                wanted += fine[(i / size * finer + part / finer) * size * finer + i % size * finer + part % finer].g;
            sum += std::pow(pixel.g - wanted / (finer * finer), 2);
            ++i;
        }
        return sum;
    };
    double stepped = error();
    Ref<Antialiasing> effect = object->add<Antialiasing>();
    EXPECT_LT(error(), stepped * 0.7);
    // With the threshold at 1 no edge is strong enough to be smoothed, so the error has to be
    // exactly the one without the effect.
    effect->edgeThreshold = 1;
    EXPECT_EQ(error(), stepped);
}

TEST_F(FilterTest, TheEffectShaderScrollsItsSecondTextureByItself) {
    // A step of 0.25 s and a scroll of 2 per second move the texture by 0.5 each frame.
    Clock::setStep(0.25);
    Picture halves(2, 1, {255, 255, 255});
    halves.at(0, 0) = {0, 0, 0};
    Ref<Texture2D> second = create<Texture2D>(halves);
    second->setFilter(Texture::Filter::point);
    // The offset leaves the range from 0 to 1, so the texture has to repeat.
    second->setWrap(Texture::Wrap::repeat);
    camera();
    std::vector<Color32> plain = drawn();
    for (const Ref<Renderer>& one : Renderer::all()) {
        one->sharedMaterial()->set("_MainTex2", second);
        one->sceneObject().add<HEffectUVAnimWithShader>()->mainTex2Scroll = {2, 0};
    }
    // Half a texture a frame: what is black in one is lit in the next.
    std::vector<Color32> first = drawn(), next = drawn();
    // The first count shows that the second texture darkens the boards at all. The other takes the
    // brighter of two successive frames, which should be the plain pixel again, as each spot is
    // lit in one of them.
    int darkened = 0, wrong = 0;
    for (std::size_t i = 0; i < plain.size(); ++i) {
        darkened += first[i].g < plain[i].g;
        wrong += std::max(first[i].g, next[i].g) != plain[i].g;
    }
    EXPECT_GT(darkened, 5000);
    EXPECT_LT(wrong, 300) << "only where a pixel lies on the very edge of a square";
}

TEST_F(FilterTest, NeutralSettingsAndZeroDivisorsLeaveTheImageAlone) {
    using Effect = PostProcessingEffect;
    // The name labels a failure and is also the text looked for in the log, so it has to match the
    // wording of the expected warning.
    struct Case {
        const char* name;
        int warnings;
        void (*set)(Effect&);
    };
    const Case cases[] = {
        {"grading", 0, [](Effect& it) { it.EnableColorGrading(true); }},
        {"no lens", 0, [](Effect& it) { it.EnableDof(true), it.GetDofFilter()->Anim = 0; }},
        {"too dark", 0,
         [](Effect& it) { it.EnableFastBloom(true), it.GetFastBloomFilter()->setLuminanceThreshold(1); }},
        {"switched off", 0, [](Effect& it) { it.sceneObject().add<DorvoPostProcessComp>()->bEnableBloom = false; }},
        {"DownSample", 1, [](Effect& it) { it.EnableDof(true), it.GetDofFilter()->DownSample = 0; }},
        {"Range", 1, [](Effect& it) { it.EnableDof(true), it.GetDofFilter()->Range = 0; }},
        {"gaussStdDev", 1, [](Effect& it) { it.EnableFastBloom(true), it.GetFastBloomFilter()->setGaussStdDev(0); }},
        {"no pixels", 1, [](Effect& it) { it.EnableFastBloom(true), it.GetFastBloomFilter()->setDownSample(60); }},
        {"downsampleSize", 1, [](Effect& it) { it.sceneObject().add<DorvoPostProcessComp>()->downsampleSize = 0; }},
    };
    for (const Case& one : cases) {
        Ref<SceneObject> object = camera();
        std::vector<Color32> plain = drawn();
        int complaints = 0;
        // The listener is in place before the setting is made, so that a warning given by the
        // setter itself would count too.
        int listener =
            log::listen([&](const log::Line& line) { complaints += line.message.find(one.name) != std::string::npos; });
        one.set(*effectOn(object));
        // Two frames are drawn while one warning at the most is allowed: a bad setting is reported
        // once and not in every frame.
        EXPECT_TRUE(drawn() == plain && drawn() == plain) << one.name;
        log::stopListening(listener);
        EXPECT_EQ(complaints, one.warnings) << one.name;
        object->destroyNow();
    }
}

TEST_F(FilterTest, TheComponentRestsWhileNoFilterIsOnAndRemembersWhatIsWanted) {
    Ref<SceneObject> object = camera();
    std::vector<Color32> plain = drawn();
    Ref<PostProcessingEffect> effect = object->add<PostProcessingEffect>();
    EXPECT_TRUE(effect->IsFastBloomEnabled() && effect->IsDofEnabled() && !effect->IsColorGradingEnabled());
    EXPECT_TRUE(object->get<Camera>()->offersDepth);
    EXPECT_FALSE(drawn() == plain);

    // The first call has to return false, otherwise the || would skip the second and the bloom
    // would stay on.
    EXPECT_FALSE(effect->EnableDof(false) || effect->EnableFastBloom(false));
    EXPECT_FALSE(object->get<Camera>()->offersDepth);
    EXPECT_TRUE(drawn() == plain);
    EXPECT_FALSE(effect->isEnabled());
    // Without a filter that is wanted, the component switches itself off again at once, before any
    // frame is drawn.
    effect->setEnabled(true);
    EXPECT_FALSE(effect->isEnabled());

    // The field is written while the component rests. It takes effect when the grading wakes the
    // component, which is why depth of field is on afterwards and bloom is not.
    effect->UseDof = true;
    EXPECT_TRUE(effect->EnableColorGrading(true));
    EXPECT_TRUE(effect->isEnabled() && effect->IsDofEnabled() && !effect->IsFastBloomEnabled());

    Ref<Material> builtIn = Resources::load<Material>("PostEffects/FastBloom");
    // A shader without passes counts as unsupported. Enabling must then report false and also
    // clear the wish in UseFastBloom.
    builtIn->setShader(create<Shader>("unsupported", std::vector<Shader::Pass>()));
    EXPECT_FALSE(effect->EnableFastBloom(true) || effect->UseFastBloom);
}

TEST_F(FilterTest, TheyRunAsBloomThenGradingThenDepthOfField) {
    Ref<SceneObject> object = camera();
    Ref<PostProcessingEffect> effect = object->add<PostProcessingEffect>();
    effect->EnableColorGrading(true);
    effect->GetColorGradingFilter()->ContrastRatio = 0.8f;
    std::vector<Color32> chained = drawn();

    // The camera's picture before any filter is the input of the first one. Each filter writes to
    // a new texture, which the next one reads, and the last must equal the chained picture in
    // every pixel.
    Ref<RenderTexture> image = object->get<Camera>()->depthTexture();
    for (IBaseFilter* filter : std::initializer_list<IBaseFilter*>{
             effect->GetFastBloomFilter().get(), effect->GetColorGradingFilter().get(), effect->GetDofFilter().get()}) {
        Ref<RenderTexture> next = create<RenderTexture>(image->width(), image->height(), 0, image->format());
        filter->Filter(image, next);
        image = next;
    }
    EXPECT_TRUE(image->picture().pixels == chained);
}

TEST_F(FilterTest, TheBloomsKernelsFollowItsSettingsAndTheCamerasSize) {
    Screen::setSize(400, 200);
    Ref<FastBloomFilter> bloom = camera()->add<PostProcessingEffect>()->GetFastBloomFilter();
    // Values below 2 are raised to 2. The last pair leaves 2 in force, on which the numbers below
    // rest.
    for (auto [given, kept] : {std::pair{3, 3}, {1, 2}, {-5, 2}}) {
        bloom->setDownSample(given);
        EXPECT_EQ(bloom->downSample(), kept);
    }
    // These are references, so they show the kernels as they are after each later setter, without
    // being fetched again.
    const FastBloomFilter::Kernel &close = bloom->closeKernel(), &wide = bloom->wideKernel();
    ASSERT_TRUE(close.weights.size() == 7 && wide.weights.size() == 15);
    // The close kernel steps by 0.6 of a pixel at a quarter of the width, 400 / 4 = 100. The wide
    // one steps by 1.2 at an eighth of the height, 200 / 8 = 25.
    EXPECT_FLOAT_EQ(close.horizontal[0], -3 * 0.6f / 100);
    EXPECT_FLOAT_EQ(wide.vertical[14], 7 * 1.2f / 25);
    // 0.19947 is the peak of a normal curve with the deviation 2, that is 1 / (2 * sqrt(2 * pi)).
    EXPECT_NEAR(close.weights[3], 0.19947, 1e-5);
    EXPECT_NEAR(close.weights[0], 0.09132, 1e-5);
    bloom->setGaussMean(1);
    EXPECT_NEAR(wide.weights[14], 0.19947, 1e-5);
    Screen::setSize(200, 200);
    // The kernels take up the new screen size in the course of a frame: 200 / 4 = 50.
    World::frame();
    EXPECT_FLOAT_EQ(close.horizontal[0], -3 * 0.6f / 50);
}

TEST_F(FilterTest, LevelsLeanTowardsTheTintAndShiftTheLightness) {
    struct Case {
        Vector3 tint, lowIn, hiIn, lowOut, hiOut;
    };
    // Read as a mapping of the input range to the output range, the first case lifts red by 0.12,
    // from 0..0.88 to 0.12..1, and lowers green and blue by as much. In the last two the shift is
    // the lightness over 255: 51 / 255 = 0.2, upwards or downwards.
    const Case cases[] = {
        {{0, 100, 0}, {0, 0.12f, 0.12f}, {0.88f, 1, 1}, {0.12f, 0, 0}, {1, 0.88f, 0.88f}},
        {{180, 50, 0}, {0.12f, 0.06f, 0.06f}, {1, 0.94f, 0.94f}, {0, 0.06f, 0.06f}, {0.88f, 0.94f, 0.94f}},
        {{0, 0, 51}, Vector3(0), Vector3(0.8f), Vector3(0.2f), Vector3(1)},
        {{0, 0, -51}, Vector3(0.2f), Vector3(1), Vector3(0), Vector3(0.8f)},
    };
    for (const Case& one : cases) {
        ColorGradingFilter::Levels levels = ColorGradingFilter::GetLevels(one.tint);
        for (auto [found, wanted] : {std::pair{levels.lowIn, one.lowIn},
                                     {levels.hiIn, one.hiIn},
                                     {levels.lowOut, one.lowOut},
                                     {levels.hiOut, one.hiOut}})
            for (int i = 0; i < 3; ++i) EXPECT_NEAR(found[i], wanted[i], 1e-5) << one.tint.x << " " << one.tint.z;
    }
}

}  // namespace
}  // namespace dorvo
