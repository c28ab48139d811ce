// Cameras in their parts, and what moves them.
#include "app/GameMain.h"
#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "core/TimeManager.h"
#include "effects/RadialBlur.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Screen.h"
#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/drawing/renderers/Skybox.h"
#include "engine/input/Input.h"
#include "engine/platform/Platform.h"
#include "scene/DorvoCamera.h"
#include "scene/DorvoCameraUtils.h"
#include "scene/SceneEnum.h"
#include "scene/controls/CameraShake.h"
#include "scene/controls/LookCamera.h"
#include "scene/controls/MouseMapMove.h"
#include "scene/controls/MouseOrbit.h"
#include "scene/controls/MouseOrbitSimple.h"
#include "scene/controls/SmoothCamera.h"
#include "scene/controls/SmoothFollow.h"
#include "services/DorvoLuaIO.h"
#include "support/GirlStage.h"
#include "support/Pictures.h"
#include "support/Things.h"
#include "ui/DorvoPanel.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {
namespace {

using testing::block, testing::isAt, testing::placed;

class SceneCameraTest : public testing::AppEventsTest {
protected:
    static Ref<Transform> point(Vector3 position) {
        Ref<Transform> made = &SceneObject::make("point")->transform();
        made->setPosition(position);
        return made;
    }
    /// Two fingers, each step moving both by so many pixels from the middle.
    void pinch(int steps, float pixels) {
        // The comma expressions form one statement, so the if covers both touches and the frame
        // after them. Fingers already down are kept, and a later call goes on from their last
        // spread.
        if (Input::touches().empty()) Input::fingerDown(1, {320, 500}), Input::fingerDown(2, {320, 600}), frames(1);
        while (steps-- > 0) {
            // Each finger moves by pixels, so their distance changes by twice that: after pinch(2,
            // 5) they are 100 + 2 * 10 = 120 apart.
            spread += pixels;
            Input::fingerMove(1, {320, 500 - spread}), Input::fingerMove(2, {320, 600 + spread}), frames(1);
        }
    }
    static Color32 pixel(int x, int y) { return Screen::picture().at(x, y); }

