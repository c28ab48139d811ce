/*
 * Holds the state of one timer and tells TimeManager whether it is held or due. TimeManager starts
 * it, asks it in each step where it comes up, and runs it through callFun; stop also takes it out
 * of the service.
 */
#include "core/TimerData.h"

#include "base/ToolUtils.h"
#include "core/DorvoDebug.h"
#include "core/Task.h"
#include "core/TimeManager.h"
#include "engine/time/Clock.h"
#include "script/DorvoCallLuaTool.h"

namespace dorvo {

void TimerData::setSign(const std::string& sign) {
    if (ToolUtils::isEditor() && sign.find_first_of(".:") != sign.npos) DorvoDebug::LogError("sign,", sign);
    sign_ = sign;
}

double TimerData::getTimeee() const { return unscaledTime ? Clock::realTime() : Clock::time(); }
// skipPause outweighs only the pause of the game; a timer paused by itself is held regardless.
bool TimerData::isHeld() const { return paused || (TimeManager::isPauseGame() && !skipPause); }
/// In single precision, so that an interval as long as a frame is due in each.
bool TimerData::isDue() const { return static_cast<float>(getTimeee() - preTime_) >= static_cast<float>(wait()); }

void TimerData::start() {
    if (std::exchange(isStarting, true)) return;
    startFrame = Clock::frame();
    ++TaskManager::playingTask;
}

void TimerData::stop() {
    if (std::exchange(isStoping, true)) return;
    isStarting = false;
    --TaskManager::playingTask;
    // Ends at once when clearInterval was the caller, as the id is gone by then. Otherwise it
    // needs setFun still filled to find the entry in byTarget_.
    TimeManager::Instance()->clearInterval(index);
    setFun = nullptr;
    DorvoCallLuaTool::removeByIdFromCS(setFunProxyId);
}

void TimerData::callFun() {
    if (isStoping) return;
    if (setFun)
        setFun(args);
    else if (setFunProxyId > 0)
        DorvoCallLuaTool::callLua("LuaDataProxy.callFunc_time", setFunProxyId, args);
}

void TimerData::Pause() {
    if (!std::exchange(paused, true)) pauseTime_ = getTimeee();
}

void TimerData::Unpause() {
    // Turns the moment of the pause into its length. A time-out of 5 that counts from 10, paused
    // at 12 and resumed at 15, gets 3 and is due at 18.
    if (std::exchange(paused, false)) pauseTime_ = getTimeee() - pauseTime_;
}

void TimerData::describe(ClassOf<TimerData>& it) {
    it.extends<Object>();
    it.property("setFun", &TimerData::setFun);
    it.property("args", &TimerData::args);
    it.property("sign", &TimerData::sign, &TimerData::setSign);
}
DORVO_CLASS(TimerData);

}  // namespace dorvo
