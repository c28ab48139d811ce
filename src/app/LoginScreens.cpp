/*
 * Brings up the login animation and the loading screen, and passes progress on to the latter.
 * `open()` activates the animation first, then opens the atlas and font packages, makes the
 * loading screen and at last moves the animation below the UI root. Progress and info lines go to
 * whichever `UILoading` is shown and are dropped when there is none.
 */
#include "app/LoginScreens.h"

#include <algorithm>

#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "core/DorvoDebug.h"
#include "engine/assets/AssetPackage.h"
#include "launch/GameLoading.h"
#include "launch/UILoading.h"
#include "ui/DorvoUIRoot.h"
#include "ui/atlases/DorvoThemeManager.h"

namespace dorvo {
namespace {

// The loading screen has the higher order, so it covers the animation while both are there.
constexpr int animationOrder = 0, loadingScreenOrder = 50;

void registerLoginAtlas() {
    Ref<AssetPackage> package = PackagedPanel::openPackage(DorvoVer::res_v + "atlas2/uiloadinglogin/mainloginatlas");
    std::vector<std::string> names = package ? package->names() : std::vector<std::string>();
    if (names.empty()) return;
    // Without a name ending in ".template" the package's first asset is taken; a missing or empty
    // package registers nothing.
    auto found = std::ranges::find_if(names, [](const std::string& name) { return name.ends_with(".template"); });
    DorvoThemeManager::putAtlas2("mainloginatlas", package->load<Object>(found == names.end() ? names[0] : *found));
}

Ref<UILoading> screenForProgress() { return DorvoCore::showLoadProgressBool ? UILoading::shown() : nullptr; }

}  // namespace

LoginScreens::LoginScreens() = default;
LoginScreens::~LoginScreens() = default;

void LoginScreens::open() {
    showAnimation();
    if (PackagedPanel::comesFromPackage()) {
        registerLoginAtlas();
        fonts_ = PackagedPanel::openPackage("font/ch/chref");
    }
    makeLoadingScreen();
    placeAnimation();
}

void LoginScreens::makeLoadingScreen() {
    if (PackagedPanel::comesFromPackage()) background_ = PackagedPanel::openPackage("res/img2/loading/bg_1");
    loadingScreen_.makeInUI(loadingScreenOrder);
    // The background's package has to be open while the copy is made. `false` then closes the
    // package but leaves its loaded assets to the screen that uses them.
    if (background_) background_->unload(false);
}

void LoginScreens::closePackages() {
    // `close(true)` takes the template's assets along, so a loading screen still on view would
    // lose them.
    background_ = nullptr;
    loadingScreen_.close(true);
}

void LoginScreens::placeAnimation() {
    // The flag is set even if there is no animation or UI root: it tells what was asked for, not
    // what was found.
    isAnimationShown_ = true;
    const Ref<SceneObject>& animation = GameLoading::dengluAB;
    if (animation && DorvoCore::uiRoot) {
        animation->transform().setParent(Ref<Transform>(&DorvoCore::uiRoot->transform()));
        PackagedPanel::setSortingOrder(*animation, animationOrder);
        for (std::int32_t i = 0; i < 2; ++i)
            if (Ref<Transform> child = animation->transform().child(i)) child->sceneObject().setActive(true);
    }
    if (DorvoUIRoot::Instance()) DorvoUIRoot::Instance()->showUILoadingBG(false);
}

void LoginScreens::showAnimation() {
    isAnimationShown_ = true;
    if (GameLoading::dengluAB) GameLoading::dengluAB->setActive(true);
}

void LoginScreens::hideAnimation() {
    if (GameLoading::dengluAB) GameLoading::dengluAB->setActive(false);
    isAnimationShown_ = false;
}

void LoginScreens::showLoadingScreen() {
    if (DorvoUIRoot::Instance()) DorvoUIRoot::Instance()->showUILoading();
}

void LoginScreens::hideLoadingScreen() {
    if (DorvoUIRoot::Instance()) DorvoUIRoot::Instance()->hideUILoading();
}

void LoginScreens::setProgress(float value, bool tween, float time) {
    Ref<UILoading> screen = screenForProgress();
    if (!screen) return;
    screen->setProgress(value, tween, time);
    DorvoDebug::Log("setUILoadingProgress", value, tween, time);
}

void LoginScreens::addInfo(const std::string& info, bool stopTween) {
    if (Ref<UILoading> screen = screenForProgress()) screen->addInfo(info + "\n", stopTween);
}

std::int32_t LoginScreens::chosenLine() {
    Ref<UILoading> screen = UILoading::shown();
    return screen ? screen->getSelectIndex() : 0;
}

}  // namespace dorvo