    // Bound when the fixture is constructed, after its base, so the base must already have put a
    // battle camera in DorvoCore. It stays bound to that camera even if a test registers another.
    Transform& camera = DorvoCore::battleMiddleCam->transform();
    float spread = 0;
};

TEST_F(SceneCameraTest, ASecondBattleCameraTakesOverAllButTheRigThatStillStands) {
    auto rigged = [] {
        SceneObject::Assembly assembly;
        Ref<Camera> made = placed<Camera>("camera");
        made->transform().setParent(point({}));
        made->transform().parent()->setParent(point({}));
        made->sceneObject().add<DorvoCamera>()->battle = true;
        made->sceneObject().add<Skybox>();
        return made;
    };
    Ref<Camera> first = rigged(), second = rigged();
    EXPECT_EQ(DorvoCore::battleMiddleCam, second);
    // The container is still the first camera's parent, though battleMiddleCam has moved on to the
    // second.
    EXPECT_EQ(DorvoCore::battleCamContainer, first->transform().parent()->owner());
    EXPECT_FALSE(second->isEnabled() || second->sceneObject().get<CameraShake>()->isEnabled());
    EXPECT_FALSE(DorvoCore::getBattleSkyBox());
    // With the base of the first rig gone its place is free, and the third rig fills it.
    DorvoCore::battleCamContainerBase->destroyNow();
    Ref<Camera> third = rigged();
    EXPECT_EQ(DorvoCore::battleCamContainerBase, third->transform().parent()->parent()->owner());
}

TEST_F(SceneCameraTest, ACharacterInAWindowStandsBeforeTheBattleAndBehindADialog) {
    const Ref<Camera>&battle = DorvoCore::battleMiddleCam, &windows = DorvoCore::popSceneCam;
    Ref<MeshRenderer> wall = placed<MeshRenderer>("wall", battle->transform().position() + Vector3(-0.5f, -0.5f, 1));
    wall->setMesh(Resources::load<Mesh>("samples/town/block"));
    wall->setSharedMaterial(Resources::load<Material>("samples/town/hedge"));

    testing::Girl girl(windows->transform().position() + Vector3(0, -0.8f, 2));
    girl.look->sceneObject().destroyNow();  // as a model is that comes without a mesh to be combined
    SkinnedMeshCombiner::Combine(girl.body, girl.parts, SkinnedMeshCombineMode::SingleRenderer, girl.manifest);

    Ref<SceneObject> window = box("window", {0, 0, 640, 330});
    for (const Ref<Camera>& one : {battle, windows}) one->setEnabled(true);
    give("host", window->add<DorvoComponent>());
    lua("local question = DorvoConfirmWinData.New() question.info = 'Take this dress?' host:openPopupwin(question)");
    frames(10);
    EXPECT_TRUE(testing::screenLooksLike("window_over_battle"));
}

TEST_F(SceneCameraTest, OnlyRenderCamerasWithSomethingBelowThemComeOnAndTheRegistryKnows) {
    Ref<Camera> empty = DorvoCore::renderCam1, filled = DorvoCore::renderCam3;
    // The child makes the difference: setAllRenderCam(true) switches on filled and passes over
    // empty, which has nothing below it.
    point({})->setParent(&filled->transform());
    EXPECT_EQ(filled->fieldOfView, 30);
    EXPECT_FALSE(DorvoCore::trailObj->isActive() || DorvoCore::trailCam->sceneObject().isActive());
    EXPECT_FALSE(DorvoCamera::checkCamEnabled());
    DorvoCamera::setAllRenderCam(true);
    EXPECT_TRUE(filled->isEnabled() && !empty->isEnabled() && DorvoCamera::checkCamEnabled());
    // Only the object is switched off, not the camera component, so checkCamEnabled has to look at
    // both.
    filled->sceneObject().setActive(false);
    EXPECT_FALSE(DorvoCamera::checkCamEnabled());
    DorvoCamera::setAllRenderCam(false);
    EXPECT_FALSE(filled->isEnabled());

    auto lines = [] { return std::ranges::count(DorvoCamera::logCache(), "---- renderCamera1------"); };
    EXPECT_EQ(lines(), 1);
    empty->sceneObject().destroyNow();
    EXPECT_EQ(lines(), 0);
}

TEST_F(SceneCameraTest, PlacesOfTheScenesAndOfTheMouseAreFoundInTheUI) {
    auto onScreen = [](Vector3 inUI) { return Vector3(Vector2(DorvoCore::uiCamera->worldToScreen(inUI)), 0); };
    // x = -50 lies left of the screen, so the conversions must not clamp to its edge.
    Vector3 beside(-50, 300, 5);
    EXPECT_TRUE(isAt(onScreen(DorvoCameraUtils::bxWorldToScreen(DorvoCore::battleMiddleCam->screenToWorld(beside))),
                     {-50, 300, 0}, 0.1f));
    EXPECT_TRUE(isAt(onScreen(DorvoCameraUtils::worldToScreen2(DorvoCore::popSceneCam->screenToWorld(beside))),
                     {-50, 300, 0}, 0.1f));
    Input::mouseMove({600, 30});
    frames(1);
    Ref<SceneObject> tip = box("tip", {0, 0, 100, 40});
    tip->add<DorvoComponent>();
    // The tip is 100 by 40 and lands 60 left of the pointer and 30 further along y: half its size,
    // 50 and 20, and 10 more on each axis.
    EXPECT_TRUE(isAt(onScreen(DorvoCameraUtils::getMousePosInUI2(tip)), {540, 60, 0}, 0.1f));
}

TEST_F(SceneCameraTest, ARayUnderThePointerHitsWhatTheCameraSeesUnlessTheUILiesInFront) {
    give("main", GameMain::Instance());
    const Vector2 pointer(200, 700);
    Input::mouseMove(pointer);
    int unseenLayer = 3;
    for (const Ref<Camera>& eye : {DorvoCore::popSceneCam, DorvoCore::battleMiddleCam}) {
        const int seenLayer = eye == DorvoCore::popSceneCam ? 1 : 0;
        // The block on the unseen layer is nearer, 5 against 9, so a ray that ignored the culling
        // mask would hit it first.
        for (auto [name, distance, layer] : {std::tuple("unseen", 5, unseenLayer), {"seen", 9, seenLayer}})
            block(name, eye->screenToWorld(Vector3(pointer, distance)), {1, 1, 1})->sceneObject().setLayer(layer);
    }
    frames(1);
    const std::string hits = R"(
        local names = ''
        for camera = 0, 1 do
            local hit = main:cameraRaycastHit(camera)
            names = names .. (hit and hit.name or 'nothing') .. ' '
        end
        return names)";
    EXPECT_EQ(lua(hits), "seen seen ");
    // Layer 3 joins the mask of the battle camera alone, so camera 1 in the script now stops at
    // the nearer block while camera 0 still passes it.
    DorvoCore::battleMiddleCam->cullingMask |= 1 << unseenLayer;
    EXPECT_EQ(lua(hits), "seen unseen ");
    // The button spans 180 to 220 and 680 to 720, which takes in the pointer at (200, 700) and
    // stops both rays.
    box("button", {180, 680, 40, 40});
    frames(1);
    EXPECT_EQ(lua(hits), "nothing nothing ");
}

