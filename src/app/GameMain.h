#pragma once
#include "app/AppPanels.h"
#include "app/DorvoGame.h"
#include "app/LoginScreens.h"
#include "scene/SceneStage.h"

namespace dorvo {

class TextAsset;
class Texture2D;

/// The spine of the application: brings the framework up in a fixed order, starts the launch, hands over to the
/// scripts, and quits. Scripts find many more services under its name; `describe` says where each of them stands.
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

    // On the way to the scripts. The launch calls the first two when everything is in place. While the script state is
    // lent to a worker each of them fails and changes nothing, so that it can be called again.
    /// Begins to make the framework's classes known to the scripts.
    void StartLuaLoading();
    /// Marks the scripts ready, once, and decides what is logged.
    void loadMainLua();
    /// Starts the main script as soon as the classes are known and the scripts ready.
    void checkInitLuas();

    LoginScreens login;
    AppPanels panels;
    SceneStage stage;

    // How far the start has come.
    static inline bool s_UIRootStart = false;
    static inline bool s_StartupManagerStart = false;
    static inline bool s_GameMainStart = false;

    // What the scripts and the photo tool keep here.
    double North = -1, East = -1;  // the device's place
    bool isGetNE = false;
    Ref<Texture2D> originalTexture;
    std::int32_t scaleTextureType = 1;
    Ref<TextAsset> protocol, privacy;
    Ref<SceneObject> m_sceneGO;
    bool enterGameAfterLoadDenglu = false;
    bool flag55 = false;

private:
    void initApp();
    void InitLuas();

    static Ref<GameMain> s_GameMain;
    std::int32_t update_n_ = -1;   // frames since the start
    std::int32_t update_n2_ = -1;  // frames since the class registration began
    bool loadMainLua_ = false;
};

}  // namespace dorvo
