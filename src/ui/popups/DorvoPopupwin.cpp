/*
 * Ties a pop-up window to the manager that opened it. Showing and hiding go through the parking,
 * or through the panel's own way when visibleChangeNoMove is set. A change of visibility makes the
 * manager place the masks again, and an end that didn't come from the manager is reported to it as
 * a closing. Both happen only while the manager lists the window as open.
 */
#include "ui/popups/DorvoPopupwin.h"

#include "app/DorvoGame.h"
#include "config/DorvoCore.h"
#include "engine/animation/Animation.h"
#include "engine/object/ClassOf.h"
#include "ui/popups/DorvoPopupwinManager.h"

namespace dorvo {

void DorvoPopupwin::onCreated() {
    isPopwin = true;
    scene = Ref<DorvoBehaviour>(this);
}

// With parking this tells what was asked for, not whether the object is active; isInView adds
// that.
bool DorvoPopupwin::isShow() const { return visibleChangeNoMove ? DorvoPanel::isShow() : parking_.isShown(*this); }

void DorvoPopupwin::show(bool isFirst) {
    if (visibleChangeNoMove) return DorvoPanel::show(isFirst);
    // Read before the parking changes, so that a second show doesn't settle the masks again.
    const bool wasShown = isShow();
    parking_.show(*this);
    if (!wasShown) settleMasks();
}

void DorvoPopupwin::hide() {
    if (visibleChangeNoMove) return DorvoPanel::hide();
    const bool wasShown = isShow();
    parking_.hide(*this);
    if (wasShown) settleMasks();
}

void DorvoPopupwin::onEnabled() { settleMasks(); }
void DorvoPopupwin::onDisabled() { settleMasks(); }

bool DorvoPopupwin::isManaged() const {
    // quited is asked before Instance(), which would make a new manager if there were none.
    // Without popData the window wasn't opened by a request, and the manager is left alone.
    return popData && !DorvoGame::quited && DorvoPopupwinManager::Instance()->isOpen(*this);
}

void DorvoPopupwin::settleMasks() const {
    if (isManaged()) DorvoPopupwinManager::Instance()->settleMasks();
}

void DorvoPopupwin::onEnd() {
    // _closePopupwin takes the window off its list before it disposes of it, so an end that comes
    // from there doesn't start a second closing.
    if (isManaged()) DorvoPopupwinManager::Instance()->_closePopupwin(Ref<DorvoPopupwin>(this), true);
    DorvoPanel::onEnd();
}

void DorvoPopupwin::addAnim() {
    if (popAnim) return;
    popAnim = sceneObject().add<Animation>();
    // Set before the shared clips are copied in, so that none starts by itself; playAnim starts
    // them.
    popAnim->playsOnCreate = false;
    DorvoCore::copyPopAnim(popAnim);
}

void DorvoPopupwin::playAnim(const std::string& name) {
    if (!popAnim) return;
    // Stopped first, so that the clip also starts anew when it is the one that is playing.
    popAnim->stop();
    popAnim->play(name);
}

void DorvoPopupwin::describe(ClassOf<DorvoPopupwin>& it) {
    it.extends<DorvoPanel>();
    it.operation("onCreated", &DorvoPopupwin::onCreated);
    it.operation("addAnim", &DorvoPopupwin::addAnim);
    it.operation("playAnim", &DorvoPopupwin::playAnim);
    it.property("popData", &DorvoPopupwin::popData);
    it.field("isConfirm", &DorvoPopupwin::isConfirm);
    it.field("isModel", &DorvoPopupwin::isModel);
    it.field("modelContainerAlpha", &DorvoPopupwin::modelContainerAlpha);
    it.field("isTop", &DorvoPopupwin::isTop);
    it.field("have3DScene", &DorvoPopupwin::have3DScene);
    it.field("commHave3DScene", &DorvoPopupwin::commHave3DScene);
    it.field("isFullscreen", &DorvoPopupwin::isFullscreen);
    it.field("hideScene", &DorvoPopupwin::hideScene);
    it.field("visibleChangeNoMove", &DorvoPopupwin::visibleChangeNoMove);
    it.field("popAnim", &DorvoPopupwin::popAnim);
    it.field("bindGos", &DorvoPopupwin::bindGos);
    it.field("startTime", &DorvoPopupwin::startTime);
    it.field("openTween", &DorvoPopupwin::openTween);
    it.field("backBtnEnabled", &DorvoPopupwin::backBtnEnabled);
    it.field("hideUI", &DorvoPopupwin::hideUI);
    it.field("hideRenderCam", &DorvoPopupwin::hideRenderCam);
    it.field("useGlobalCam", &DorvoPopupwin::useGlobalCam);
    it.field("optBackCam", &DorvoPopupwin::optBackCam);
    it.field("closeByClick", &DorvoPopupwin::closeByClick);
    it.field("closeBySelf", &DorvoPopupwin::closeBySelf);
}
DORVO_CLASS(DorvoPopupwin);

}  // namespace dorvo
