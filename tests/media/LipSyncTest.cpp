/*
 * Tests how speech becomes mouth movement, from the arithmetic up to whole models. The first tests
 * check peak finding, filters and vowel choice on small numbers. The others play made voices, or a
 * line with timed lip data, and look at animator states and blend shape weights after a number of
 * frames. The last one reaches a drawn model by class and field names alone, and checks the
 * message for each missing piece.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "../../tools/serving/HttpServer.h"
#include "engine/animation/AnimationClip.h"
#include "engine/drawing/Mesh.h"
#include "engine/models/SkinnedMeshRenderer.h"
#include "engine/sound/SoundSource.h"
#include "media/DorvoSound.h"
#include "media/lips/LipPlayer.h"
#include "media/lips/LipSync.h"
#include "media/lips/LipSyncModel2DHelper.h"
#include "media/lips/LipSyncSwitcher.h"
#include "media/lips/MathToolBox.h"
#include "resources/ResTempData.h"
#include "scene/models/ModelInfoEditor.h"
#include "services/DorvoLuaIO.h"
#include "support/Frames.h"
#include "support/Sounds.h"
#include "support/UiTest.h"

namespace dorvo {
namespace {

using namespace Murvel;
using Numbers = std::vector<float>;

TEST(LipArithmeticTest, PeaksCountOnceALaterMaximumIsNoHigher) {
    // Places that are not filled keep -1. A peak at the last value is none, as nothing follows it.
    // In the long row the 1 gives way to the 3, whose plateau counts at its first index; the 2 at
    // index 6 is passed over, and the 4 at index 10 is confirmed by its equal. The 9 comes after
    // both places are taken.
    const std::pair<Numbers, std::vector<std::int32_t>> cases[] = {
        {{0, 2, 0, 0}, {-1, -1}},
        {{0, 2, 0, 1, 0}, {1, -1}},
        {{0, 2, 0, 1}, {-1, -1}},
        {{0, 1, 0, 3, 3, 0, 2, 0, 1, 0, 4, 0, 4, 0, 9, 0, 1, 0}, {3, 10}}};
    for (const auto& [data, wanted] : cases) {
        Numbers values(2);
        std::vector<std::int32_t> positions{-1, -1};
        MathToolBox::FindLocalLargestPeaks(data, values, positions);
        EXPECT_EQ(positions, wanted);
    }
}

TEST(LipArithmeticTest, FiltersWindowsAndFloors) {
    using enum MathToolBox::EPaddleType;
    // The filter runs backwards over the data: the middle is 1*100 + 2*10 + 3*1 = 123. Only the
    // ends differ by type. Before the first value stands 0, the first value again or the last one,
    // which gives 12, 112 and 312.
    const std::pair<MathToolBox::EPaddleType, Numbers> edges[] = {
        {Zero, {12, 123, 230}}, {Repeat, {112, 123, 233}}, {Loop, {312, 123, 231}}};
    for (const auto& [edge, wanted] : edges) {
        Numbers output(3);
        MathToolBox::Convolute(Numbers{1, 2, 3}, Numbers{1, 10, 100}, edge, output);
        EXPECT_EQ(output, wanted);
    }
    // The second argument acts as the variance: the weights exp(-x*x/10) for x from -3 to 3 add up
    // to 4.963, and the middle one is 1 / 4.963 = 0.2015.
    EXPECT_NEAR(MathToolBox::GenerateGaussianFilter(7, 5)[3], 0.2015, 1e-4);
    EXPECT_NEAR(MathToolBox::GenerateWindow(5, MathToolBox::EWindowType::Hamming)[4], 0.07672, 1e-6);
    EXPECT_NEAR(MathToolBox::DiscreteCosineTransform(Numbers{1, 3})[1], std::sqrt(2), 1e-6);
    // The nearer power wins, whether above or below: 1000 is 24 from 1024, and 700 is 188 from 512
    // but 324 from 1024.
    EXPECT_EQ(MathToolBox::closestPowerOfTwo(1000), 1024);
    EXPECT_EQ(MathToolBox::closestPowerOfTwo(700), 512);
    // A floor itself does not belong to its vowel: 200 gives none and 201 the first. Above the
    // highest floor there is no upper limit.
    const std::pair<float, const char*> vowels[] = {{200, ""}, {201, "-i"}, {250, "-i"}, {840, "a"}, {5000, "r"}};
    for (auto [hertz, vowel] : vowels)
        EXPECT_EQ(LipSyncRuntimeRecognizer::vowelAt(ERecognizerLanguage::Chinese, hertz), vowel) << hertz;
}

class LipSyncTest : public testing::UiTest {
protected:
    void SetUp() override {
        Ref<Mesh> mesh = create<Mesh>();
        mesh->setBlendShapes({{"mouth_a", {}}, {"mouth_o", {}}});
        Ref<SceneObject> body = SceneObject::make("body");
        body->transform().setParent(Ref<Transform>(&role->transform()));
        face = body->add<SkinnedMeshRenderer>();
        face->sharedMesh = mesh;
        for (const char* state : {"idle", "a", "o", "line_anim"}) animator->addState(state, nullptr);
    }
    /// A second with two formants, at bins of a spectrum of 1,024. Each has a weaker tone behind it, as in a voice.
    static Bytes voice(int first, int second) {
        return testing::wave(44100, 44100, [=](int i) {
            // A tone of bin k makes k turns in 2,048 samples, the length behind a spectrum of
            // 1,024 bins. The four tones together reach at most 16000, which fits 16-bit samples.
            auto tone = [i](int bin) { return std::sin(2 * std::numbers::pi * bin * i / 2048); };
            return int(6000 * (tone(first) + tone(second)) + 2000 * (tone((first + second) / 2) + tone(second + 15)));
        });
    }
    void say(const Bytes& file) {
        source->setClip(SoundClip::load("line", file));
        source->play();
    }
    Numbers mouth() const { return {face->blendShapeWeight(0), face->blendShapeWeight(1)}; }

    Ref<SceneObject> role = SceneObject::make("role");
    Ref<Animator> animator = role->add<Animator>();
    Ref<SoundSource> source = role->add<SoundSource>();
    Ref<SkinnedMeshRenderer> face;
};

TEST_F(LipSyncTest, TheMouthFollowsTheVowelsNoFasterThanItCan) {
    Ref<LipSync> lips = role->add<LipSync>();
    lips->audioSource = source;
    lips->targetRole = role;
    frames(10);
    EXPECT_EQ(animator->currentState(), "idle");
    say(voice(24, 54));  // 504 and 1,134 Hz
    frames(1);
    EXPECT_EQ(animator->currentState(), "a");
    say(voice(18, 48));
    // Four frames are enough to recognize the new vowel but not to show it. The animator holds its
    // state for a while and follows by the seventh frame.
    frames(4);
    EXPECT_EQ(lips->recognizeResult, "o");
    EXPECT_EQ(lips->targetBlendValues, (std::array<float, 10>{0, 0, 0, 0, 1}));
    EXPECT_EQ(animator->currentState(), "a");
    frames(3);
    EXPECT_EQ(animator->currentState(), "o");
    source->pause();
    frames(1);
    EXPECT_EQ(lips->recognizeResult, "");
}

TEST_F(LipSyncTest, ABakedMouthBeginsAnewWithItsClipAndSpeakersTakeTurns) {
    Ref<LipSync> lips = role->add<LipSync>();
    lips->lipSyncMethod = ELipSyncMethod::Baked;
    lips->targetAnimator = animator;
    Ref<LipSyncSwitcher> switcher = role->add<LipSyncSwitcher>();
    lips->audioSource = switcher->audioSource = source;
    switcher->lipSync = lips;
    switcher->targets = {face, role->add<SkinnedMeshRenderer>()};
    // Eight frames are about 0.27 seconds, so the three looks fall at 0.27, 0.53 and 0.8, each
    // just before the time point that ends a speaker's turn.
    switcher->keyTimePoints = {0.3f, 0.6f, 0.9f};
    switcher->targetIndexs = {0, 1, 0};
    source->setLoops(true);
    say(voice(24, 54));
    for (int speaker : {0, 1, 0}) {
        frames(8);
        EXPECT_EQ(lips->targetBlendShapeObject, switcher->targets[speaker]);
    }
    EXPECT_EQ(animator->currentState(), "idle");
    // This makes 33 frames, past the end of the one-second clip. The looping clip has begun again,
    // and only then does the animator enter the state named after it.
    frames(9);
    EXPECT_EQ(animator->currentState(), "line_anim");
}

TEST_F(LipSyncTest, AVoicedLineMovesItsModelsLipsByItsData) {
    role->transform().setParent(&SceneObject::make("stage")->transform());  // one without a parent doesn't last
    Ref<ModelInfoEditor> model = role->add<ModelInfoEditor>();
    Ref<LipPlayer> player = face->sceneObject().add<LipPlayer>();
    Ref<ResTempData> request = create<ResTempData>();
    testing::HttpServer server;
    server.answer("/line.ogg", {std::string(view(voice(24, 54)))});
    // A line holds a time, a shape and a weight. The lines are out of order, one is nonsense and
    // must be skipped, a missing weight means 100 and a missing shape closes the mouth. So at 0.3,
    // 0.6 and 0.9 seconds the weights are mouth_a 100, none, and mouth_o 60.
    server.answer("/line.txt", {"0.7 mouth_o 60\r\nnonsense\n0 mouth_a\n0.4\n"});
    request->url = server.url("/line.ogg");
    request->url2 = server.url("/line.txt");
    request->scene = "sound";
    request->targets = {role, model};
    Ref<DorvoSound> sound = DorvoLuaIO::addAudioSource();
    sound->load(request);
    ASSERT_TRUE(testing::framesUntil([&] { return !sound->_isLoading && sound->resData->lip_s; }, 30));
    EXPECT_EQ(model->lip, player);

    // The sound goes back to its start before the lips do, so both count from the same moment.
    auto replay = [&] { sound->stop(), sound->play(0), sound->PlayLip(); };
    replay();
    for (const Numbers& wanted : {Numbers{100, 0}, Numbers{0, 0}, Numbers{0, 60}}) {
        frames(9);
        EXPECT_EQ(mouth(), wanted);
    }
    frames(5);  // its end, though the sound loops
    EXPECT_FALSE(player->isEnabled());
    EXPECT_EQ(mouth(), (Numbers{0, 0}));

    // With this threshold the player still runs, but the first shape is no longer shown.
    sound->resData->lip_minThresold = 0.9f;
    replay();
    frames(9);
    EXPECT_TRUE(player->isEnabled());
    EXPECT_EQ(mouth(), (Numbers{0, 0}));
}

struct Model2D : Object {
    static void describe(ClassOf<Model2D>& it) {
        it.extends<Object>();
        it.operation("setParamFloat", +[](Model2D& self, const std::string& id, float value) { self.set[id] = value; });
    }
    std::map<std::string, float> set;
};
struct Puppet : Component {
    static void describe(ClassOf<Puppet>& it) {
        it.extends<Component>();
        it.property("model", &Puppet::model);
    }
    // The model exists only once the component has started, so the bridge can't reach it before a
    // frame has run.
    void onStart() override { model = create<Model2D>(); }
    Ref<Model2D> model;
};

TEST_F(LipSyncTest, TheBridgeToADrawnModelSaysWhatItLacks) {
    ClassRegistry::add<Puppet>();
    Ref<Puppet> puppet;
    // Builds a new puppet for each case and hands over the errors while emptying them, so that no
    // case sees those of the one before.
    auto errorsWith = [&](const char* type, const char* field) {
        Ref<SceneObject> object = SceneObject::make("puppet");
        Ref<LipSyncModel2DHelper> bridge = object->add<LipSyncModel2DHelper>();
        bridge->componentTypeName = type;
        bridge->model2DFieldName = field;
        puppet = object->add<Puppet>();
        frames(2);
        bridge->SetParamFloat("mouth", 0.5f);
        return std::exchange(errors, "");
    };
    EXPECT_NE(errorsWith("Poppet", "model").find("no class Poppet"), std::string::npos);
    EXPECT_NE(errorsWith("Puppet", "doll").find("no field doll"), std::string::npos);
    EXPECT_NE(errorsWith("Puppet", "model").find("no library"), std::string::npos);
    // Registered only now, because the case above needs the model's class to be unknown.
    ClassRegistry::add<Model2D>();
    // The part before the dot does not hinder the search: the class is registered as plain Puppet
    // and is found.
    EXPECT_EQ(errorsWith("Theatre.Puppet", "model"), "");
    EXPECT_EQ(puppet->model->set["mouth"], 0.5f);
}

}  // namespace
}  // namespace dorvo
