/*
 * Builds effects, animators, camera clips and tweens from small pieces of scene JSON or from
 * sample assets, lets a counted number of frames pass and checks what objects, materials and
 * scripts then hold. Frames last a thirtieth of a second, so the counts lie just before or just
 * after the moment at which something should happen. Many tests turn on ownership: an effect works
 * on a material of its own, a copy must not lean on the object it came from, and what an effect
 * made goes when the effect does. The last test compares whole pictures.
 */
#include <gtest/gtest.h>

#include <glm/geometric.hpp>

#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "effects/EffectInfoEditor.h"
#include "effects/cutscenes/AnimEvents.h"
#include "effects/cutscenes/AnimEventsCallback.h"
#include "effects/cutscenes/CameraCurve.h"
#include "effects/cutscenes/ModelCurve.h"
#include "effects/motions/DorvoMotion.h"
#include "effects/motions/DorvoMotionSwtich.h"
#include "effects/motions/UISpriteAnimation.h"
#include "effects/steps/HEffectMaterialColor.h"
#include "effects/steps/HEffectReseter.h"
#include "effects/tweeners/TweenFOV.h"
#include "effects/tweeners/TweenPerferredHeight.h"
#include "effects/tweens/DorvoTweenProp.h"
#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "engine/assets/AssetSource.h"
#include "engine/assets/Resources.h"
#include "engine/assets/SceneFile.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/drawing/renderers/ParticleSystem.h"
#include "engine/drawing/renderers/TrailRenderer.h"
#include "engine/files/Files.h"
#include "engine/platform/Platform.h"
#include "engine/time/Clock.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "engine/ui/layout/LayoutElement.h"
#include "resources/ResTempData.h"
#include "support/Frames.h"
#include "support/PanelControls.h"
#include "support/Pictures.h"
#include "support/UiTest.h"

namespace dorvo {
namespace {

class EffectTest : public testing::UiTest {
protected:
    // Builds the objects the JSON describes and returns the first root, so a text with several
    // roots would yield just one of them here. References to assets are resolved through the
    // source that Resources uses.
    Ref<SceneObject> build(const std::string& json) {
        SceneObject::Assembly assembly;
        return SceneFile(json).build(assembly, *Resources::source()).front();
    }
};

TEST_F(EffectTest, OneMadeInATemplateAloneWaitsPlaysEndsAndPlaysAgain) {
    Ref<SceneObject> effect = Resources::load<SceneObject>("samples/effects/blossom")->copy(canvas->rectTransform());
    Ref<SceneObject> flower = effect->transform().find("flower")->owner();
    // The second round proves that switching the effect on again starts it from its beginning and
    // not from where it ended.
    for (int play = 0; play < 2; ++play) {
        effect->setActive(true);
        // After 0.17 s the effect still waits, so the flower has its first scale and is fully
        // transparent.
        frames(5);
        EXPECT_EQ(flower->transform().localScale().x, 1);
        EXPECT_EQ(flower->get<Image>()->color().a, 0);
        frames(13);
        // The 40 frames of the pause must not count. At the check 18 frames have been played,
        // about 0.6 s, and the flower has full size and colour.
        effect->get<HEffectReseter>()->Pasue();
        frames(40);
        effect->get<HEffectReseter>()->Resume();
        EXPECT_NEAR(flower->transform().localScale().x, 2, 1e-3);
        EXPECT_EQ(flower->get<Image>()->color().a, 1);
        frames(14);
        // After 32 played frames the flower is gone while its effect is still on; six frames later
        // the effect switches itself off as well.
        EXPECT_TRUE(!flower->isActive() && effect->isActive());
        frames(6);
        EXPECT_FALSE(effect->isActive());
    }
}

TEST_F(EffectTest, OneThatIsToDestroyItselfDoesSoAtItsEnd) {
    // With this end action the object is destroyed, not switched off. 14 frames are 0.47 s, before
    // the duration of 0.5 s, and 17 are 0.57 s, after it.
    Ref<SceneObject> effect = build(R"({"name": "e", "HEffectReseter": {"endAction": 0, "duration": 0.5}})");
    frames(14);
    EXPECT_TRUE(effect);
    // A reference reads as false once its object is destroyed, which is how the end is seen here.
    frames(3);
    EXPECT_FALSE(effect);
}

TEST_F(EffectTest, AttachedCopiesComeInTurnPauseWithTheEffectAndGoWithIt) {
    Ref<SceneObject> effect = build(R"({"name": "e", "HEffectReseter": {}, "TrailRenderer": {"time": 2},
        "HAttachTemplate": {"template": "samples/effects/blossom.template", "delay": 1, "repeatCount": 2,
                            "repeatTime": 0.5}})");
    // The first copy comes after the delay of 1 s and the next 0.5 s later: none at 0.93 s, one at
    // 1.1 s, two at 1.6 s.
    for (auto [count, copies] : {std::pair{28, 0}, {5, 1}, {15, 2}}) {
        frames(count);
        EXPECT_EQ(effect->transform().childCount(), copies);
    }
    effect->get<HEffectReseter>()->Pasue();
    frames(60);
    // The pause reaches into the copies too. In two seconds of running the flower of the second
    // copy would have ended and been switched off.
    EXPECT_TRUE(effect->transform().child(1)->find("flower")->sceneObject().isActive());
    effect->get<HEffectReseter>()->Resume();
    // The trail has the time it was built with again once the effect goes on.
    EXPECT_EQ(effect->get<TrailRenderer>()->time, 2);
    frames(60);
    // Two repeats follow the first copy, which makes three in all, and no more come however long
    // it runs.
    EXPECT_EQ(effect->transform().childCount(), 3);
    effect->setActive(false);
    frames(1);
    // Switching the effect off takes its copies away with the next frame.
    EXPECT_EQ(effect->transform().childCount(), 0);
}

TEST_F(EffectTest, MaterialStepsChangeTheirOwnCopyOnly) {
    Ref<SceneObject> effect = build(R"({"name": "e", "MeshRenderer": {"sharedMaterials": ["samples/effects/plain.mat"]},
        "HEffectSpriteAnim": {"fps": 4},
        "HEffectMaterialColor": {"toColor": [0, 0, 0, 0], "enableWhich": [false, true]}})");
    // The shared material is kept before the first frame, since the steps put their own copy in
    // its place once they run.
    Ref<Material> shared = effect->get<Renderer>()->sharedMaterial();
    frames(18);
    Ref<Material> own = effect->get<Renderer>()->sharedMaterial();
    EXPECT_EQ(own->textureScaleOffset("_MainTex"), Vector4(0.5f, 0.5f, 0, 0));
    // The colour goes from 1 to 0 in a second, so after 18 frames, or 0.6 s, green is at 0.4. Red
    // is not enabled and stays at 1.
    EXPECT_NEAR(own->color("_Color").g, 0.4, 1e-3);
    EXPECT_EQ(own->color("_Color").r, 1);
    effect->destroyNow();
    // The copy belongs to the effect and is destroyed with it, while the shared asset still has
    // its first colour.
    EXPECT_FALSE(own);
    EXPECT_EQ(shared->color("_Color"), Color());
}

