#pragma once
#include <optional>

#include "app/PackagedPanel.h"
#include "engine/object/FirstUse.h"
#include "engine/scene/Component.h"
#include "ui/Letterbox.h"

namespace dorvo {

class AssetPackage;
class Dictionary;
class ObbDownloadPopup;
class ShakePhone;

/// The one component of the first scene, which runs before any service of the framework. It makes the SDK, waits on
/// Android for the permissions and the store's expansion files, makes the login animation, and loads the scene "main".
/// What it leaves behind for the rest of the run is static.
class GameLoading : public Component {
public:
    static void describe(ClassOf<GameLoading>& it);
    GameLoading();
    ~GameLoading() override;

    void onCreated() override;
    void onStart() override;
    void onUpdate() override;
    void onDestroyed() override;

    // The SDK's answers.
    void CheckRequisitePermissionsSuccHandler(const std::string& strResult);
    void CheckRequisitePermissionsFailHandler();
    /// `ObbDownloadPopup::Progress` says what a line holds.
    void reflashObbDownProgress(const std::string& line);

    static Ref<GameLoading> instance;    // none once the main scene has taken its place
    static Ref<ShakePhone> shake;        // made when the scripts first ask for it
    static Ref<AssetPackage> resshared;  // what the scenes of a desktop player share
    static Ref<SceneObject> dengluAB;    // the login animation, hidden until the main scene shows it

    // The loading screen's changing pictures, "res/pic/bg_1" and so on.
    static inline std::int32_t pic_total = 5;
    static inline std::int32_t pic_time = 5;   // seconds for each
    static inline std::int32_t pic_index = 0;  // of the one shown last
    static inline std::int32_t pic_set_n = 0;  // the timer that changes them
    static FirstUse<Dictionary> pic_caches;

private:
    void StartAppAfterCheckPermissions();
    void watchObbCheck();
    void offerAnotherCheck(const std::string& reason);
    void closeSplashBehindPopup();
    void reportObbProgress(const std::string& percent, const std::string& speed);
    bool parserOBB();
    bool openStoreFile(const std::string& path, bool bringsScripts);
    void StartScene();
    void stopPicRound();
    void initScreen();
    void loginAnim();
    void startLoadMain();
    void setBar(float value);

    PackagedPanel animation_{"gui/global/loginanim", "loginAnim"};
    std::optional<Letterbox> letterbox_;  // from `StartScene` on
    Ref<ObbDownloadPopup> downUI;
    bool isUseOBB = false;
    std::optional<double> obbHeardAt_;  // while the player waits for the next line, and has no button
    std::optional<std::string> damagedFile_;
    bool bCanvasScalerWidth = true;  // bars at the sides
    // Each of these happens once.
    bool StartAppAfterCheckPermissionsed = false, _startScene_bool = false;
    bool isCallCloseSplash = false, reportBool = false, obbloadendbool = false;
    std::int32_t report_n = 0;  // lines since the last report
};

}  // namespace dorvo