TEST_F(SceneCameraTest, AScreenOfFourToThreeShowsABand) {
    Ref<Camera> ui = DorvoCore::uiCamera, scene = DorvoCore::battleMiddleCam;
    DorvoCamera::setCameraAdjust(ui);
    EXPECT_EQ(ui->viewport(), (Rect{0, 0, 1, 1}));
    Screen::setSize(1024, 768);
    for (const Ref<Camera>& one : {ui, scene}) DorvoCamera::setCameraAdjust(one);
    // 0.8889 of 768 is about 683 pixels, which gives a picture of 3 to 2; the 0.1111 left over is
    // halved into 0.0556 on each side.
    EXPECT_TRUE(isAt({ui->viewport().y, ui->viewport().width, ui->viewport().height}, {0.0556f, 1, 0.8889f}));
    // 256 is a quarter of 1024. The 10 lies inside the band, which is 0.0556 * 768 or about 43
    // pixels high, so y is held at the picture's edge, 0.
    Input::mouseMove({256, 10});
    frames(1);
    EXPECT_TRUE(isAt(DorvoCameraUtils::getMousePosInUI(), ui->viewportToWorld({0.25f, 0, 0})));
    Vector3 seen = scene->viewportToWorld({0.3f, 0.9f, 5});
    EXPECT_TRUE(isAt(DorvoCameraUtils::worldToScreen(seen), ui->viewportToWorld({0.3f, 0.9f, 0}), 0.01f));
    EXPECT_TRUE(DorvoCameraUtils::inCamView(seen));
    // This point has the same viewport x and y as the one before the camera, so its depth alone
    // must rule it out.
    EXPECT_FALSE(DorvoCameraUtils::inCamView(scene->viewportToWorld({0.3f, 0.9f, -5})));
}

TEST_F(SceneCameraTest, TheScreenIsClearedAfterTheUIAsAskedFor) {
    box("white", {0, 0, 100, 100});
    lua("DorvoCamera.clearColor = Color(1, 0, 0, 1)");
    // The cases build on one another, as the flags stay set. Clearing alone leaves the box; with
    // bClearColor its place turns red; neither dropping the depth clear nor enabling the clear
    // again undoes that; disabling it brings the box back.
    struct Case {
        const char* script;
        Color32 shown;
    } cases[] = {{"enableDorvoCameraClear = true", {}},
                 {"bClearColor = true", {255, 0, 0}},
                 {"bClearDepth = false", {255, 0, 0}},
                 {"enableDorvoCameraClear = true", {255, 0, 0}},
                 {"enableDorvoCameraClear = false", {}}};
    for (const Case& one : cases) {
        EXPECT_EQ(lua(std::string("DorvoCamera.") + one.script), "");
        frames(1);
        EXPECT_EQ(pixel(50, 50), one.shown) << one.script;
    }
}

