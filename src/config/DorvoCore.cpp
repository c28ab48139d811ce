#include "config/DorvoCore.h"

#include "app/DorvoGame.h"
#include "app/DorvoModelLocator.h"
#include "base/FrameRate.h"
#include "config/PackConfig.h"
#include "engine/animation/Animation.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/renderers/Light.h"
#include "engine/drawing/renderers/Skybox.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"
#include "net/socket/DorvoSocketManager.h"
#include "scene/DorvoCamera.h"
#include "ui/DorvoUIRoot.h"
#include "ui/popups/DorvoPopupwinManager.h"
#include "update/VersionListVO.h"

namespace dorvo {

constinit Ref<Camera> DorvoCore::uiCamera;
constinit Ref<Camera> DorvoCore::battleMiddleCam;
constinit Ref<DorvoCamera> DorvoCore::battleMiddleCam2;
constinit Ref<Skybox> DorvoCore::battleSkyBox;
constinit Ref<Animator> DorvoCore::battleMiddleCamAnim;
constinit Ref<Transform> DorvoCore::battleCamAir;
constinit Ref<SceneObject> DorvoCore::battleCamContainer;
constinit Ref<SceneObject> DorvoCore::battleCamContainerBase;
constinit Ref<Skybox> DorvoCore::skybox;
constinit Ref<Camera> DorvoCore::clearCam;
constinit Ref<Camera> DorvoCore::trailCam;
constinit Ref<SceneObject> DorvoCore::trailObj;
constinit Ref<Camera> DorvoCore::popSceneCam;
constinit Ref<Camera> DorvoCore::renderCam1;
constinit Ref<Camera> DorvoCore::renderCam2;
constinit Ref<Camera> DorvoCore::renderCam3;
constinit Ref<Light> DorvoCore::light;
constinit Ref<DorvoGame> DorvoCore::game;
constinit Ref<DorvoUIRoot> DorvoCore::uiRoot;
constinit Ref<DorvoSocketManager> DorvoCore::mainSocketManager;
constinit Ref<DorvoSocketManager> DorvoCore::chatSocketManager;
constinit Ref<SceneObject> DorvoCore::soundObj;
constinit Ref<Animation> DorvoCore::popAnim;
constinit Ref<Transform> DorvoCore::delObjs;
constinit Ref<PatchesVO> DorvoCore::patches;
constinit FirstUse<VersionListVO> DorvoCore::httpVersion(+[] { return create<VersionListVO>(false); });
constinit FirstUse<VersionListVO> DorvoCore::clientVersion(+[] { return create<VersionListVO>(false); });
constinit FirstUse<VersionListVO> DorvoCore::packclientVersion(+[] { return create<VersionListVO>(true); });

namespace {

constexpr int swfLayer = 14;

constinit Ref<DorvoCore> theInstance;

}  // namespace

const Ref<DorvoCore>& DorvoCore::instance() {
    if (!theInstance) {
        theInstance = create<DorvoCore>();
        atEnd([] { theInstance = nullptr; });
    }
    return theInstance;
}

void DorvoCore::initAll() {
    if (inited) return;
    renderLevel = 3;
    inited = true;
    popupwin = DorvoPopupwinManager::Instance();

    // The first camera of a frame, for its cleared depth: what it sees lies below everything else.
    Ref<SceneObject> object = SceneObject::find("GameClearColorCamera");
    clearCam = object ? Ref<Camera>(object->get<Camera>()) : nullptr;
    if (!clearCam) return;
    clearCam->clear = Camera::Clear::depth;
    clearCam->orthographic = true;
    clearCam->orthographicSize = 1;
    clearCam->nearPlane = -10;
    clearCam->farPlane = 10;
    clearCam->cullingMask |= 1 << swfLayer;
    clearCam->occlusionCulling = false;
    clearCam->setDepth(-100);
    Transform& place = clearCam->transform();
    place.setPosition({0, 0, 0});
    place.setEulerAngles({0, 0, 0});
    place.setLocalScale({1, 1, 1});
}

bool DorvoCore::forcePC() { return PackConfig::GetInstance()->is_Simulate_Mobile; }
bool DorvoCore::IsTest() { return PackConfig::GetInstance()->is_Test_Environment; }
bool DorvoCore::isTest2() { return PackConfig::GetInstance()->is_Inner; }
bool DorvoCore::isTest3() { return PackConfig::GetInstance()->is_Read_Config_From_Local; }
bool DorvoCore::useNewLuaLoader() { return httpVersion->new_lua_loader; }

std::int32_t DorvoCore::clearMemSpeed() { return _clearMemSpeed > 0 ? _clearMemSpeed : FrameRate::current() / 2; }

const Ref<Skybox>& DorvoCore::getBattleSkyBox() {
    if (!battleSkyBox && battleMiddleCam) battleSkyBox = battleMiddleCam->sceneObject().get<Skybox>();
    return battleSkyBox;
}

void DorvoCore::copyPopAnim(const Ref<Animation>& animation) {
    if (!popAnim || !animation) return;
    for (const Ref<AnimationState>& state : popAnim->states()) animation->addClip(state->clip, state->name);
}

const Ref<Transform>& DorvoCore::getdelObjs() {
    if (!delObjs)
        if (Ref<SceneObject> object = SceneObject::find("delObjs")) delObjs = Ref<Transform>(&object->transform());
    return delObjs;
}

std::string DorvoCore::getKey() { return clientVersion->PRODUCTCODE + "_" + clientVersion->PRODUCTID + "_dv"; }

void DorvoCore::describe(ClassOf<DorvoCore>& it) {
    it.extends<Object>();
    it.constructor();
    it.operation("initAll", &DorvoCore::initAll);
    it.function("getBattleSkyBox", &DorvoCore::getBattleSkyBox);
    it.function("copyPopAnim", &DorvoCore::copyPopAnim);
    it.function("getdelObjs", &DorvoCore::getdelObjs);
    it.function("getKey", &DorvoCore::getKey);
    it.property("popupwin", &DorvoCore::popupwin);
    it.property("modelLocator", &DorvoCore::modelLocator);
    it.staticProperty("instance", &DorvoCore::instance);
    it.staticProperty("forcePC", &DorvoCore::forcePC);
    it.staticProperty("IsTest", &DorvoCore::IsTest);
    it.staticProperty("isTest2", &DorvoCore::isTest2);
    it.staticProperty("isTest3", &DorvoCore::isTest3);
    it.staticProperty("useNewLuaLoader", &DorvoCore::useNewLuaLoader);
    it.staticProperty("clearMemSpeed", &DorvoCore::clearMemSpeed);

    it.variable("inited", &DorvoCore::inited);
    it.variable("testHotUpdate", &DorvoCore::testHotUpdate);
    it.variable("noNeedUpdate", &DorvoCore::noNeedUpdate);
    it.variable("loadResoucesFromAB", &DorvoCore::loadResoucesFromAB);
    it.variable("uiCamera", &DorvoCore::uiCamera);
    it.variable("battleMiddleCam", &DorvoCore::battleMiddleCam);
    it.variable("battleMiddleCam2", &DorvoCore::battleMiddleCam2);
    it.variable("battleMiddleCamAnim", &DorvoCore::battleMiddleCamAnim);
    it.variable("battleSkyBox", &DorvoCore::battleSkyBox);
    it.variable("skybox", &DorvoCore::skybox);
    it.variable("light", &DorvoCore::light);
    it.variable("clearCam", &DorvoCore::clearCam);
    it.variable("trailCam", &DorvoCore::trailCam);
    it.variable("popSceneCam", &DorvoCore::popSceneCam);
    it.variable("renderCam1", &DorvoCore::renderCam1);
    it.variable("renderCam2", &DorvoCore::renderCam2);
    it.variable("renderCam3", &DorvoCore::renderCam3);
    it.variable("battleCamAir", &DorvoCore::battleCamAir);
    it.variable("battleCamContainer", &DorvoCore::battleCamContainer);
    it.variable("battleCamContainerBase", &DorvoCore::battleCamContainerBase);
    it.variable("trailObj", &DorvoCore::trailObj);
    it.variable("game", &DorvoCore::game);
    it.variable("uiRoot", &DorvoCore::uiRoot);
    it.variable("mainSocketManager", &DorvoCore::mainSocketManager);
    it.variable("chatSocketManager", &DorvoCore::chatSocketManager);
    it.variable("soundObj", &DorvoCore::soundObj);
    it.variable("popAnim", &DorvoCore::popAnim);
    it.variable("showLoadProgressBool", &DorvoCore::showLoadProgressBool);
    it.variable("patches", &DorvoCore::patches);
    it.variable("httpVersion", &DorvoCore::httpVersion);
    it.variable("clientVersion", &DorvoCore::clientVersion);
    it.variable("packclientVersion", &DorvoCore::packclientVersion);
    it.variable("renderLevel", &DorvoCore::renderLevel);
    it.variable("s_bFreshmanHelp", &DorvoCore::s_bFreshmanHelp);
    it.variable("delObjs", &DorvoCore::delObjs);
    it.variable("haveRoled", &DorvoCore::haveRoled);
    it.variable("haveRoled2", &DorvoCore::haveRoled2);
    it.variable("timerNum1", &DorvoCore::timerNum1);
    it.variable("timerNum2", &DorvoCore::timerNum2);
    it.variable("reportId1", &DorvoCore::reportId1);
    it.variable("reportId2", &DorvoCore::reportId2);
    it.variable("_clearMemSpeed", &DorvoCore::_clearMemSpeed);
    it.variable("disposeTime1", &DorvoCore::disposeTime1);
    it.variable("disposeTime2", &DorvoCore::disposeTime2);
    it.variable("byteArrayBuf_flag", &DorvoCore::byteArrayBuf_flag);
    it.variable("byteArrayData_flag", &DorvoCore::byteArrayData_flag);
    it.variable("byteArrayData_flag2", &DorvoCore::byteArrayData_flag2);
    it.variable("eventDispatcher_float", &DorvoCore::eventDispatcher_float);
    it.variable("behCache_flag", &DorvoCore::behCache_flag);
    it.variable("luaState_flag", &DorvoCore::luaState_flag);
    it.variable("RequestMessageQueueBool", &DorvoCore::RequestMessageQueueBool);
    it.variable("luastateBool", &DorvoCore::luastateBool);
    it.variable("TaskState_flag", &DorvoCore::TaskState_flag);
}
DORVO_CLASS(DorvoCore);

}  // namespace dorvo
