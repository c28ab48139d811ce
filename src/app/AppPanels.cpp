/*
 * Makes the app's panels and helpers from packaged templates or bare objects and keeps them for
 * the next call. The getters share a pattern: what exists is answered, and what doesn't is made
 * first. If the making fails, the reference stays empty and the next call tries again.
 */
#include "app/AppPanels.h"

#include "app/GameuiPanel.h"
#include "app/ShakePhone.h"
#include "config/DorvoCore.h"
#include "launch/GameLoading.h"
#include "media/DorvoVideo.h"
#include "media/GameVideoPlayer.h"
#include "media/Replay.h"
#include "media/voice/VoiceChatManager.h"
#include "media/voice/VoiceChatUserConfig.h"
#include "scene/ARctrl.h"
#include "sdk/SDK.h"
#include "ui/DorvoTouchUI.h"
#include "ui/DorvoUIRoot.h"

namespace dorvo {
namespace {

constexpr int repairOrder = 1100, touchOrder = 1100, videoOrder = 1200;

// An object that wasn't made and one without the component both give an empty reference.
template <class T>
Ref<T> componentOf(const Ref<SceneObject>& object) {
    return Ref<T>(object ? object->get<T>() : nullptr);
}

}  // namespace

constinit Ref<DorvoTouchUI> AppPanels::touchUI;

// Defined here, where the classes that the header only declares are complete.
AppPanels::AppPanels() = default;
AppPanels::~AppPanels() = default;

void AppPanels::makeRepairPanel() { repairPanel = componentOf<GameuiPanel>(repairTemplate_.makeInUI(repairOrder)); }

Ref<DorvoVideo> AppPanels::getVideo() {
    if (!videoPanel) videoPanel = componentOf<GameVideoPlayer>(videoTemplate_.makeInUI(videoOrder));
    return videoPanel ? videoPanel->player : nullptr;
}

Ref<DorvoTouchUI> AppPanels::getTouch() {
    if (!touchUI) touchUI = componentOf<DorvoTouchUI>(touchTemplate_.makeInUI(touchOrder));
    return touchUI;
}

void AppPanels::setTouchUIVisible(bool visible) {
    // Makes the panel if there is none yet, even when it is to be hidden.
    if (Ref<DorvoTouchUI> touch = getTouch()) touch->sceneObject().setActive(visible);
}

Ref<Replay> AppPanels::getReplay() {
    // Before the UI root stands this answers an empty reference.
    if (!replay_ && DorvoCore::uiRoot) replay_ = DorvoCore::uiRoot->sceneObject().add<Replay>();
    return replay_;
}

bool AppPanels::startAR(const std::string& key) {
    // Without an SDK an empty key stays empty. The key is in place before the view is made or
    // shown.
    arKey = key.empty() && SDK::instance ? SDK::instance->GetArParams() : key;
    if (arView_)
        arView_->sceneObject().setActive(true);
    else
        arView_ = componentOf<ARctrl>(arTemplate_.make());
    return arView_ && arView_->FindSuc();
}

void AppPanels::hideAR() {
    // The member is emptied before the view is destroyed, so a second call finds nothing to do.
    if (Ref<ARctrl> view = std::exchange(arView_, nullptr)) view->sceneObject().destroyNow();
}

Ref<VoiceChatManager> AppPanels::createVoiceChat(const std::string& openId, const Bytes& authBuffer,
                                                 const std::string& appId) {
    if (!voiceChat) {
        Ref<SceneObject> object = SceneObject::make("VoiceChat");
        // The settings come before the component that is added next. Once a chat exists, the
        // arguments of later calls are ignored.
        VoiceChatUserConfig::Init(appId, openId, authBuffer);
        voiceChat = object->add<VoiceChatManager>();
    }
    return voiceChat;
}

void AppPanels::setShakePhoneEnabled(bool enabled, float checkDistance, bool vibrate) {
    if (!GameLoading::shake) GameLoading::shake = SceneObject::make("shake")->add<ShakePhone>();
    // Both settings are in place before the component is switched on or off.
    GameLoading::shake->check_dis = checkDistance;
    GameLoading::shake->enabledShake = vibrate;
    GameLoading::shake->setEnabled(enabled);
}

}  // namespace dorvo