TEST_F(EffectTest, ACopyOfARunningEffectOutlivesTheFirstAndStartsAsThatDid) {
    // Each kind of step that works on a material is tried alone, so that a failure names its
    // culprit.
    for (std::string step : {R"("HEffectMaterialColor": {"toColor": [0, 0, 0, 0], "enableWhich": [false, true]})",
                             R"("HEffectUVAnim": {"speed": [0.3, 0]})", R"("HEffectSpriteAnim": {"fps": 4})",
                             R"("ScrollUV": {"speed": 0.3})", R"("HEffectUVAnimWithShader": {})",
                             R"("AniColor": {"ColorName": "_Color"})"}) {
        Ref<SceneObject> effect =
            build(R"({"name": "e", "MeshRenderer": {"sharedMaterials": ["samples/effects/plain.mat"]}, )" + step + "}");
        frames(18);
        Ref<SceneObject> copy = effect->copy();
        // The first effect takes its own material with it. Had the copy merely pointed at that
        // one, it would be left without a material here.
        effect->destroyNow();
        const Ref<Material> material = copy->get<Renderer>()->sharedMaterial();
        ASSERT_TRUE(material) << step;
        // The copy starts with the plain colour and not with the half-faded one the first had
        // reached after 18 frames.
        EXPECT_EQ(material->color("_Color"), Color()) << step;
        // Two frames let the steps of the copy run, which must give it a material that lasts.
        frames(2);
        EXPECT_TRUE(copy->get<Renderer>()->sharedMaterial()) << step;
        copy->destroyNow();
    }
}

TEST_F(EffectTest, ACopyOfARunningEffectKeepsTheColourThatAScriptGaveAndStartsAnewInTheRest) {
    Ref<SceneObject> icon = build(R"({"name": "icon", "RectTransform": {}, "Image": {"color": [1, 1, 1, 0.5]},
        "HEffectGraphicColor": {"enableWhich": [false, false, false, true]}})");
    Ref<SceneObject> model = build(R"({"name": "model",
        "MeshRenderer": {"sharedMaterials": ["samples/effects/plain.mat"]}, "HEffectUVAnim": {"speed": [0.3, 0]},
        "HEffectMaterialColor": {"toColor": [0, 0, 0, 0], "enableWhich": [false, false, false, true]}})");
    // Gathers what the steps change: the colour of the image, the colour of the material and how
    // far its texture has moved sideways.
    auto colors = [](const Ref<SceneObject>& icon, const Ref<SceneObject>& model) {
        const Ref<Material> material = model->get<Renderer>()->sharedMaterial();
        return std::tuple(icon->get<Image>()->color(), material->color("_Color"),
                          material->textureScaleOffset("_MainTex").z);
    };
    frames(5);
    auto [shown, drawn, offset] = colors(icon, model);
    // These stand for a script's doing: red of the icon and green of the model are channels their
    // steps leave alone, since just alpha is enabled.
    shown.r = drawn.g = 0.2f;
    icon->get<Image>()->setColor(shown);
    model->get<Renderer>()->sharedMaterial()->set("_Color", drawn);
    icon->setActive(false);  // as effects end
    // In the copies the script's 0.2 stays, while what the steps drive goes back to its start:
    // alpha to 0.5 and 1, the texture offset to 0.
    EXPECT_EQ(colors(icon->copy(), model->copy()), std::tuple(Color{0.2f, 1, 1, 0.5f}, Color{1, 0.2f, 1, 1}, 0.0f));
    // With its steps switched off nothing drives the effect any more, so a copy takes the colours
    // and the offset just as they stand.
    for (const Ref<SceneObject>& effect : {icon, model})
        for (const Ref<HEffectBase>& step : effect->getAll<HEffectBase>()) step->setEnabled(false);
    EXPECT_EQ(colors(icon->copy(), model->copy()), std::tuple(shown, drawn, offset));
}

