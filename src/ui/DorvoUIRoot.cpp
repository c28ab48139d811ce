/*
 * Builds the frame of the interface at the start and afterwards keeps the design fitted to the
 * screen. The start publishes the root, its scaler and its canvas in statics, makes the containers
 * and ends with a first fit. Each frame then asks the letterbox whether the size has changed and,
 * if the room in the present way is negative, turns to the other way. The login loading screen is
 * looked up on demand below this root and is held until it is hidden, while the wish for its
 * background is stored apart from it.
 */
#include "ui/DorvoUIRoot.h"

#include <cmath>

#include "app/GameMain.h"
#include "config/DorvoCore.h"
#include "engine/animation/Animation.h"
#include "engine/assets/Resources.h"
#include "engine/drawing/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasScaler.h"
#include "launch/Loading.h"
#include "launch/UILoading.h"
#include "ui/DorvoPanel.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {
namespace {

/// Scripts would print the -0 of a deficit below one unit as that.
float roundedUp(float room) { return std::ceil(room) + 0.0f; }

}  // namespace

constinit Ref<DorvoUIRoot> DorvoUIRoot::root;
constinit Ref<SceneObject> DorvoUIRoot::delUIobj;
constinit Ref<CanvasScaler> DorvoUIRoot::scaler;
constinit Ref<Canvas> DorvoUIRoot::uiCanvas;
// Both sizes are read at each fit, so a changed value counts from the next one on.
std::int32_t DorvoUIRoot::c_DesignScreenWidth = 640;
std::int32_t DorvoUIRoot::c_DesignScreenHeight = 1136;

Ref<SceneObject> DorvoUIRoot::addContainer(const char* name) {
    return SceneObject::makeRect(name, Ref<Transform>(&transform()));
}

void DorvoUIRoot::onStart() {
    // Set even when the start is called again; all that follows is skipped once `started` holds.
    root = Ref<DorvoUIRoot>(this);
    if (started) return;
    startBeh();
    m_rootRT = sceneObject().rectTransform();
    letterbox_.emplace(sceneObject());
    scaler = Ref<CanvasScaler>(sceneObject().get<CanvasScaler>());
    uiCanvas = Ref<Canvas>(sceneObject().get<Canvas>());
    if (uiCanvas) uiCanvas->pixelPerfect = uiCanvas->overridesPixelPerfect = false;

    delUIobj = addContainer("delUIobj");
    DorvoPopupwinManager::Instance()->initCont();
    sceneContainer = addContainer("sceneContainer");
    sceneContainer->add<DorvoPanel>();
    if (Ref<SceneObject> old = SceneObject::find("batsp")) old->destroy();
    GameMain::s_UIRootStart = true;
    if (Ref<SceneObject> opening = Resources::load<SceneObject>("anim/popAnim"))
        DorvoCore::popAnim = Ref<Animation>(opening->copy()->get<Animation>());
    cacheUIContainer = addContainer("cacheUIContainer");
    movePopwinFront();  // the scene container was made after those of the windows
    // Tries the first fit right away and not a frame later.
    onUpdate();
}

void DorvoUIRoot::onUpdate() {
    // Before the start there is no letterbox, and with an unchanged size there is nothing to fit.
    if (!letterbox_ || !letterbox_->hasResized()) return;
    if (bCanvasScalerWidth)
        resetWidthScale();
    else
        resetHeightScale();
    // No room beside the design in this way: the next frame tries the other.
    if ((bCanvasScalerWidth ? screenLeftWidth : screenTopHeight) >= 0) return;
    // A deficit below one unit doesn't lead here: -0.4 is rounded up to 0 and passes the test
    // above, while -1.4 becomes -1 and switches the way.
    bCanvasScalerWidth = !bCanvasScalerWidth;
    // The size of the screen is still the same, so the next call would return at its first line if
    // the letterbox remembered it.
    letterbox_->forgetSize();
}

// Clears the room of the other way, so that scripts see blocks in one way only. Without a
// letterbox the room at the sides keeps its last value.
void DorvoUIRoot::resetWidthScale() {
    screenTopHeight = 0;
    if (letterbox_) screenLeftWidth = roundedUp(letterbox_->fitSides(c_DesignScreenWidth, c_DesignScreenHeight));
}