TEST_F(SceneCameraTest, TheBlurGrowsToItsEndAndSparesTheMiddle) {
    // The middle box covers the pixel read at (321, 568). The rim begins at x = 560, so 555 lies
    // just outside it and 565 just inside: blurring must brighten the first and dim the second.
    box("middle", {320, 548, 20, 40}), box("rim", {560, 468, 80, 200});
    frames(1);
    Color32 behind = pixel(555, 568);
    auto* ui = DorvoCore::uiCamera->sceneObject().get<DorvoCamera>();
    ui->add_RadialBlur(0.1f);
    // Stepped by hand, so that the strength has settled near 3 before a frame is drawn.
    for (int i = 0; i < 100; ++i) ui->update_RadialBlue();
    EXPECT_NEAR(ui->sceneObject().get<RadialBlur>()->sampleStrength, 3, 0.06);
    frames(1);
    EXPECT_EQ(pixel(321, 568), Color32());
    EXPECT_GT(pixel(555, 568).r, behind.r + 20);
    EXPECT_LT(pixel(565, 568).r, 235);
    ui->remove_RadialBlue();
    frames(1);
    EXPECT_EQ(pixel(555, 568), behind);
}

TEST_F(SceneCameraTest, AShakeDiesAwayAndLeavesTheCameraWhereItBelongs) {
    // A turn other than zero, so that a shake ending at the identity rotation would be noticed.
    camera.setEulerAngles({10, 20, 0});
    Vector3 rest = camera.localPosition();
    Quaternion turned = camera.localRotation();
    EXPECT_EQ(lua(R"(
        local shake = CameraShake.instance
        shake.speed, shake.decay, ends = 2 * math.pi, 0.5, 0
        shake.allCameraShakesCompleted = function() ends = ends + 1 end
        CameraShake.Shake())"),
              "");
    float widest[2] = {};
    for (int i = 0; i < 58; ++i)
        frames(1), widest[i / 30] = std::max(widest[i / 30], glm::distance(camera.position(), rest));
    EXPECT_NEAR(widest[0], 0.172, 0.003);
    EXPECT_NEAR(widest[1], 0.086, 0.003);
    EXPECT_NE(camera.localRotation(), turned);
    frames(4);
    EXPECT_EQ(camera.localPosition(), rest);
    EXPECT_EQ(camera.localRotation(), turned);
    EXPECT_EQ(lua("return tostring(CameraShake.isShaking) .. ends"), "false1");

    lua("CameraShake.Shake()"), frames(5), lua("CameraShake.Shake()"), frames(5);
    // Moved in the middle of a shake, so (7, 8, 9) has to become the place it returns to, instead
    // of the earlier rest.
    camera.setPosition({7, 8, 9});
    // A frame is a thirtieth of a second, so 0.2 lasts 6 frames: after 3 the cancel still runs,
    // after 8 it is done.
    lua("CameraShake.CancelShake(0.2)"), frames(3);
    EXPECT_EQ(lua("return tostring(CameraShake.isCancelling)"), "true");
    frames(5);
    EXPECT_EQ(camera.position(), Vector3(7, 8, 9));
    lua("CameraShake.Shake()"), frames(5);
    // No frame runs after this, so the deactivation itself must put the camera back.
    camera.sceneObject().setActive(false);
    EXPECT_EQ(camera.position(), Vector3(7, 8, 9));
}