TEST_F(EffectTest, ACopyOfAnEffectThatWaitsKeepsWhatAScriptGave) {
    // All four channels are enabled, so the test cannot pass merely because a step leaves some
    // channel alone.
    const std::string wait = R"("delay": 0.5, "enableWhich": [true, true, true, true])";
    const std::string model =
        R"({"name": "model", "MeshRenderer": {"sharedMaterials": ["samples/effects/plain.mat"]}, )";
    Ref<SceneObject> icon =
        build(R"({"name": "icon", "RectTransform": {}, "Image": {}, "HEffectGraphicColor": {)" + wait + "}}");
    Ref<SceneObject> painted = build(model + R"("HEffectMaterialColor": {)" + wait + "}}");
    Ref<SceneObject> scrolled = build(model + R"("HEffectUVAnim": {"delay": 0.5, "speed": [0.3, 0]}})");
    // Here the first colour of the effect shows while it waits.
    Ref<SceneObject> faded = build(model + R"("HEffectMaterialColor": {"toColor": [0, 0, 0, 1],
        "curve": {"keys": [[0, 0.5, 0, 0], [1, 0, 0, 0]]}, )" +
                                   wait + "}}");
    auto material = [](const Ref<SceneObject>& of) { return of->get<Renderer>()->sharedMaterial(); };
    // Two frames are well within the delay of 0.5 s, so what is set next is set while the steps
    // wait.
    frames(2);
    const Color given{1, 0.5f, 0, 1}, half{0.5f, 0.5f, 0.5f, 1};
    icon->get<Image>()->setColor(given);
    material(painted)->set("_Color", given);
    material(scrolled)->setTextureOffset("_MainTex", {0.5f, 0});

    // Each variable now means the copy; the effects they were made from stay in the scene.
    icon = icon->copy(), painted = painted->copy(), scrolled = scrolled->copy(), faded = faded->copy();
    frames(2);
    EXPECT_EQ(icon->get<Image>()->color(), given);
    EXPECT_EQ(material(painted)->color("_Color"), given);
    EXPECT_EQ(material(scrolled)->textureScaleOffset("_MainTex").z, 0.5f);
    // The curve begins at 0.5, halfway from white to black, while alpha goes from 1 to 1. Had the
    // copy taken the shown 0.5 for its starting colour, it would be halved once more, to 0.25.
    EXPECT_EQ(material(faded)->color("_Color"), half);
}

TEST_F(EffectTest, AMaterialThatHasNoColourOfItsOwnTakesTheStepsToo) {
    for (const char* shader : {"dorvo/DorvoEffectShader", "dorvo/DorvoEffectShaderOpaque"}) {
        Ref<Renderer> renderer = SceneObject::make("e")->add<MeshRenderer>();
        // The material is made from the bare shader, with no colour set on it, so the step has to
        // find a starting colour by itself.
        renderer->setSharedMaterial(create<Material>(Shader::find(shader)));
        Ref<HEffectMaterialColor> step = renderer->sceneObject().add<HEffectMaterialColor>();
        step->toColor = {0, 0, 0, 0}, step->enableWhich = {false, true};
        frames(18);
        Color color = renderer->sharedMaterial()->color("_Color");
        // After 0.6 s green should be near 0.4, as with a material that has a colour; red is not
        // enabled and stays at 1.
        EXPECT_TRUE(color.g < 0.5f && color.g > 0.3f && color.r == 1) << shader << " " << color.g;
    }
}

TEST_F(EffectTest, ItIsTrimmedToTheRenderLevelAndDestroyedWhenForgotten) {
    for (auto [level, wanted] :
         {std::pair{0, "100 20 10 9 gzq"}, {1, "10 2 1 9 q"}, {2, "50 12 5 9 zq"}, {3, "100 20 10 9 gz"}}) {
        // The level is set before the effect is built, so that it is in force from the effect's
        // first frame.
        DorvoCore::renderLevel = level;
        Ref<SceneObject> effect = build(R"({"name": "e", "EffectInfoEditor": {},
            "ParticleSystem": {"maxParticles": 150, "emissionRate": 20, "bursts": [[0, 10], [1, 9]]},
            "children": [{"name": "g"}, {"name": "z"}, {"name": "q"}]})");
        frames(61);
        ParticleSystem& system = *effect->get<ParticleSystem>();
        std::string found;
        for (int number :
             {system.maxParticles, int(system.emissionRate), +system.bursts[0].count, +system.bursts[1].count})
            found += std::to_string(number) + " ";
        for (const char* name : {"g", "z", "q"})
            if (effect->transform().find(name)->sceneObject().isActive()) found += name;
        EXPECT_EQ(found, wanted);
        frames(1);
        // Nobody takes care of this effect, so it is gone after 62 frames, a little over two
        // seconds.
        EXPECT_FALSE(effect);
    }
}

