#pragma once
#include <cstdint>
#include <string>

#include "engine/object/FirstUse.h"
#include "engine/object/Object.h"

namespace dorvo {

class Animation;
class Animator;
class Camera;
class DorvoCamera;
class DorvoGame;
class DorvoModelLocator;
class DorvoPopupwinManager;
class DorvoSocketManager;
class DorvoUIRoot;
class Light;
class PatchesVO;
class SceneObject;
class Skybox;
class Transform;
class VersionListVO;

/// The switch board: what the whole framework shares, and the switches by which its parts are tuned. The owner of a
/// thing writes its field, everybody reads it, and the scripts may write all of them.
class DorvoCore : public Object {
public:
    static void describe(ClassOf<DorvoCore>& it);

    /// Carries what isn't static. Made on first use.
    static const Ref<DorvoCore>& instance();
    /// Once: the render level, the pop-up manager and the camera that clears the screen.
    void initAll();

    Ref<DorvoPopupwinManager> popupwin;
    Ref<DorvoModelLocator> modelLocator;

    static inline bool inited = false;              // the asset loaders do nothing before
    static inline bool testHotUpdate = false;       // test builds keep their caches and update as a release does
    static inline bool noNeedUpdate = false;        // the launch skips its update checks
    static inline bool loadResoucesFromAB = false;  // built-in resources come from the resource package

    static Ref<Camera> uiCamera;
    static Ref<Camera> battleMiddleCam;  // the main camera of 3D scenes
    static Ref<DorvoCamera> battleMiddleCam2;
    static Ref<Skybox> battleSkyBox;  // read it with getBattleSkyBox
    static Ref<Animator> battleMiddleCamAnim;
    static Ref<Transform> battleCamAir;
    static Ref<SceneObject> battleCamContainer;
    static Ref<SceneObject> battleCamContainerBase;
    static Ref<Skybox> skybox;
    static Ref<Camera> clearCam;
    static Ref<Camera> trailCam;
    static Ref<SceneObject> trailObj;
    static Ref<Camera> popSceneCam;  // of the 3D scenes inside pop-ups
    static Ref<Camera> renderCam1;
    static Ref<Camera> renderCam2;
    static Ref<Camera> renderCam3;
    static Ref<Light> light;

    static Ref<DorvoGame> game;  // app-wide events are dispatched on it
    static Ref<DorvoUIRoot> uiRoot;
    static Ref<DorvoSocketManager> mainSocketManager;
    static Ref<DorvoSocketManager> chatSocketManager;
    static Ref<SceneObject> soundObj;  // carries the listener and the sound sources
    static Ref<Animation> popAnim;     // how pop-ups open
    static Ref<Transform> delObjs;     // read it with getdelObjs
    static inline bool showLoadProgressBool = true;

    // The configuration of this start: the remote one, the cached one, the one inside the app. Never none at first.
    static FirstUse<VersionListVO> httpVersion;
    static FirstUse<VersionListVO> clientVersion;
    static FirstUse<VersionListVO> packclientVersion;
    static Ref<PatchesVO> patches;

    static inline std::int32_t renderLevel = 0;  // 0 D, 1 L, 2 M, 3 H
    static inline bool s_bFreshmanHelp = false;  // buttons and scroll views behave for the tutorial

    // How far the start has been reported, on the first install and later; kept with the identity record.
    static inline bool haveRoled = false;
    static inline bool haveRoled2 = false;
    static inline std::string timerNum1;
    static inline std::string timerNum2;
    static inline std::int32_t reportId1 = 0;
    static inline std::int32_t reportId2 = 0;

    static inline std::int32_t _clearMemSpeed = 0;  // read it with clearMemSpeed
    static inline std::int32_t disposeTime1 = 4;    // seconds until loaded packages are released
    static inline std::int32_t disposeTime2 = 6;

    static inline bool byteArrayBuf_flag = true;    // the receive buffer of a socket reuses byte buffers
    static inline bool byteArrayData_flag = true;   // outgoing messages are pooled
    static inline bool byteArrayData_flag2 = true;  // incoming ones too
    static inline bool behCache_flag = false;       // the disposal queue refuses what waits in it already
    static inline bool luaState_flag = true;        // dotted script names are split once
    static inline bool luastateBool = false;        // a missing script reference is an error, not a log line
    // Every queue takes its lock, every task starts and every dispatch keeps its listeners in the same way, whatever
    // these say; scripts still set them.
    static inline bool RequestMessageQueueBool = true;
    static inline bool TaskState_flag = false;
    static inline bool eventDispatcher_float = false;

    // What the pack configuration says: the desktop plays a phone, a test build, an inner one, local configuration.
    static bool forcePC();
    static bool IsTest();
    static bool isTest2();
    static bool isTest3();
    /// Scripts are compiled on workers, into a state of their own.
    static bool useNewLuaLoader();
    /// How many objects a frame disposes of: as configured, or half the measured frame rate.
    static std::int32_t clearMemSpeed();
    static const Ref<Skybox>& getBattleSkyBox();
    /// Adds every clip of the pop-up animation to another one.
    static void copyPopAnim(const Ref<Animation>& animation);
    static const Ref<Transform>& getdelObjs();
    /// The scripts' key for what they store by product.
    static std::string getKey();
};

}  // namespace dorvo
