// What is done to models: turning, throwing, clips and their events.
#include "app/GameMain.h"
#include "config/DorvoCore.h"
#include "engine/animation/AnimationClip.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/renderers/Light.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/sound/SoundListener.h"
#include "scene/DorvoLight.h"
#include "scene/models/DorvoEventObject.h"
#include "scene/models/DorvoModelRotation.h"
#include "scene/models/FlyToyHelper.h"
#include "scene/models/ModelPlayAnim.h"
#include "scene/models/SceneObjectProxy.h"
#include "support/Things.h"
#include "ui/DorvoInputManager.h"
#include "ui/DorvoPanel.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {
namespace {

using testing::block, testing::isAt, testing::placed;

/// A model in the middle of the screen with its hair above it, behind a widget that covers both.
class ModelRotationTest : public testing::AppEventsTest {
protected:
    ModelRotationTest() {
        // The body spans heights -1 to 1 and the hair 1 to 3, so they meet without overlapping.
        // The model is moved only after both hang on it, and takes them along.
        for (auto [name, height] : {std::pair("girl_body", 0.0f), {"hair", 2.0f}}) {
            Ref<BoxCollider> part = block(name, {0, height, 0}, {2, 2, 2});
            part->sceneObject().setLayer(1);
            part->transform().setParent(&model->transform());
        }
        model->transform().setPosition(DorvoCore::popSceneCam->transform().position() + Vector3(0, 0, 10));
        rotation->setRotObj(model);
        note("ModelClientEvent");
    }
    // Brings the angle into the range from -180 to 180, so that 315 reads as -45.
    float yaw() const { return std::remainder(model->transform().eulerAngles().y, 360.0f); }