TEST_F(EffectTest, AnAnimatorCrossFadesBlendsLayersAndItsEventsReachTheScriptsOnce) {
    // Makes a clip that holds x at one value from start to end, so that the position tells
    // directly how states and layers are weighted.
    auto at = [](const std::string& x) {
        return R"("tracks": [{"component": "Transform", "field": "localPosition", "from": [)" + x +
               R"(, 0, 0], "to": [)" + x + ", 0, 0]}]";
    };
    Ref<SceneObject> role = build(R"({"name": "role", "AnimEventsCallback": {}, "children": [
        {"name": "cam", "AnimEvents": {"roleId": "r"}, "Animator": {"layers": [
          {"states": [{"name": "idle", "clip": {)" +
                                  at("0") + R"(},
                       "transitions": [{"to": "hit", "flag": "angry", "seconds": 1}]},
                      {"name": "hit", "clip": {"loops": true, )" +
                                  at("30") + R"(, "events": [
                         {"time": 0, "operation": "skill0end"},
                         {"time": 0.5, "operation": "transformFun2", "argument": "1"},
                         {"time": 0.5, "operation": "transformFun2", "argument": "1"},
                         {"time": 0.5, "operation": "transformFun2", "argument": "2"}]}}]},
          {"weight": 0, "states": [{"name": "far", "clip": {)" +
                                  at("130") + "}}]}]}}]}");
    lua("told = '' DorvoLuaHooks = DorvoLuaHooks or {} "
        "function DorvoLuaHooks.setAnimEvent(...) told = told .. table.concat({...}, ',') .. ' ' end");
    // From here on the events are told to Lua under the number 7, which begins each entry of
    // `told`.
    role->get<AnimEventsCallback>()->setAnimEvent(7, "scene");
    Ref<Animator> animator = role->getBelow<Animator>().front();
    frames(2);
    animator->setFlag("angry", true);
    frames(11);
    EXPECT_EQ(animator->currentState(), "hit");
    // Of the fade of one second ten frames have passed, a third, so x is a third of the way from 0
    // to 30. The state already counts as "hit" while it fades in.
    EXPECT_NEAR(animator->transform().localPosition().x, 10, 1e-2);
    animator->setLayerWeight(1, 0.25f);
    frames(25);
    // The fade is over by now. The second layer has a quarter of the weight: 0.75 * 30 + 0.25 *
    // 130 = 55.
    EXPECT_NEAR(animator->transform().localPosition().x, 55, 1e-2);
    // The two equal events at 0.5 s are told once, and the one with another argument is told too.
    // The last entry is the event at time 0 once more, as the clip has begun its second round.
    EXPECT_EQ(lua("return told"), "7,skill0end,,r 7,transformFun,1,r 7,transformFun,2,r 7,skill0end,,r ");

    // After this the events no longer go to the hook, so `told` can be filled just by the callback
    // set next.
    role->get<AnimEventsCallback>()->setAnimClear();
    give("events", animator->sceneObject().get<AnimEvents>());
    lua("told = '' events.transformFun = function(argument, role) told = told .. argument .. role end");
    // 30 frames are one round of the clip, in which each argument comes once.
    frames(30);
    EXPECT_EQ(lua("return told"), "1r2r") << "each event has a callback of its own";
    give("animator", animator);
    // The three clips are those of "idle", "hit" and "far", so states of both layers are counted.
    EXPECT_EQ(lua("return DorvoLuaIO.getAnimClip(animator).Length"), "3");
}

TEST_F(EffectTest, AnAnimatorThatOpensInTheMiddleOfAFrameIsDrawnAtItsBeginning) {
    Ref<SceneObject> window = build(R"({"name": "window", "active": false, "Animator": {"layers": [{"states": [
        {"name": "open", "clip": {"tracks": [
            {"component": "Transform", "field": "localScale", "from": [0, 0, 0], "to": [1, 1, 1]}]}}]}]}})");
    give("window", window);
    // The coroutine waits for one frame and then opens the window in the midst of the next, when
    // part of that frame's work may already be done.
    lua("Looper.Start(function() coroutine.yield() window:SetActive(true) end)");
    ASSERT_TRUE(testing::framesUntil([&] { return window->isActive(); }));
    // Without a first sample on opening, the window would be drawn for one frame at its full scale
    // of 1.
    EXPECT_EQ(window->transform().localScale().x, 0);
    frames(5);
    EXPECT_GT(window->transform().localScale().x, 0);
}

TEST_F(EffectTest, EachClipOfACutSceneMovesTheCamera) {
    Ref<SceneObject> object = build(R"({"name": "cam", "Camera": {}, "CameraCurve": {}})");
    // Curve data goes to the clip set last. The key with just four fields and the one whose time
    // is no number are left out, so the curve runs smoothly from 0 to 10 and is at 5 after half a
    // second, with no trace of the 99.
    give("curve", object->get<CameraCurve>());
    lua(R"(curve:setVYClipData(0, 2) curve:setVYCurveData(0, '0,0,0,0,0;0.5,99,0,0;x,1,0,0,0;1,10,0,0,0')
           curve:setVYClipData(2, 4) curve:setVYCurveData(0, '2,7,i,i,0;3,8,i,i,0')
           curve:setVYCurveData(12, '2,30,0,0,0'))");
    // The times jump back and forth on purpose. The first clip has no curve for the field of view,
    // so at 1.5 the 30 set by the second stays. A clip ends before its end time: at 4 neither
    // plays and x stays at 7, not 8.
    for (auto [time, x, fov] : {std::tuple{0.5f, 5, 60}, {2.9f, 7, 30}, {1.5f, 10, 30}, {2.0f, 7, 30}, {4.0f, 7, 30}}) {
        object->get<CameraCurve>()->play(time);
        EXPECT_FLOAT_EQ(object->transform().localPosition().x, x) << time;
        EXPECT_EQ(object->get<Camera>()->fieldOfView, fov) << time;
    }
    // Without clips there is nothing to play, so the camera stays where it was.
    lua("curve:setVyData({}) curve:play(0.5)");
    EXPECT_EQ(object->transform().localPosition().x, 7);
}

