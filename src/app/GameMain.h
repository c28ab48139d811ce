#pragma once
#include "app/DorvoGame.h"
#include "engine/physics/RaycastHit.h"

namespace dorvo {

class ARctrl;
class AssetPackage;
class Camera;
class DorvoShadowComp;
class DorvoSocketManager;
class DorvoTouchUI;
class DorvoVideo;
class GameuiPanel;
class GameVideoPlayer;
class Replay;
class TextAsset;
class Texture2D;
class VoiceChatManager;

/// The spine of the application: brings the framework up in a fixed order, shows the login screens, starts the launch,
/// hands over to the scripts, and serves them from then on.
class GameMain : public DorvoGame {
public:
    static void describe(ClassOf<GameMain>& it);
    /// Before the first scene: the screen stays awake, and the phone's native side is asked to begin.
    static void BeforeSceneLoad();
    /// None before its start.
    static const Ref<GameMain>& Instance() { return s_GameMain; }

    void onCreated() override;
    void onStart() override;
    void onUpdate() override;
    void onQuit() override;

    // On the way to the scripts. The launch calls the first two when everything is in place.
    /// Begins to make the framework's classes known to the scripts.
    void StartLuaLoading();
    /// Marks the scripts ready, once, and decides what is logged.
    void loadMainLua();
    /// Starts the main script as soon as the classes are known and the scripts ready.
    void checkInitLuas();
    void initCrashReporter();

    // Screens of the start-up.
    void LoadResouces3();
    void loadSelectServerScene();
    void startLoadDenglu();
    void unloadSelectServerScene();
    bool isSelectServerSceneLoad() const { return startLoadDenglu_; }
    void delBg_1();
    void showUILoadingLogin();
    void hideUILoadingLogin();
    void setUILoadingProgress(float value, bool tween, float time);
    void addUILoadingInfo(const std::string& info, bool stopTween);
    std::int32_t getSelectXianLuIndex();
    void movePopwinFront();

    // Panels that are made when they are first asked for.
    Ref<DorvoVideo> getVideo();
    Ref<DorvoTouchUI> getTouch();
    void setTouchUIVisible(bool visible);
    Ref<Replay> getReplay();
    bool startAR(const std::string& key);
    void hideAR();
    Ref<VoiceChatManager> createVoiceChat(const std::string& openId, const Bytes& authBuffer, const std::string& appId);
    void setShakePhoneEnabled(bool enabled, float checkDistance, bool vibrate);

    // The pointer and the scenes. While `flag6` is on, a click on the UI doesn't reach into a scene.
    bool IsPointerOverUIObject(Vector2 screenPosition);
    Ref<Transform> cameraRaycastHit(std::int32_t cameraType);
    RaycastHit cameraRaycastHit2(std::int32_t cameraType, std::int32_t outMask);
    RaycastHit cameraRaycastHit3(std::int32_t cameraType, Vector3 point, float distance, std::int32_t outMask);
    std::vector<RaycastHit> cameraRaycastAllHit(std::int32_t cameraType, Vector3 point, float distance,
                                                std::int32_t outMask);
    std::vector<RaycastHit> cameraRaycastAllHit2(std::int32_t cameraType, Vector3 from, Vector3 to, float distance,
                                                 std::int32_t outMask);

    // Shadows and detail.
    bool bShadow() const { return _bShadow; }
    void setShadow(bool shadow);
    void setRenderLevel(const Ref<SceneObject>& root, std::int32_t level);
    void refreshShadowComp(const Ref<Transform>& below);
    Ref<SceneObject> getGameClearColorCameraGO();
    Ref<Camera> getGameClearColorCamera();

    // Pictures and the finger's trail.
    void setScreenShotRect(Rect rect);
    void OpenTrailCamera();
    void CloseTrailCamera();
    void SendTrailCameraTexture(const Bytes& picture);

    // Notices that become app events.
    void uploadIcon(const std::string& path);
    void uploadIconServerSucceed(const Value& answer);
    void uploadIconServerError(const Value& code);
    void choiceUploadIconError();
    void gcloidVoiceJoinRoom(const Value& message);
    void gcloidVoiceQuitRoom(const Value& message);
    void gcloidVoiceChangeRoom(const Value& message);
    void gcloidVoiceMemberVoice(const Value& members, std::int32_t count);

    /// The tutorial neutralises every button's pressed look, and gives it back.
    void saveButtonState();
    void recoverButtonState();

    // Facts.
    bool setLuaVersion(std::int32_t version);
    std::string getLuaPath();
    std::string changeCDN();
    Ref<DorvoSocketManager> getGameSocket();
    Ref<DorvoSocketManager> getChatSocket();
    void laterGPS();

    static bool s_UIRootStart;
    static bool s_StartupManagerStart;
    static bool s_GameMainStart;
    static bool flag6;
    static Ref<DorvoTouchUI> touchUI;
    static std::optional<std::string> arKey;

    double North = -1, East = -1;  // the scripts keep the device's place here
    std::int32_t scaleTextureType = 1;
    bool m_crashReport = true;
    Ref<TextAsset> protocol, privacy;
    bool _bRealTimeShadowCamera = false;
    Ref<SceneObject> m_sceneGO;
    bool enterGameAfterLoadDenglu = false;
    bool isGetNE = false;
    bool _bShadow = true;
    bool flag55 = false;
    Ref<VoiceChatManager> m_VoiceChatManager;
    Ref<GameuiPanel> gameuiPanel;
    Ref<GameVideoPlayer> gameVideoObj;
    Ref<Texture2D> originalTexture;

private:
    struct Panel;
    Ref<SceneObject> loadPanel(const Panel& panel, Ref<AssetPackage>* keep = nullptr);
    void LoadResouces();
    void LoadResouces2();
    void loadGameuiPanel();
    void initApp();
    void initConfig();
    void InitLuas();
    void setUpLogging();
    void resetShadow();
    void sendEvent(const char* name, const Value& data = {}, const Value& data2 = {});
    Ref<Camera> rayCamera(std::int32_t cameraType) const;

    static Ref<GameMain> s_GameMain;
    static bool crashReportInited_;
    std::int32_t update_n_ = -1;   // frames since the start
    std::int32_t update_n2_ = -1;  // frames since the class registration began
    bool loadMainLua_ = false;
    bool startLoadDenglu_ = false;
    bool isSendNE_ = false, startGetGPS_ = false;
    Ref<Transform> plotCameraTarget_;
    Ref<SceneObject> lightCamera_, clearColorCameraObject_;
    Ref<Camera> clearColorCamera_;
    Ref<AssetPackage> bg_1_ab_, uiloginLogin_ab_, gameuipanel_ab_, videopanel_ab_, arc_ab_, fonts_ab_;
    Ref<Replay> replay_;
    Ref<ARctrl> arc_;
};

}  // namespace dorvo
