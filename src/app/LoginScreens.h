#pragma once
#include <cstdint>
#include <string>

#include "app/PackagedPanel.h"

namespace dorvo {

/// What players see from the main scene's start until the scripts take over: the loading screen, and behind it the
/// first scene's login animation, in front of which they choose a server.
class LoginScreens {
public:
    LoginScreens();
    ~LoginScreens();

    /// At the start: the packages that the screens need, then both screens.
    void open();

    /// Makes the loading screen below the UI root, which shows it later.
    void makeLoadingScreen();
    /// When the loading screen has gone.
    void closePackages();

    /// Puts the login animation below the UI root, in place of the loading screen's background.
    void placeAnimation();
    void showAnimation();
    void hideAnimation();
    bool isAnimationShown() const { return isAnimationShown_; }

    // These do nothing while there is no UI root or no loading screen.
    static void showLoadingScreen();
    static void hideLoadingScreen();
    /// The scripts can keep progress and lines from the screen: `DorvoCore::showLoadProgressBool`.
    static void setProgress(float value, bool tween, float time);
    static void addInfo(const std::string& info, bool stopTween);
    /// The download line that the player has chosen.
    static std::int32_t chosenLine();

private:
    PackagedPanel loadingScreen_{"gui/scene/uiloadinglogin", "uiloadinglogin"};
    Ref<AssetPackage> background_, fonts_;
    bool isAnimationShown_ = false;
};

}  // namespace dorvo