TEST_F(EffectTest, OfClipsThatOverlapOnePlaysToItsEndAndAJumpFindsTheLater) {
    Ref<ModelCurve> curve = build(R"({"name": "model", "ModelCurve": {}})")->get<ModelCurve>();
    curve->setModelClipData(0, 4);
    curve->setModelCurveData(0, "0,1,0,0,0");
    curve->setModelClipData(1, 2);
    curve->setModelCurveData(0, "0,2,0,0,0");
    // At 1.5 both clips cover the time, but the longer one is playing already and goes on, so x
    // stays at 1.
    for (auto [time, x] : {std::pair{0.5f, 1}, {1.5f, 1}, {5.0f, 1}, {0.2f, 1}}) {
        curve->play(time);
        EXPECT_EQ(curve->transform().localPosition().x, x) << time;
    }
    curve->setModelClipData(4, 5);
    // Going from 3 back to 1.5 is a jump, so the clip is looked up anew, and of the two that cover
    // 1.5 the one added later wins.
    for (auto [time, x] : {std::pair{3.0f, 1}, {1.5f, 2}}) {
        curve->play(time);
        EXPECT_EQ(curve->transform().localPosition().x, x) << time;
    }
}

TEST_F(EffectTest, AMotionLoadsItsAtlasOnceShowsItsFramesAndHides) {
    Ref<SceneObject> object = box("motion", {0, 0, 64, 64});
    Ref<UISpriteAnimation> player = object->add<UISpriteAnimation>();
    Ref<DorvoMotion> motion = object->add<DorvoMotion>();
    // A "+" stands for a finished load and a "." for the end of a play, so one string shows events
    // and frames in their order.
    std::string seen;
    motion->addEventListener("onCompleteEvent", [&](DorvoEvent&) { seen += "+"; });
    motion->addEventListener("m_playEndEvent", [&](DorvoEvent&) { seen += "."; });
    Ref<ResTempData> request = create<ResTempData>();
    request->url = "samples/effects/bloomatlas";
    request->scene = "ui";
    request->setAtlas("bloomatlas");
    motion->setOnce();
    motion->setFps(10);
    motion->loadFromChat(request);
    ASSERT_TRUE(testing::framesUntil([&] { return seen == "+"; }));
    // The atlas is there already, so this second request is answered before any frame runs and
    // adds the second "+".
    motion->loadFromChat(request);
    ASSERT_EQ(motion->getTotalFrames(), 4);
    motion->play();
    for (int i = 0; i < 30; ++i) {
        frames(1);
        // The last letter of a sprite's name is its number, and each number is noted when it first
        // shows. At ten pictures a second each stays for three frames.
        char frame = object->get<Image>()->sprite()->name().back();
        if (seen.find(frame) == seen.npos) seen += frame;
    }
    EXPECT_EQ(seen, "++1234.");
    // A motion that plays once switches its object off at the end; the second half turns that off
    // through hidePlayEndEnabled.
    EXPECT_FALSE(object->isActive());

    motion->setLoop();
    motion->setPlayRange(1, 3);
    seen = "";
    motion->hidePlayEndEnabled = false;
    motion->ResetToBeginning();
    motion->play();
    for (int i = 0; i < 15; ++i) {
        frames(1);
        char frame = object->get<Image>()->sprite()->name().back();
        // A number is noted when it differs from the last number, with the dots between them
        // passed over, so a picture that stays for several frames counts once.
        if (seen.empty() || seen.find_last_of("1234") == seen.npos || seen[seen.find_last_of("1234")] != frame)
            seen += frame;
    }
    EXPECT_EQ(seen, "13.13.1") << "each round begins with the first frame";
}

TEST_F(EffectTest, ACopyOfAMotionPlaysFromItsBeginningWhereverTheFirstIs) {
    Ref<SceneObject> first = box("motion", {0, 0, 64, 64});
    Ref<UISpriteAnimation> player = first->add<UISpriteAnimation>();
    player->loop = false;
    // The sprites are empty but distinct objects, which is enough, since the test compares
    // references.
    for (int i = 0; i < 4; ++i) player->sprites.push_back(create<Sprite>());
    const std::vector<Ref<Sprite>> all = player->sprites;
    player->onLoadSpritesOK();
    // The copy is taken while the first shows its picture 0, 2 or 3, so also in the middle and at
    // the very end.
    for (int shown : {0, 2, 3}) {
        ASSERT_TRUE(testing::framesUntil([&] { return first->get<Image>()->sprite() == all[shown]; }));
        const Ref<SceneObject> copy = first->copy(canvas->rectTransform());
        std::vector<Ref<Sprite>> seen;
        for (int i = 0; i < 15; ++i) {
            const Ref<Sprite> sprite = copy->get<Image>()->sprite();
            // Just changes are noted, so the list is the order of the pictures whatever time each
            // of them stays.
            if (seen.empty() || seen.back() != sprite) seen.push_back(sprite);
            frames(1);
        }
        // A copy first shows the picture it was copied with and then goes on with the second
        // picture, wherever the first motion has got to.
        EXPECT_EQ(seen, (std::vector{all[shown], all[1], all[2], all[3]})) << shown;
        // The motion does not loop, so it must be sent back to its beginning before the next round
        // can wait for a picture.
        player->ResetToBeginning();
    }
}

