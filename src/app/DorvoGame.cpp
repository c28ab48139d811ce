#include "app/DorvoGame.h"

#include "base/FrameRate.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "core/DorvoBehaviourCache.h"
#include "core/DorvoDebug.h"
#include "core/DorvoEventEnum.h"
#include "core/GC.h"
#include "core/ThreadManager.h"
#include "engine/assets/AssetSource.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/scene/World.h"
#include "net/DorvoSocketManager.h"
#include "resources/BundleLoadQueue.h"
#include "resources/ImageLoadQueue.h"
#include "resources/ResManager.h"
#include "script/LuaScriptMgr.h"
#include "ui/DorvoCompRenderQueue.h"
#include "ui/DorvoInputManager.h"
#include "ui/DorvoPopupwinManager.h"
#include "ui/GuiStatistics.h"
#include "update/UpdateVerControl.h"

namespace dorvo {
namespace {

using Dir = DorvoInputManager::Dir;

constexpr float deadZone = 0.1f;  // pixels

bool hasMoved(Vector2 from, Vector2 to) {
    return std::abs(to.x - from.x) > deadZone || std::abs(to.y - from.y) > deadZone;
}

/// The main direction of a slide; one right on a diagonal counts as downwards.
std::int32_t directionOf(Vector2 slide) {
    if (slide.y < slide.x && slide.y > -slide.x) return Dir::Right;
    if (slide.y > slide.x && slide.y < -slide.x) return Dir::Left;
    if (slide.y > -slide.x && slide.y > slide.x) return Dir::Top;
    return Dir::Bottom;
}

}  // namespace

bool DorvoGame::touchEnabled = false;
bool DorvoGame::quited = false;
bool DorvoGame::isPause = false;

void DorvoGame::onCreated() {
    if (DorvoCore::game) DorvoDebug::LogError("DorvoGame inited");
    DorvoCore::game = Ref<DorvoGame>(this);
    forceSign = true;
}

void DorvoGame::onStart() {
    if (started) return;
    startBeh();
    changeServer();
}

/// Each of these applies its own budget, so that no frame pays for everything at once. One that fails is logged, and
/// the others still get their turn.
void DorvoGame::onUpdate() {
    struct { const char* name; void (*step)(); } steps[] = {
        {"package queue", &BundleLoadQueue::Update},
        {"picture queue", &ImageLoadQueue::Update},
        {"input", &DorvoInputManager::onFrame},
        {"memory check", &GC::startCheck},
        {"disposal", &DorvoBehaviourCache::Update},
        {"pop-ups", [] { DorvoPopupwinManager::Instance()->onUpdate(); }},
        {"resources", &ResManager::resUpdate},
        {"atlases", &GuiStatistics::Update},
        {"render queue", &DorvoCompRenderQueue::Update},
        {"frame rate", &FrameRate::measure},
        {"package store", &UpdateVerControl::Update},
    };
    for (auto& one : steps) {
        try {
            one.step();
        } catch (const std::exception& error) {
            log::exception(one.name, error);
        }
    }
    twoFingerTouchUpdate();
    oneFingerTouchUpdate();
}

void DorvoGame::onAppPause(bool paused) {
    DorvoDebug::Log("OnApplicationPause", paused);
    paused ? pauseTime() : resumeTime();
}

void DorvoGame::onAppFocus(bool focused) {
    DorvoDebug::Log("OnApplicationFocus", focused);
    focused ? resumeTime() : pauseTime();
}

void DorvoGame::pauseTime() {
    if (std::exchange(isPause, true)) return;
    trace("pauseTime");
    dispatchEvent("ApplicationPause");
}

void DorvoGame::resumeTime() {
    if (!std::exchange(isPause, false)) return;
    trace("resumeTime");
    dispatchEvent("ApplicationFocus");
}

void DorvoGame::appQuit() {
    if (std::exchange(quited, true)) return;
    log::information("---appQuit");
    UpdateVerControl::closeAll();
    DorvoSocketManager::closeAll();
    ThreadManager::Instance()->close();
    if (LuaScriptMgr::Instance) LuaScriptMgr::Instance->Destroy();
    if (ToolUtils::isPC()) AssetSource::releaseUnused();
}

// Slides -------------------------------------------------------------------------------------------------------------

void DorvoGame::oneFingerTouchUpdate() {
    if (Input::touches().size() != 1) return;
    const Touch& touch = Input::touches().front();
    if (touch.phase == Touch::Phase::began) {
        single_ = {touch.position, Vector2(0), true};
        trace("pvd oneFingerTouchUpdate touch 0 began", single_.start, single_.end, single_.sending);
    } else if (touch.phase == Touch::Phase::ended) {
        single_.end = touch.position;
        single_.sending = false;
        trace("pvd oneFingerTouchUpdate touch 0 ended", single_.start, single_.end, single_.sending);
    }
    if (!single_.sending || !touchEnabled) return;
    single_.end = Input::mousePosition();
    if (!hasMoved(single_.start, single_.end)) return;

    Vector2 slide = single_.end - single_.start;
    std::int32_t direction = directionOf(slide);
    trace("--- touchmove", direction);
    Ref<DorvoEvent> event = create<DorvoEvent>(DorvoEventEnum::touchMoveEvent, direction, slide);
    trace("pvd oneFingerTouchUpdate touch 0 send", single_.start, single_.end);
    dispatchEvent(event);
    single_.start = single_.end;
}

void DorvoGame::twoFingerTouchUpdate() {
    if (Input::touches().size() != 2) return;
    for (std::int32_t index = 0; index < 2; ++index) {
        const Touch& touch = Input::touches()[index];
        Finger& finger = fingers_[index];
        const char* phase = nullptr;
        if (touch.phase == Touch::Phase::began) {
            finger = {touch.position, Vector2(0), true};
            phase = " began";
        } else if (touch.phase == Touch::Phase::moved && index == 0) {
            finger.sending = true;
            phase = " Moved";
        } else if (touch.phase == Touch::Phase::ended) {
            finger.end = touch.position;
            finger.sending = false;
            phase = " ended";
        }
        if (phase) {
            trace("pvd twoFingerTouchUpdate touch " + std::to_string(index) + phase, finger.start, finger.end,
                  finger.sending);
        }
    }
    Slide slides[2];
    for (std::int32_t index = 0; index < 2; ++index) checkTwoTouchMoveDorvoEvent(index, fingers_[index], slides[index]);
    sendTwoTouchMoveDorvoEvent(slides[0], slides[1]);
}

void DorvoGame::checkTwoTouchMoveDorvoEvent(std::int32_t index, Finger& finger, Slide& slide) {
    if (!finger.sending || !touchEnabled) {
        trace("pvd checkTwoTouchMoveDorvoEvent not send ", index, finger.sending, touchEnabled);
        return;
    }
    finger.end = Input::touches()[index].position;
    if (!hasMoved(finger.start, finger.end)) {
        trace("pvd checkTwoTouchMoveDorvoEvent ", index, finger.start, finger.end);
        return;
    }
    slide.way = finger.end - finger.start;
    slide.direction = directionOf(slide.way);
    finger.start = finger.end;
}

void DorvoGame::sendTwoTouchMoveDorvoEvent(const Slide& first, const Slide& second) {
    Vector2 a = Input::touches()[0].position, b = Input::touches()[1].position;
    trace("pvd sendTwoTouchMoveDorvoEvent ", a, first.direction, first.way, b, second.direction, second.way);
    Ref<DorvoEvent> event = create<DorvoEvent>(DorvoEventEnum::twoTouchMoveEvent, a, first.direction);
    event->data3 = first.way;
    event->data4 = b;
    event->data5 = second.direction;
    event->data6 = second.way;
    dispatchEvent(event);
}

void DorvoGame::describe(ClassOf<DorvoGame>& it) {
    it.extends<DorvoBaseLua>();
    it.operation("onCreated", &DorvoGame::onCreated);
    it.operation("onStart", &DorvoGame::onStart);
    it.operation("changeServer", &DorvoGame::changeServer);
    it.operation("onUpdate", &DorvoGame::onUpdate);
    it.operation("onQuit", &DorvoGame::onQuit);
    it.operation("pauseTime", &DorvoGame::pauseTime);
    it.operation("resumeTime", &DorvoGame::resumeTime);
    it.variable("touchEnabled", &DorvoGame::touchEnabled);
    it.variable("quited", &DorvoGame::quited);
    it.variable("isPause", &DorvoGame::isPause);
}
DORVO_CLASS(DorvoGame);

}  // namespace dorvo