TEST_F(SceneCameraTest, AFollowCameraKeepsBehindAndEasesItsHeight) {
    Ref<SmoothFollow> follow = camera.sceneObject().add<SmoothFollow>();
    Ref<Transform> target = point({1, 0, 0});
    follow->setTarget(target);
    EXPECT_TRUE(isAt(camera.position(), {1, 12, -12}));
    target->setPosition({3, 15, 0});
    frames(1);
    // x follows within the frame, while the height eases: it has 15 to go, from 12 to 15 + 12 =
    // 27, and gains a fifteenth of that.
    EXPECT_TRUE(isAt(camera.position(), {3, 13, -12}));
    target->setPosition({0, -4, 0});  // the origin is never followed
    follow->setTween_distance(5, 1);
    frames(3);
    EXPECT_TRUE(isAt(camera.position(), {3, 13, -12}));
    // The tween goes on while the camera stands still: 12 - 7 * 3 / 30 = 11.3. With 28 frames more
    // it is one past its end, where the distance must be exactly 5.
    EXPECT_NEAR(follow->distance(), 11.3, 1e-3);
    frames(28);
    EXPECT_EQ(follow->distance(), 5);

    Ref<DorvoBehaviour> character = placed<DorvoBehaviour>("character", {9, 9, 9});
    follow->setTarget(character);
    EXPECT_TRUE(isAt(camera.position(), {0, 12, -5}));  // it names its own point
    character->Dispose();
    EXPECT_FALSE(follow->getTarget());
}

TEST_F(SceneCameraTest, AFollowCameraSwingsBehindItsTargetAndTurnsAsItIsTold) {
    Ref<SmoothFollow> follow = camera.sceneObject().add<SmoothFollow>();
    Ref<Transform> target = point({1, 0, 0});
    follow->setTarget(target);
    target->setEulerAngles({0, 270, 0});
    follow->wantedRotation = {0, 90, 0};
    frames(1);  // a tenth of each way, and the short one round the target
    // Yaw 270 is reached as -90, so the first tenth is -9 degrees: 12 * sin 9 = 1.877 to the side
    // and 12 * cos 9 = 11.852 behind. The long way round would put the camera on the other side.
    EXPECT_TRUE(isAt(camera.position(), {2.877f, 12, -11.852f}, 0.01f));
    EXPECT_NEAR(camera.eulerAngles().y, 8.33, 0.01);
}

TEST_F(SceneCameraTest, PresetsGoThroughTheCamerasHooks) {
    std::string calls;
    // The hooks write down their calls in order; ~ marks a tweened field of view and = one set at
    // once.
    DorvoEngConfig::setCamFov = [&](float fov, bool tween, float, bool) {
        calls += (tween ? "~" : "=") + Value(fov).toText();
    };
    DorvoEngConfig::setCamRot = [&](Vector3 turn, bool, float, bool) { calls += " y" + Value(turn.y).toText() + " "; };
    Ref<SmoothFollow> follow = camera.sceneObject().add<SmoothFollow>();
    follow->changeMode1(false, false), follow->changeMode1(false, false), follow->changeMode1(true, true);
    EXPECT_EQ(std::exchange(calls, {}), "~40 y-135 ");
    follow->setTarget(point({0, 0, 0}));
    // Yaw -135 at a distance of 20 gives 20 * sin 45 = 14.142 on both axes.
    EXPECT_TRUE(isAt(camera.position(), {14.142f, 19, 14.142f}));
    SmoothFollow::fov = 25, SmoothFollow::distance2 = 6;
    follow->changeMode2(false, false);
    follow->setDistance(10);
    // The argument is a time: from 10 to distance2 = 6 in 2 seconds passes 8 after 30 frames, and
    // with 0 the distance is there at once. The turn comes before the field of view here, the
    // reverse of changeMode2.
    follow->resetCam(2);
    EXPECT_EQ(calls, "=25 y0  y0 ~25");
    frames(30);
    EXPECT_NEAR(follow->distance(), 8, 1e-3);
    follow->resetCam(0);
    EXPECT_EQ(follow->distance(), 6);
}