TEST_F(EffectTest, AShowerUsesItsPetalsAgain) {
    Ref<SceneObject> shower = build(R"({"name": "shower", "RectTransform": {}, "flowersManager": {"modleRes": "petal"},
        "children": [{"name": "petal", "Image": {}, "TweenRectTransform": {}, "flowerCell": {}}]})");
    frames(1);
    EXPECT_EQ(shower->transform().childCount(), 6) << "seven columns";
    frames(200);
    std::int32_t petals = shower->transform().childCount();
    // If petals were not used again, their number would keep growing with time; here a second span
    // of the same length must add less than half.
    frames(200);
    EXPECT_LT(shower->transform().childCount(), petals * 3 / 2);
}

TEST_F(EffectTest, ABillboardFacesTheCameraOrItsPlaneAndSpins) {
    struct Case {
        std::string fields;
        Vector3 forward, up;
    };
    // The camera stands at (0, 3, -4), five units from the board, so looking straight at it gives
    // (0, 0.6, -0.8). With fixedStand the height is left out and (0, 0, -1) remains, and without
    // lookAtCamera the board follows the camera's plane and not its place.
    const Case cases[] = {
        {R"("uesLookAtCamera": true)", {0, 0, -1}, {0, 1, 0}},
        {R"("uesLookAtCamera": true, "lookAtCamera": true)", {0, 0.6f, -0.8f}, {0, 0.8f, 0.6f}},
        {R"("uesLookAtCamera": true, "lookAtCamera": true, "fixedStand": true)", {0, 0, -1}, {0, 1, 0}},
        {R"("uesLookAtCamera": true, "frontAxis": 1)", {0, 0, 1}, {0, 1, 0}},
        {R"("startEulerAngles": [0, 90, 0])", {1, 0, 0}, {0, 1, 0}},
        {R"("uesLookAtCamera": true, "rotationMode": 2, "rotationValue": 90)", {0, 0, -1}, {1, 0, 0}},
    };
    for (const Case& one : cases) {
        Ref<SceneObject> effect = build(R"({"name": "e", "children": [
            {"name": "board", "HEffectBillboard": {"lookedCamera": "../cam", )" +
                                        one.fields + R"(}},
            {"name": "cam", "Transform": {"localPosition": [0, 3, -4]}, "Camera": {"enabled": false}}]})");
        // 30 frames are one second, in which the spinning board makes its 90 degrees, so its up
        // axis has gone from y to x.
        frames(30);
        Ref<Transform> board = effect->transform().child(0);
        // Both axes are needed: the forward axis alone would not show a turn about itself.
        EXPECT_LT(glm::distance(board->forward(), one.forward) + glm::distance(board->up(), one.up), 0.06)
            << one.fields;
    }
}

TEST_F(EffectTest, AnEffectsOrdersAreRenumberedAndItsShadersSwappedByKindOfRenderer) {
    Ref<SceneObject> effect = build(R"({"name": "e", "EffectInfoEditor": {}, "children": [
        {"name": "a", "MeshRenderer": {"sortingOrder": 40}}, {"name": "b", "LineRenderer": {"sortingOrder": -3}},
        {"name": "c", "active": false, "MeshRenderer": {"sortingOrder": 40}}]})");
    // Inactive objects are included, as the third renderer belongs to one and is renumbered too.
    std::vector<Ref<Renderer>> renderers = effect->getBelow<Renderer>(true);
    for (int i : {0, 1}) renderers[i]->setSharedMaterial(create<Material>(Shader::find("dorvo/DorvoEffectShader")));
    renderers[2]->setSharedMaterial(create<Material>(*Material::sprites()));
    give("info", effect->get<EffectInfoEditor>());
    EXPECT_EQ(lua(R"(info:layer_resetCompLayerByLayer(100)
                     info:replaceShader_MeshRenderer('dorvo/DorvoEffectShader', 'dorvo/DorvoEffectShaderOpaque')
                     info:resetEffectFlower())"),
              "");
    std::string found;
    for (const Ref<Renderer>& one : renderers)
        found += std::to_string(one->sortingOrder()) + " " + one->sharedMaterial()->shader()->name().substr(11) + " " +
                 std::to_string(one->sceneObject().layer()) + ", ";
    // Orders become consecutive numbers from 101 on, and equal ones stay equal: -3 gives 101 and
    // both 40s give 102. Just the mesh with the old shader gets the new one; the line renderer
    // keeps it, and the sprite material is not touched.
    EXPECT_EQ(found, "102 EffectShaderOpaque 14, 101 EffectShader 0, 102 SpriteShader 5, ");
}

