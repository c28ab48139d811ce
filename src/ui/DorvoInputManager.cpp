/*
 * Polls mouse and keyboard once a frame and turns what it finds into events on the game object.
 * onFrame first settles which object is hovered, then sends the presses and releases with that
 * object as data, and finally counts the frames of two waits. One wait follows a delivered click
 * and is read through isButtonClick; the other follows setdisabledTime and ends by enabling input
 * again. The state is static, apart from the enabled flag on the single instance.
 */
#include "ui/DorvoInputManager.h"

#include "app/DorvoGame.h"
#include "base/DorvoMathUtils.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "core/DorvoDebug.h"
#include "core/DorvoEvent.h"
#include "core/DorvoEventEnum.h"
#include "diagnostics/PrintProfile.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"
#include "engine/ui/events/EventSystem.h"
#include "ui/GuiTools.h"
#include "ui/UICamera.h"

namespace dorvo {
namespace {

constexpr std::int32_t clickWindow = 10;  // frames

bool isEnabled() { return DorvoInputManager::Instance()->enabled; }

bool hasButtonChanged() {
    for (int button : {0, 1, 2})
        if (Input::isPressed(button) || Input::isReleased(button)) return true;
    return false;
}

/// Looking costs a raycast: without the log it is done only in the frames in which somebody will ask.
void findHoveredObject() {
    // A selected object wins over whatever lies under the mouse. In frames where neither branch
    // runs, hoveredObject keeps its earlier value.
    if (Ref<SceneObject> selected = EventSystem::selected())
        UICamera::hoveredObject = selected;
    else if (DorvoDebug::enabled || hasButtonChanged())
        UICamera::hoveredObject = DorvoInputManager::OnePointColliderObject();
}

void logClick() {
    if (!DorvoDebug::enabled || !UICamera::hoveredObject) return;
    std::string path = GuiTools::GetHierarchy(UICamera::hoveredObject);
    std::erase(path, '"');
    DorvoDebug::Log("game click", path);
    DorvoDebug::writeLog("game click", path);
}

}  // namespace

// With constinit these are null before any dynamic initialisation runs, so Instance can be called
// that early.
constinit Ref<DorvoInputManager> DorvoInputManager::sinstance_;
constinit Ref<DorvoEvent> DorvoInputManager::leftMouseDownEvt_;
constinit Ref<DorvoEvent> DorvoInputManager::leftMouseUpEvt_;
constinit Ref<DorvoEvent> DorvoInputManager::rightMouseDownEvt_;
bool DorvoInputManager::buttonClick_ = true;
std::int32_t DorvoInputManager::framesSinceClick_ = -1;
std::int32_t DorvoInputManager::framesDisabled_ = -1;
std::int32_t DorvoInputManager::secondsDisabled_ = -1;

const Ref<DorvoInputManager>& DorvoInputManager::Instance() {
    if (!sinstance_) sinstance_ = create<DorvoInputManager>();
    return sinstance_;
}

// A further click during the wait starts the count from 0 again.
void DorvoInputManager::buttonClick() {
    buttonClick_ = false;
    framesSinceClick_ = 0;
}

void DorvoInputManager::setdisabledTime(std::int32_t seconds) {
    // Mouse queries answer nothing from here on, but onFrame keeps running, and its countFrame is
    // what lifts the ban.
    Instance()->enabled = false;
    secondsDisabled_ = seconds;
    framesDisabled_ = 0;
}

void DorvoInputManager::openQuitWin() {
    if (DorvoCore::game) DorvoCore::game->dispatchEvent(DorvoEventEnum::quitGameEvent);
}

bool DorvoInputManager::okBtnClickHandle(const Value&) {
    World::quit();
    return true;
}

bool DorvoInputManager::GetMouseButtonDown(std::int32_t button) { return isEnabled() && Input::isPressed(button); }
bool DorvoInputManager::GetMouseButtonUp(std::int32_t button) { return isEnabled() && Input::isReleased(button); }
bool DorvoInputManager::GetMouseButton(std::int32_t button) { return isEnabled() && Input::isHeld(button); }
float DorvoInputManager::getScrollWheel() { return isEnabled() ? Input::axis("Mouse ScrollWheel") : 0; }
bool DorvoInputManager::GetKeyDown(Key key) { return Input::isPressed(key); }

Ref<SceneObject> DorvoInputManager::OnePointColliderObject() { return EventSystem::objectAt(Input::mousePosition()); }

void DorvoInputManager::sendStageEvent(const char* name, Ref<DorvoEvent>& event) {
    // One event object is made per kind and sent each time. Its data is overwritten before every
    // sending, so a receiver that keeps the event will see the object change.
    if (!event) event = create<DorvoEvent>(name);
    event->data = UICamera::hoveredObject;
    DorvoCore::game->dispatchEvent(event);
}

void DorvoInputManager::onFrame() {
    // Without a game there is nobody to send to, and both waits stand still as well.
    if (!DorvoCore::game) return;
    // Has to come before the buttons are handled, since the log and the stage events both read
    // hoveredObject.
    findHoveredObject();
    if (ToolUtils::isEditor() && GetKeyDown(Key::f9)) PrintProfile::gameInfo();
    if (GetKeyDown(Key::escape)) openQuitWin();
    if (GetLeftMouseDown()) {
        logClick();
        sendStageEvent(DorvoEventEnum::stageLeftMouseDownEvent, leftMouseDownEvt_);
        mouseDown_n = Clock::frame();
    }
    if (GetLeftMouseUp()) {
        sendStageEvent(DorvoEventEnum::stageLeftMouseUpEvent, leftMouseUpEvt_);
        mouseUp_n = Clock::frame();
    }
    if (GetRightMouseDown()) sendStageEvent(DorvoEventEnum::stageRightMouseDownEvent, rightMouseDownEvt_);
    countFrame();
}

void DorvoInputManager::countFrame() {
    // buttonClick sets the count to 0, so the tenth call after it reaches clickWindow, lets clicks
    // count again and stops the counting with -1.
    if (framesSinceClick_ >= 0 && ++framesSinceClick_ == clickWindow) {
        buttonClick_ = true;
        framesSinceClick_ = -1;
    }
    // Seconds are measured in frames at the target rate: 2 seconds at a target of 30 end with the
    // 60th call, however long those frames really took. The product is taken in 64 bits so that a
    // large number of seconds can't overflow. Zero or less ends the ban at the next call.
    if (framesDisabled_ >= 0 && ++framesDisabled_ >= std::int64_t(secondsDisabled_) * DorvoEngConfig::targetFrameRate) {
        framesDisabled_ = -1;
        Instance()->enabled = true;
    }
}

std::int32_t DorvoInputManager::getDir(float x, float y) {
    float angle = DorvoMathUtils::Axis2Angle({x, y}, true);  // 0 upwards, 90 to the right
    // The ranges share their borders and the first match wins: exactly 45 or -45 is Top, 135 is
    // Right and -135 is Bottom. Together they cover every number, so None is left for an angle
    // that is not a number.
    if (angle >= -45 && angle <= 45) return Dir::Top;
    if (angle >= 45 && angle <= 135) return Dir::Right;
    if (angle >= 135 || angle <= -135) return Dir::Bottom;
    if (angle >= -135 && angle <= -45) return Dir::Left;
    return Dir::None;
}

void DorvoInputManager::describe(ClassOf<DorvoInputManager>& it) {
    it.extends<DorvoManaBase>();
    it.variable("sinstance", &sinstance_);
    it.variable("leftMouseDownEvt", &leftMouseDownEvt_);
    it.variable("leftMouseUpEvt", &leftMouseUpEvt_);
    it.variable("rightMouseDownEvt", &rightMouseDownEvt_);
}
DORVO_CLASS(DorvoInputManager);

}  // namespace dorvo