void DorvoUIRoot::resetHeightScale() {
    screenLeftWidth = 0;
    if (letterbox_) screenTopHeight = roundedUp(letterbox_->fitEnds(c_DesignScreenWidth, c_DesignScreenHeight));
}

bool DorvoUIRoot::checkClickInLeftOrRight(float x, float y) {
    return letterbox_ && letterbox_->isInSides({x, y}, DorvoCore::uiCamera.get());
}

// The first call goes through the search, which shows the screen itself; later ones reuse what it
// found.
void DorvoUIRoot::showUILoading() {
    if (loading_)
        loading_->show(false);
    else
        initUILoading();
}

// Gives up quietly when the screen or its component is absent. Nothing is remembered then, so a
// later call searches again. The launch is told only after a successful search.
void DorvoUIRoot::initUILoading() {
    if (loading_) return;
    Ref<Transform> screen = transform().find("uiLoadingLogin(Clone)");
    if (!screen) return;
    loading_ = Ref<UILoading>(screen->sceneObject().get<UILoading>());
    if (!loading_) return;
    loading_->show(false);
    // Has to follow the assignment of `loading_`, since it does nothing without one. This is where
    // a wish made before the screen existed takes effect.
    refreshShowUILoadingBG();
    if (Loading::Instance()) Loading::Instance()->onLoginUIOK();
}

void DorvoUIRoot::showUILoadingBG(bool show) {
    showLoadingBackground_ = show;
    refreshShowUILoadingBG();
}

void DorvoUIRoot::refreshShowUILoadingBG() {
    if (loading_) loading_->showBG(showLoadingBackground_, false);
}

// Destroys the screen instead of merely hiding it. With the reference cleared, a second call
// returns at once and doesn't close the packages again, and initUILoading may look for another
// screen.
void DorvoUIRoot::hideUILoading() {
    if (!loading_) return;
    loading_->sceneObject().destroy();
    loading_ = nullptr;
    if (GameMain::Instance()) GameMain::Instance()->login.closePackages();
}

void DorvoUIRoot::movePopwinFront() { DorvoPopupwinManager::Instance()->movePopwinFront(); }

void DorvoUIRoot::describe(ClassOf<DorvoUIRoot>& it) {
    it.extends<DorvoBehaviour>();
    it.function("Instance", &Instance);
    it.operation("onStart", &DorvoUIRoot::onStart);
    it.operation("resetWidthScale", &DorvoUIRoot::resetWidthScale);
    it.operation("resetHeightScale", &DorvoUIRoot::resetHeightScale);
    it.operation("checkClickInLeftOrRight", &DorvoUIRoot::checkClickInLeftOrRight);
    // The same test under the same name, for callers that hold the point as one vector.
    it.operation(
        "checkClickInLeftOrRight",
        +[](DorvoUIRoot& self, Vector2 point) { return self.checkClickInLeftOrRight(point.x, point.y); });
    it.operation("getCanvsScaler", &DorvoUIRoot::getCanvsScaler);
    it.operation("showUILoading", &DorvoUIRoot::showUILoading);
    it.operation("hideUILoading", &DorvoUIRoot::hideUILoading);
    it.operation("getUILoading", &DorvoUIRoot::getUILoading);
    it.operation("showUILoadingBG", &DorvoUIRoot::showUILoadingBG);
    it.operation("movePopwinFront", &DorvoUIRoot::movePopwinFront);
    it.variable("root", &DorvoUIRoot::root);
    it.variable("c_DesignScreenWidth", &DorvoUIRoot::c_DesignScreenWidth);
    it.variable("c_DesignScreenHeight", &DorvoUIRoot::c_DesignScreenHeight);
    it.variable("delUIobj", &DorvoUIRoot::delUIobj);
    it.variable("scaler", &DorvoUIRoot::scaler);
    it.variable("uiCanvas", &DorvoUIRoot::uiCanvas);
    it.property("m_rootRT", &DorvoUIRoot::m_rootRT);
    it.property("screenLeftWidth", &DorvoUIRoot::screenLeftWidth);
    it.property("screenTopHeight", &DorvoUIRoot::screenTopHeight);
    it.property("bCanvasScalerWidth", &DorvoUIRoot::bCanvasScalerWidth);
    it.property("cacheUIContainer", &DorvoUIRoot::cacheUIContainer);
    it.property("sceneContainer", &DorvoUIRoot::sceneContainer);
}
DORVO_CLASS(DorvoUIRoot);

}  // namespace dorvo