TEST_F(EffectTest, OnlyTheMacEditorGivesActiveRenderersTheBuiltInShaderBack) {
    Ref<Shader> packaged = create<Shader>("from a package", std::vector<Shader::Pass>(1));
    // Both renderers share this material on both platforms, so a change to the asset itself would
    // show in the last check.
    Ref<Material> shared = create<Material>(packaged);
    for (Platform::Kind platform : {Platform::Kind::windowsEditor, Platform::Kind::macEditor}) {
        Platform::current = platform;
        Ref<SceneObject> effect = build(R"({"name": "e", "EffectInfoEditor": {}, "MeshRenderer": {},
                                            "children": [{"name": "off", "active": false, "MeshRenderer": {}}]})");
        std::vector<Ref<Renderer>> renderers = effect->getBelow<Renderer>(true);
        for (const Ref<Renderer>& one : renderers) one->setSharedMaterial(shared);
        frames(1);
        EXPECT_EQ(renderers[0]->sharedMaterial()->shader(),
                  Platform::isMacEditor() ? Shader::find("dorvo/DorvoEffectShader") : packaged);
        // The active renderer gets the shader on a material of its own, so the inactive one and
        // the shared asset still have the packaged one.
        EXPECT_TRUE(renderers[1]->sharedMaterial() == shared && shared->shader() == packaged);
    }
}

TEST_F(EffectTest, TheArtistsButtonsPauseAndPlayAllParticles) {
    // The path "." means the object itself, so its own particles and those of the child are both
    // reached.
    Ref<SceneObject> effect = build(R"({"name": "e", "EffectPlayEditor": {"effect": "."}, "ParticleSystem": {},
        "children": [{"name": "sparks", "ParticleSystem": {}}]})");
    frames(1);
    for (std::string button : {"pause", "play"}) {
        tap(testing::panelControl(button));
        for (const Ref<ParticleSystem>& system : effect->getBelow<ParticleSystem>())
            EXPECT_EQ(system->isPaused(), button == "pause");
    }
}

TEST_F(EffectTest, EachOfTheDevelopersButtonsPlaysItsTweenFromTheSamePlace) {
    Ref<SceneObject> test = build(R"({"name": "test", "TestAnimTweenb": {"target": "it", "label": "it"},
                                      "children": [{"name": "it", "Text": {}}]})");
    Transform& it = *test->transform().child(0);
    frames(1);
    // Each end is written as x, y and the scale, so one distance checks where the text went and
    // how large it is. A shake must end where it began.
    const std::pair<const char*, Vector3> ends[] = {
        {"local move", {100, 0, 1}}, {"world move", {0, 100, 1}}, {"queue", {100, 0, 2}}, {"shake", {0, 0, 1}},
        {"path", {150, 0, 1}},       {"curve", {-120, 0, 1}},     {"text", {0, 0, 1}}};
    for (auto [button, end] : ends) {
        tap(testing::panelControl(button));
        // 125 frames are a little over four seconds, enough for each of the tweens to finish. The
        // next then starts from the first place again, or the ends would add up.
        frames(125);
        EXPECT_LT(glm::distance(Vector3(Vector2(it.position()), it.localScale().x), end), 0.01) << button;
    }
    EXPECT_TRUE(it.sceneObject().get<Text>()->text().ends_with("</color> word"));
}

TEST_F(EffectTest, TweenersLeadALensAPreferredHeightAndAWholePlacement) {
    Ref<SceneObject> object = build(R"({"name": "o", "RectTransform": {}, "Camera": {"enabled": false},
                                        "LayoutElement": {"preferredHeight": 10}})");
    Ref<SceneObject> goal =
        build(R"({"name": "goal", "Transform": {"localPosition": [8, 0, 0], "localScale": [3, 3, 3]}})");
    goal->transform().setEulerAngles({0, 0, 90});
    Ref<UITweener> lens = TweenFOV::Begin(object, 1, 20), height = TweenPerferredHeight::Begin(object, 1, 50);
    Ref<TweenTransform> placement = TweenTransform::Begin(object, 1, &goal->transform());
    // Sampling sets a quarter of the way directly, without time passing: the lens goes from 60 to
    // 50 on its way to 20, and the height from 10 to 20 on its way to 50.
    for (const Ref<UITweener>& one : {lens, height, Ref<UITweener>(placement)}) one->Sample(0.25f, false);
    Transform& own = object->transform();
    EXPECT_EQ(object->get<Camera>()->fieldOfView, 50);
    EXPECT_EQ(object->get<LayoutElement>()->wantedSize(1).preferred, 20);
    // The placement moves as a whole: x is 2 of 8, the scale has gone from 1 to 1.5 on its way to
    // 3, and the turn is 22.5 of 90 degrees.
    EXPECT_TRUE(own.position().x == 2 && own.localScale().x == 1.5f);
    EXPECT_NEAR(own.eulerAngles().z, 22.5, 1e-3);

    placement->parentWhenFinished = true;
    int completed = 0;
    // This plays the tweeners the object already has, in 0.2 s and not in the second each was
    // begun with. Eight frames, about 0.27 s, are therefore enough.
    Ref<DorvoTweenProp> tween = create<DorvoTweenProp>(object, 0.2f);
    tween->addEventListener("onCompleteEvent", [&](DorvoEvent&) { ++completed; });
    tween->play();
    frames(8);
    // Several tweeners end here, but completion is told once. The object then hangs below its goal
    // and still stands at x = 8, so the change of parent does not move it.
    EXPECT_TRUE(completed == 1 && own.parent() == &goal->transform());
    EXPECT_NEAR(own.position().x, 8, 1e-4);
}