TEST_F(SceneCameraTest, AGlideHoldsAllFollowCamerasUntilItEndsHoweverItDoes) {
    Ref<SmoothFollow> other = placed<SmoothFollow>("other");
    Ref<Transform> target = point({0, 0, 0});
    other->setTarget(target);
    // A glide may run its time, lose its timers or be destroyed. Each ending has to release the
    // hold, or the other follow cameras would stay where they are.
    std::function<void(SmoothFollow&)> endings[] = {
        [&](SmoothFollow& one) {
            frames(18);
            EXPECT_TRUE(one.isEnabled());
        },
        [](SmoothFollow&) { TimeManager::Instance()->removeAllTimeByDomain(SceneEnum::scene2); },
        [](SmoothFollow& one) { one.destroyNow(); }};
    for (auto& end : endings) {
        Ref<SmoothFollow> gliding = placed<SmoothFollow>("gliding");
        gliding->setTarget(target);
        gliding->setEnabled(false);
        gliding->tweenPos();
        // The target moves on by 1 each round and is not put back, so the checks are relative to
        // it: 1 short while held, level once released.
        target->setPosition(target->position() + Vector3(1, 0, 0));
        frames(3);
        EXPECT_NEAR(other->transform().position().x, target->position().x - 1, 1e-3);
        end(*gliding);
        frames(1);
        EXPECT_NEAR(other->transform().position().x, target->position().x, 1e-3);
    }
}

TEST_F(SceneCameraTest, ATrailingCameraStaysBehindInTheWorldAndSignsHeadItsWay) {
    Ref<SmoothCamera> trailing = camera.sceneObject().add<SmoothCamera>();
    Ref<LookCamera> sign = placed<LookCamera>("sign");
    Ref<Transform> target = point({10, 0, 10});
    target->setEulerAngles({0, 90, 0});
    trailing->setTarget(target);
    trailing->immUpdate();
    EXPECT_TRUE(isAt(camera.position(), {13, 2, 10}));
    frames(150);
    EXPECT_TRUE(isAt(camera.position(), {13, 2, 7}));
    EXPECT_TRUE(isAt(camera.forward(), glm::normalize(Vector3(-3, -2, 3))));
    // The sign takes the camera's heading without its tilt: (-3, -2, 3) with y dropped points
    // along (-1, 0, 1).
    EXPECT_TRUE(isAt(sign->transform().forward(), glm::normalize(Vector3(-1, 0, 1))));
}

TEST_F(SceneCameraTest, TheOrbitTurnsWithinItsLimitsAndZooms) {
    Ref<MouseOrbit> orbit = DorvoLuaIO::addMouseOrbit();
    give("orbit", orbit), give("target", point({5, 0, 0}));
    EXPECT_EQ(lua("orbit:setTarget(target) orbit.distanceLerp, orbit.distance, orbit.enabled = 8, 8, true"), "");
    frames(1);
    // With both distances at 8 nothing is left to ease. A pitch of 10 degrees gives 8 * sin 10 =
    // 1.389 up and 8 * cos 10 = 7.878 back.
    EXPECT_TRUE(isAt(camera.position(), {5, 1.389f, -7.878f}));
    drag({300, 500}, {310, 490});
    EXPECT_TRUE(isAt(camera.eulerAngles(), {14, 8, 0}, 0.01f));
    // The first 10 pixels each way made 8 degrees of yaw and 4 of pitch; these 290 and 390 more go
    // far past the limits, so x stops at 13 and y at 30.
    moveTo({600, 100}), release({600, 100});
    EXPECT_EQ(Vector2(orbit->x, orbit->y), Vector2(13, 30));

    SceneObject& mask = DorvoPopupwinManager::Instance()->getModelTexture()->sceneObject();
    mask.setActive(true);
    // Dragged leftwards, so x would leave 13 if the active model texture did not block the orbit.
    drag({600, 100}, {100, 900}), release({100, 900});
    EXPECT_EQ(orbit->x, 13);
    mask.setActive(false);

    orbit->scrollMouseBool = true;
    Input::wheelTurn({0, 1});
    frames(60);
    EXPECT_NEAR(glm::distance(camera.position(), {5, 0, 0}), 6, 0.01);
    Platform::current = Platform::Kind::android;
    // A step changes scrollDist by 0.5. Opening twice from 3.75 would give 2.75 and is held at 3;
    // closing three times then gives 4.5.
    orbit->scrollDist = 3.75f;
    pinch(2, 5);
    EXPECT_EQ(orbit->scrollDist, 3);
    pinch(3, -5);
    EXPECT_EQ(orbit->scrollDist, 4.5f);
    orbit->resumeCam();
    EXPECT_TRUE(isAt(camera.position(), {0, 2, -10}));
}