    // `beside` lies on the widget, which begins at x 20, but misses the model.
    const Vector2 body{320, 568}, hair{320, 790}, beside{60, 568};
    Ref<SceneObject> model = SceneObject::make("girl");
    Ref<DorvoModelRotation> rotation = box("stage", {20, 300, 600, 600})->add<DorvoModelRotation>();
};

TEST_F(ModelRotationTest, AFingerOnTheBodyTurnsItADegreeForEachPixel) {
    settle();
    // Only x counts: 45 pixels to the right give -45 degrees, and the 20 upwards nothing.
    drag(body, body + Vector2(45, 20), 3);
    EXPECT_NEAR(yaw(), -45, 1e-3);
    release(body + Vector2(-30, 0));  // the last piece comes with the release
    EXPECT_NEAR(yaw(), 30, 1e-3);
    for (Vector2 from : {hair, beside}) drag(from, from + Vector2(45, 0)), release(from + Vector2(45, 0));
    rotation->EnableRot = false;
    drag(body, body + Vector2(45, 0)), release(body + Vector2(45, 0));
    EXPECT_NEAR(yaw(), 30, 1e-3);
    EXPECT_EQ(heard(), "");
}

TEST_F(ModelRotationTest, ATapTellsWhatWasTouchedUnlessSomethingIsInTheWay) {
    rotation->dispatchClickModel = true;
    click(hair);
    EXPECT_EQ(heard(), "ModelClientEvent:hair ");
    // Eight pixels still count as a tap. One on the body sends two events, the first with the name
    // of the part and the second without.
    drag(body, body + Vector2(8, 0)), release(body + Vector2(8, 0));
    EXPECT_EQ(heard(), "ModelClientEvent:girl_body ModelClientEvent ");

    // The popup manager's model texture blocks taps while it is active. It is hidden again before
    // the next click, so that click tests the button alone.
    SceneObject& mask = DorvoPopupwinManager::Instance()->getModelTexture()->sceneObject();
    mask.setActive(true);
    click(body);
    mask.setActive(false);
    rotation->bCameraHoveredCheck = true;
    Ref<SceneObject> button = box("button", {300, 550, 40, 40});
    click(body);
    // Answers for both clicks, the one under the texture and the one under the button, as `heard`
    // starts afresh after each call.
    EXPECT_EQ(heard(), "");
    button->destroyNow();
    click(body);
    EXPECT_NE(heard(), "");
    rotation->Dispose();
    click(body);
    EXPECT_EQ(heard(), "");
}

TEST_F(ModelRotationTest, AReleaseThatNobodyHeardOfEndsThePress) {
    settle();
    press(body);
    DorvoInputManager::setdisabledTime(1);
    release(body);
    frames(1);
    // Were the press still held, this move of 260 pixels to the left would turn the model by 260
    // degrees.
    Input::mouseMove(beside);
    frames(1);
    EXPECT_EQ(yaw(), 0);
}

TEST_F(ModelRotationTest, OnItsWidgetADragTurnsAndIsNoClick) {
    // Without the raycast the whole widget is the handle, so a drag that misses the model turns it
    // too.
    rotation->UseRaycastHit = false;
    give("rotation", rotation);
    lua("clicks = 0 rotation:addEventListener('onClickEvent', function() clicks = clicks + 1 end)");
    settle();
    drag(beside, beside + Vector2(45, 0), 3);
    EXPECT_NEAR(yaw(), -45, 1e-3);
    // The finger ends where it began, which brings the model back to 0. It is no click all the
    // same: what counts is that it has been away, not how far apart the two ends are.
    moveTo(beside), release(beside);
    EXPECT_NEAR(yaw(), 0, 1e-3);
    EXPECT_EQ(heard() + lua("return clicks"), "0");
    click(beside);
    EXPECT_EQ(heard() + lua("return clicks"), "ModelClientEvent 1");
}

using ModelPartsTest = testing::AppEventsTest;

TEST_F(ModelPartsTest, AToyFliesItsCurveAndTellsWhereItLands) {
    block("lawn", {0, -0.5f, 0}, {100, 1, 100});
    Ref<FlyToyHelper> toy = placed<FlyToyHelper>("toy", {0, 1.5f, 0});
    give("toy", toy);
    // The toy is not enabled yet, so this flight must not start.
    lua("toy.speed, toy.gravity, toy.xz_speed = 10, 10, 2 toy:beginFly(Vector2(1, -0.5))");
    frames(3);
    EXPECT_TRUE(isAt(toy->getPosition(), {0, 1.5f, 0}));
    // The first handler stops the flight as soon as something is hit, which keeps `seen` to one
    // entry of that kind.
    EXPECT_EQ(lua(R"(
        seen = ''
        toy:addEventListener('OnControllerColliderHit', function(event)
            seen = seen .. event.data.sceneObject.name .. ' ' .. toy:getFlags() .. ' ' .. tostring(event.target == toy)
            toy:setCanFly(false)
        end)
        toy:getOnColliderProxy():addEventListener('OnCollisionEnter', function(event)
            seen = seen .. ', rests on ' .. event.data.collider.name
        end)
        toy.isEnabled = true
        toy:beginFly(Vector2(1, -0.5)))"),
              "");
    frames(30);
    EXPECT_TRUE(isAt(toy->getPosition(), {1.02f, 6.4f, -0.51f}, 0.01f));
    frames(60);
    EXPECT_EQ(lua("return seen"), "lawn 4 true, rests on lawn");
    EXPECT_NEAR(toy->getPosition().y, 1, 0.01);
}

TEST_F(ModelPartsTest, AScriptRequiresThePhysicsItNeedsAndHearsOfATrigger) {
    // A name is written down only when it differs from the last, so many frames of staying count
    // once. The ball is a trigger, so no collision may turn up in the list.
    EXPECT_EQ(lua(R"(
        for _, name in ipairs {'MeshCollider', 'Rigidbody', 'CapsuleCollider', 'AnimatorController', 'BlendWeights'} do
            require('Engine.' .. name)
        end
        gate, ball, seen = SceneObject.New('gate'), SceneObject.New('ball'), {}
        gate:AddComponent('MeshCollider').sharedMesh = Resources.Load('samples/town/block', 'Mesh')
        ball:AddComponent('SphereCollider').isTrigger = true
        ball:AddComponent('Rigidbody').isKinematic = true
        local proxy = gate:AddComponent('OnColliderProxy')
        for _, name in ipairs {'OnTriggerEnter', 'OnTriggerStay', 'OnTriggerExit', 'OnCollisionEnter'} do
            proxy:addEventListener(name, function(event)
                if seen[#seen] ~= name and event.data.name == 'ball' then seen[#seen + 1] = name end
            end)
        end)"),
              "");
    frames(3);
    // Lifts the ball out of the gate, in which it has been for the three frames before.
    lua("ball.transform.position = Vector3(0, 1.6, 0)");
    frames(1);
    EXPECT_EQ(lua("return table.concat(seen, ' ')"), "OnTriggerEnter OnTriggerStay OnTriggerExit");
}

TEST_F(ModelPartsTest, ClipsReachTheScriptsOnlyInBattleAndNoSkillEndsBeforeOnePlayed) {
    Ref<SceneObject> model = placed<DorvoEventObject>("model")->owner();
    for (const char* name : {"playModelAnim", "skill0end", "skill1hit", "camInter"}) note(name);
    // Outside battle nothing is passed on, so `early` is missing below.
    model->send("playModelAnim", {"early"});
    DorvoEventObject::battle_enabled = true;
    // The first skill0end is dropped, as nothing has been played yet; the last one follows
    // playModelAnim and gets through.
    for (const char* name : {"skill0end", "skill1hit", "camInter", "playModelAnim", "skill0end"})
        model->send(name, {"x"});
    EXPECT_EQ(heard(), "skill1hit camInter:x playModelAnim:x skill0end ");
}

TEST_F(ModelPartsTest, AModelPlaysItsStateOnTheLayerThatIsNamed) {
    // Two layers are called arms, and the last of them, 2, is taken. No layer is called tail, so
    // that falls back to layer 0.
    for (auto [name, layer] : {std::pair("arms", 2), {"tail", 0}}) {
        Ref<ModelPlayAnim> model = placed<ModelPlayAnim>("model");
        Ref<Animator> animator = placed<Animator>("body");
        animator->transform().setParent(&model->transform());
        for (int i = 0; i < 3; ++i) animator->addState("idle", nullptr, i), animator->addState("wave", nullptr, i);
        animator->layers()[1]->name = animator->layers()[2]->name = "arms";
        model->layerName = name, model->state = "wave", model->time = 0.5f;
        // The state is due after a time of 0.5, which runs out between the tenth and the twentieth
        // frame.
        frames(10);
        EXPECT_EQ(animator->currentState(layer), "idle");
        frames(10);
        for (int i = 0; i < 3; ++i) EXPECT_EQ(animator->currentState(i), i == layer ? "wave" : "idle");
        EXPECT_EQ(animator->layerWeight(1), 0);
        EXPECT_EQ(animator->layerWeight(layer), 1);
    }
}

// Keeps the position it finds in its late update, to be compared with the one at the end of the
// frame.
class Watcher : public Component {
public:
    static void describe(ClassOf<Watcher>& it) { it.extends<Component>(); }
    void onLateUpdate() override { seen = transform().localPosition(); }

    Vector3 seen{0};
};

TEST_F(ModelPartsTest, WhatFollowsABoneFindsThePoseOfThisFrame) {
    Ref<AnimationTrack> track = create<AnimationTrack>();
    track->component = "Transform", track->field = "localPosition";
    track->from = Vector3(0), track->to = Vector3(9);
    Ref<AnimationClip> clip = create<AnimationClip>();
    clip->tracks = {track};
    Ref<Watcher> watcher = placed<Watcher>("bone");  // it is older than the animator
    Ref<Animator> other = placed<Animator>("other");
    other->addState("rise", clip);
    // The animator under test has no states of its own and gets them with the other's controller.
    give("animator", watcher->sceneObject().add<Animator>()), give("other", other);
    EXPECT_EQ(lua("animator.controller = other.controller return animator:GetCurrentStateName(0)"), "rise");
    frames(5);
    // Shows that the clip has moved the bone, or two zeros would pass for equal.
    EXPECT_GT(watcher->seen.x, 0);
    // If late updates ran before the animators, the position seen would be one frame behind.
    EXPECT_EQ(watcher->seen, watcher->transform().localPosition());
}

TEST_F(ModelPartsTest, TheARViewFindsNothingAndLeavesTheListeningToTheGame) {
    give("main", World::find<GameMain>());
    EXPECT_EQ(lua("return tostring(main:startAR('key'))"), "false");
    Ref<SoundListener> listener(SceneObject::find("arp(Clone)/camera")->get<SoundListener>());
    frames(1);
    EXPECT_FALSE(listener->isEnabled());
    EXPECT_EQ(lua("main:hideAR()"), "");
    // A Ref turns false when its object is destroyed, so this shows that hiding takes the view
    // down without waiting for a frame.
    EXPECT_FALSE(listener);
}

TEST_F(ModelPartsTest, AnEffectInTheUISortsWhatShows) {
    Ref<SceneObjectProxy> proxy = placed<SceneObjectProxy>("holder");
    Ref<MeshRenderer> shown = placed<MeshRenderer>("shown"), hidden = placed<MeshRenderer>("hidden");
    for (const auto& part : {shown, hidden}) part->transform().setParent(&proxy->transform());
    hidden->sceneObject().setActive(false);
    proxy->order = 7;
    proxy->reflashOrder();
    EXPECT_EQ(shown->sortingOrder(), 0);
    proxy->isUIEffect = true;
    proxy->reflashOrder();
    EXPECT_EQ(shown->sortingOrder(), 7);
    EXPECT_EQ(hidden->sortingOrder(), 0);
}

TEST_F(ModelPartsTest, TheLastLightIsTheScenesAndAllAreOff) {
    Ref<Light> sun = placed<Light>("sun"), moon = placed<Light>("moon");
    // Each light added takes the place of the one before, so the moon has to come last.
    for (const auto& light : {sun, moon}) light->sceneObject().add<DorvoLight>();
    EXPECT_EQ(DorvoCore::light, moon);
    EXPECT_FALSE(sun->isEnabled() || moon->isEnabled());
}

}  // namespace
}  // namespace dorvo