TEST_F(EffectTest, AMotionSwitchShowsOneLayerAndPlainClipsCallTheirEventsToo) {
    Ref<SceneObject> role = build(R"({"name": "role", "DorvoMotionSwtich": {}, "Animator": {"layers": [
        {"states": [{"name": "idle", "clip": {}}]},
        {"weight": 0, "states": [{"name": "rest", "clip": {}},
                                 {"name": "wave", "clip": {}, "transitions": [{"to": "rest", "flag": "tired"}]}]}]},
        "Animation": {"states": [{"name": "bow", "clip": {"events": [
            {"time": 0.5, "operation": "waitAnimtorEnd"}], "tracks": [
            {"component": "Transform", "field": "localPosition", "from": [0, 0, 0], "to": [1, 0, 0]}]}}]},
        "DorvoComponent": {}})");
    Ref<DorvoMotionSwtich> motions = role->get<DorvoMotionSwtich>();
    motions->playAnim("wave", 1);
    frames(1);
    EXPECT_TRUE(motions->isCurrAnimStateName(1, "wave") && !motions->isCurrAnimStateName(0, "wave"));
    // Playing on one layer gives it the full weight and takes the weight from the other, so the
    // idle body no longer mixes in.
    EXPECT_TRUE(role->get<Animator>()->layerWeight(0) == 0 && role->get<Animator>()->layerWeight(1) == 1);
    // The flag leads from "wave" to "rest", which shows that it reaches the animator's second
    // layer.
    motions->setBodyAnimBool("tired", true);
    frames(2);
    EXPECT_TRUE(motions->isCurrAnimStateName(1, "rest"));

    int called = 0;
    role->get<DorvoComponent>()->addEventListener("onCompleteEvent", [&](DorvoEvent&) { ++called; });
    role->get<Animation>()->play("bow");
    // The event lies at 0.5 s: not yet told after 12 frames, told after 18, and not again after
    // 48, since the clip does not loop.
    for (auto [count, calls] : {std::pair{12, 0}, {6, 1}, {30, 1}}) {
        frames(count);
        EXPECT_EQ(called, calls);
    }
}

TEST_F(EffectTest, ACameraClipIsReadFromXml) {
    Ref<SceneObject> object = build(R"({"name": "cam", "Camera": {"enabled": false}, "CameraCurve": {}})");
    give("curve", object->get<CameraCurve>());
    // The times given to New are replaced by those in the XML. Type 1 moves the camera along y and
    // type 12 sets its field of view.
    EXPECT_EQ(lua(R"(local clip = VYData.New(0, 0)
                     clip:ParseXml([[<clip start="2" end="4">
                         <c type="1" value="2,5,0,0,0"/><c type="12" value="2,33,0,0,0"/></clip>]])
                     curve:setVyData({clip}) curve:play(3)
                     local read = pcall(clip.ParseXml, clip, '<clip')
                     return clip:getStartTime() .. ' ' .. clip:getEndTime() .. ' ' .. tostring(read))"),
              "2 4 false");
    EXPECT_TRUE(object->transform().localPosition().y == 5 && object->get<Camera>()->fieldOfView == 33);
}

TEST_F(EffectTest, AMotionGetsItsRegionFolderOnceAndLoadsAgainAfterItsAssetWasUnloaded) {
    // This folder is put before the address of a request when it is loaded, which is why the
    // address below begins with "effects/".
    DorvoVer::res_v = "samples/";
    Ref<SceneObject> object = box("motion", {0, 0, 64, 64});
    object->add<UISpriteAnimation>();
    Ref<DorvoMotion> motion = object->add<DorvoMotion>();
    int loaded = 0;
    motion->addEventListener("onCompleteEvent", [&](DorvoEvent&) { ++loaded; });
    Ref<ResTempData> request = create<ResTempData>();
    request->url = "effects/bloomatlas";
    request->scene = "ui";
    request->setAtlas("bloomatlas");
    // In the second round the address already has its folder, which must not be added again or the
    // atlas would not be found.
    for (int round = 0; round < 2; ++round) {
        loaded = 0;
        // Playing before the load must not carry over to the new pictures.
        motion->play();
        motion->load(request);
        ASSERT_TRUE(testing::framesUntil([&] { return loaded == 1; }));
        EXPECT_FALSE(motion->isPlaying) << "a new film waits for `play`";
        motion->load(request);
        EXPECT_EQ(loaded, 2) << "the same request again is answered at once";
        EXPECT_EQ(request->url, "samples/effects/bloomatlas");
        EXPECT_EQ(motion->getTotalFrames(), 4);
        // Unloading drops the pictures and clears the image, so the second round has to load again
        // and is not answered from what the first left.
        motion->UnloadAsset();
        EXPECT_TRUE(motion->getTotalFrames() == 0 && !object->get<Image>()->sprite());
    }
}

TEST(EffectSampleTest, ItLooksAsItShouldAtFixedTimes) {
    // The test makes a game of its own with a fixed step, so that the same count of frames reaches
    // the same moment on each run.
    testing::Game game(1 / 30.0);
    Screen::setSize(640, 1136);
    game.script("GameMain", Files::readText(testing::contentFolder() + "/samples/effects/GameMain.lua"));
    auto isShown = [] { return SceneObject::find("effects(Clone)") != nullptr; };
    ASSERT_TRUE(testing::framesUntil(isShown, 60));
    // The seed is set once the effects are there, so the random numbers used while waiting for
    // them do not change the pictures.
    Random::seed(1);
    game.frames(24);
    EXPECT_TRUE(testing::screenLooksLike("effects_early"));
    // The second picture is taken 51 frames after the seed, at 1.7 s, and the first at 0.8 s.
    game.frames(27);
    EXPECT_TRUE(testing::screenLooksLike("effects_late"));
}

}  // namespace
}  // namespace dorvo