TEST_F(SceneCameraTest, TheFixedViewStopsAtTheFirstBuildingInItsWay) {
    Ref<MouseOrbit> orbit = camera.sceneObject().add<MouseOrbit>();
    orbit->setTarget(point({0, 0, 0}));
    orbit->rotateCameraBool = false;
    struct Case {
        const char* tag;
        float at, camera;
    } cases[] = {{"tree", -3, -10}, {"build", -20, -10}, {"build", -8, -7.5f}, {"build", -5, -4.5f}};
    // The blocks stay from case to case, so the tree at -3 is nearest throughout and must still be
    // passed over. The building at -20 is behind the camera; those at -8 and -5 stop it half a
    // unit before them, and the nearer one wins.
    for (const Case& one : cases) {
        block("thing", {0, 0, one.at}, {1, 1, 1})->sceneObject().setTag(one.tag);
        frames(1);
        EXPECT_TRUE(isAt(camera.position(), {0, 0, one.camera})) << one.at;
    }
}

TEST_F(SceneCameraTest, APinchIsCountedBetweenItsBounds) {
    DorvoLuaIO::addMouseScale();
    note("zoomBigEvent"), note("zoomSmallEvent");
    // 50 of the 60 opening steps are reported and then 90 of the 100 closing ones, so the count
    // stops at a bound each way. spread ends at 240 - 200 = 40, so the fingers do not cross.
    pinch(60, 4);
    EXPECT_EQ(std::ranges::count(heard(), 'B'), 50);
    pinch(100, -2);
    EXPECT_EQ(std::ranges::count(heard(), 'S'), 90);
}

TEST_F(SceneCameraTest, DragsBesideTheUITurnAThingAndMoveARig) {
    box("button", {0, 0, 100, 100});
    Ref<MouseOrbitSimple> thing = placed<MouseOrbitSimple>("thing");
    frames(1);
    EXPECT_FALSE(thing->isEnabled());
    thing->setEnabled(true);
    // This drag starts on the button, so it belongs to the UI and must not turn the thing.
    drag({50, 50}, {80, 50});
    EXPECT_FALSE(DorvoCameraUtils::checkActivate());
    release({80, 50});
    EXPECT_EQ(thing->x, 0);

    Ref<MouseMapMove> map = placed<MouseMapMove>("map");
    map->setTarget({-1, 0, 0}, {1, 0, 0}, map->owner());
    Input::mouseMove({300, 500}), frames(1);
    press({300, 500}), map->update();
    // 150 pixels in all: they turn the thing by 50 degrees and move the rig by 0.6, short of its
    // limit at 1.
    for (float x : {330, 360, 450}) moveTo({x, 500}), map->update();
    EXPECT_TRUE(DorvoCameraUtils::checkActivate());
    EXPECT_NEAR(thing->transform().eulerAngles().y, 50, 0.01);
    EXPECT_NEAR(map->getPosition().x, 0.6, 1e-4);
}

}  // namespace
}  // namespace dorvo
