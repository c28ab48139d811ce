#include "core/TimeManager.h"

#include <algorithm>

#include "base/ToolUtils.h"
#include "config/DorvoEngConfig.h"
#include "core/DorvoDebug.h"
#include "core/DorvoEventEnum.h"
#include "core/DorvoTimeUtils.h"
#include "core/OwnerTag.h"
#include "engine/log/Log.h"
#include "engine/time/Clock.h"
#include "script/DorvoCallLuaTool.h"

namespace dorvo {
namespace {

/// The framework's own timers go on after an error: without them no queue is served and the clock stands.
void keepGoing(const char* what, const std::function<void()>& body) {
    try {
        body();
    } catch (const std::exception& error) {
        log::exception(what, error);
    }
}

}  // namespace

constinit Ref<TimeManager> TimeManager::sinstance;
bool TimeManager::isPauseGame_ = false;
std::int32_t TimeManager::time_total = 10;
bool TimeManager::flag2 = false;
std::int32_t TimeManager::serverTimer = 0;
std::int32_t TimeManager::serverTimer2 = 0;

TimeManager::TimeManager() {
    if (sinstance) DorvoDebug::LogError("TimeManager error");
}

const Ref<TimeManager>& TimeManager::Instance() {
    if (!sinstance) sinstance = create<TimeManager>();
    return sinstance;
}

std::int32_t TimeManager::add(TimerData::Kind kind, const setFunction& callback, std::int32_t proxyId, float time,
                              const std::string& sign, const Arguments& args) {
    if (sign.empty()) DorvoDebug::LogError("addFrameListener sign must have value");
    if (kind != TimerData::Kind::frame && time == 0) {
        DorvoDebug::LogError(kind == TimerData::Kind::interval ? "setInterval time = 0" : "setTimeout time = 0", sign);
        return 0;
    }
    Ref<TimerData> timer;
    if (flag2 && !cache_times_.empty()) {
        timer = cache_times_.front();
        timer->reset();
        cache_times_.erase(cache_times_.begin());
    } else {
        timer = create<TimerData>();
    }
    timer->args = args;
    timer->setFun = callback;
    timer->setFunProxyId = proxyId;
    timer->setSign(sign);
    timer->time = time;
    timer->kind = kind;
    timer->index = ++time_total;
    times_[timer->index] = timer;
    fresh_.push_back({timer, timer->index});
    timer->start();
    if (!stepping_ || !stepping_->isRunning())
        stepping_ = TaskManager::host().start(stepEachFrame(Ref<TimeManager>(this)));
    return timer->index;
}

// Steps ---------------------------------------------------------------------------------------------------------------

Routine TimeManager::stepEachFrame(Ref<TimeManager> service) {
    while (true) {
        co_await nextFrame();
        service->step();
    }
}

void TimeManager::step() {
    // A callback may register timers: those are fresh, and wait.
    std::vector<Listed> fresh = std::exchange(fresh_, {}), due = std::exchange(held_, {});
    for (Listed& one : fresh) {
        TimerData& timer = *one.timer;
        if (!one.isLive()) continue;
        if (timer.startFrame == Clock::frame() || timer.isHeld() || !std::exchange(timer.passed, true)) {
            fresh_.push_back(std::move(one));
        } else if (timer.kind == TimerData::Kind::frame) {
            eachFrame_.push_back(std::move(one));
        } else {
            timer.beginToCount();
            await(timer);
        }
    }
    for (auto [heap, now] : {std::pair{&real_, Clock::realTime()}, {&scaled_, Clock::time()}}) {
        // A little early, because a timer compares in single precision.
        while (!heap->empty() && heap->front().due <= now + 1e-3) {
            std::pop_heap(heap->begin(), heap->end(), std::greater<>());
            auto found = times_.find(heap->back().id);
            heap->pop_back();
            if (found != times_.end()) due.push_back({found->second, found->first});
        }
    }
    for (const Listed& one : due) {
        if (!one.isLive()) continue;
        if (one.timer->isHeld() || !one.timer->isDue()) held_.push_back(one);
        else call(one.timer);
    }
    for (std::size_t i = 0, count = eachFrame_.size(); i < count; ++i) {
        Listed one = eachFrame_[i];
        if (one.isLive() && !one.timer->isHeld()) call(one.timer);
    }
    std::erase_if(eachFrame_, [](const Listed& one) { return !one.isLive(); });
}

void TimeManager::call(const Ref<TimerData>& timer) {
    std::int32_t id = timer->index;
    bool failed = false;
    try {
        timer->callFun();
    } catch (const std::exception& error) {
        log::exception("timer " + timer->sign(), error);
        failed = true;
    }
    // The callback may have removed the timer, and its record may already serve another.
    if (timer->index != id || timer->isStoping) return;
    if (failed || timer->kind == TimerData::Kind::timeout) return timer->stop();
    if (timer->kind == TimerData::Kind::frame) return;
    timer->beginToCount();
    await(*timer);
}

void TimeManager::await(const TimerData& timer) {
    std::vector<Waiting>& heap = timer.unscaledTime ? real_ : scaled_;
    if (heap.size() > 2 * times_.size() + 64) {
        std::erase_if(heap, [this](const Waiting& one) { return !times_.contains(one.id); });
        std::make_heap(heap.begin(), heap.end(), std::greater<>());
    }
    heap.push_back({timer.dueTime(), timer.index});
    std::push_heap(heap.begin(), heap.end(), std::greater<>());
}

// Operations ----------------------------------------------------------------------------------------------------------

std::int32_t TimeManager::addFrameListener(const setFunction& callback, const std::string& sign,
                                           const Arguments& args) {
    return add(TimerData::Kind::frame, callback, 0, 0, sign, args);
}
std::int32_t TimeManager::addFrameListener(std::int32_t proxyId, const std::string& sign, const Arguments& args) {
    return add(TimerData::Kind::frame, nullptr, proxyId, 0, sign, args);
}
std::int32_t TimeManager::setInterval(const setFunction& callback, float time, const std::string& sign,
                                      const Arguments& args) {
    return add(TimerData::Kind::interval, callback, 0, time, sign, args);
}
std::int32_t TimeManager::setInterval(std::int32_t proxyId, float time, const std::string& sign,
                                      const Arguments& args) {
    return add(TimerData::Kind::interval, nullptr, proxyId, time, sign, args);
}
std::int32_t TimeManager::setTimeout(const setFunction& callback, float time, const std::string& sign,
                                     const Arguments& args) {
    return add(TimerData::Kind::timeout, callback, 0, time, sign, args);
}
std::int32_t TimeManager::setTimeout(std::int32_t proxyId, float time, const std::string& sign, const Arguments& args) {
    return add(TimerData::Kind::timeout, nullptr, proxyId, time, sign, args);
}

void TimeManager::clearInterval(std::int32_t id) {
    auto found = times_.find(id);
    if (found == times_.end()) return;
    Ref<TimerData> timer = found->second;
    times_.erase(found);
    timer->stop();
    if (flag2) cache_times_.push_back(timer);
}

void TimeManager::removeAll(const char* label, const std::string& detail,
                            const std::function<bool(const std::string&)>& matches) {
    std::vector<std::int32_t> ids;
    for (auto& [id, timer] : times_)
        if (matches(timer->sign())) ids.push_back(id);
    std::sort(ids.begin(), ids.end());
    if (detail.empty()) DorvoDebug::Log(label, static_cast<std::int32_t>(ids.size()));
    else DorvoDebug::Log(label, static_cast<std::int32_t>(ids.size()), detail);
    for (std::int32_t id : ids) clearInterval(id);
}

void TimeManager::removeAllTimeByDomain(const std::string& tag) {
    removeAll("timer removeAllTimeByDomain", tag, [&](const std::string& sign) {
        return ownertag::isOwnedBy(sign, tag);
    });
}

void TimeManager::removeAllLua() {
    removeAll("timer removeAllLua", "", ownertag::isFromLua);
}

const Ref<TimerData>& TimeManager::getTimerData(std::int32_t id) const {
    auto found = times_.find(id);
    if (found == times_.end()) throw ArgumentError("there is no timer " + std::to_string(id));
    return found->second;
}

void TimeManager::pause(std::int32_t id) {
    if (auto found = times_.find(id); found != times_.end()) found->second->Pause();
}
void TimeManager::unpause(std::int32_t id) {
    if (auto found = times_.find(id); found != times_.end()) found->second->Unpause();
}

void TimeManager::closeAll() {
    times_.clear();
    for (auto* list : {&fresh_, &eachFrame_, &held_}) list->clear();
    for (auto* heap : {&real_, &scaled_}) heap->clear();
    if (!TaskManager::singleton) return;
    TaskManager::singleton->stopRoutines();
    TaskManager::singleton->cancelCalls();
    TaskManager::singleton->sceneObject().destroy();
}

std::vector<std::string> TimeManager::logs() const {
    using Kind = TimerData::Kind;
    std::vector<std::string> lines{"total:" + std::to_string(times_.size())};
    auto group = [&](const char* title, Kind kind) {
        std::size_t at = lines.size();
        for (auto& [id, timer] : times_)
            if (timer->kind == kind) lines.push_back("--" + timer->sign());
        lines.insert(lines.begin() + at, title + std::to_string(lines.size() - at));
    };
    group("frame:", Kind::frame);
    group("isInterval:", Kind::interval);
    lines.push_back("isNextframe:0");
    group("isTimeout:", Kind::timeout);
    return lines;
}

void TimeManager::setPauseGame(bool paused) {
    if (paused == isPauseGame_) return;
    isPauseGame_ = paused;
    DorvoCallLuaTool::callLua("DorvoLuaHooks.set_isPauseGame", paused);
}

void TimeManager::setTimeScale(float scale) { Clock::setScale(scale); }
void TimeManager::targetFrameRate(std::int32_t rate) { DorvoEngConfig::targetFrameRate = rate; }

void TimeManager::startServerTime() {
    if (serverTimer > 0) return;
    serverTimer = setInterval(setFunction(this, &TimeManager::_startServerTime), 1, "startServerTime");
    skipPause(serverTimer, true);
    serverTimer2 = setInterval(setFunction(this, &TimeManager::checkPassToday), 1, "checkPassToday");
    skipPause(serverTimer2, true);
}

void TimeManager::stopServerTime() {
    clearInterval(serverTimer);
    clearInterval(serverTimer2);
    serverTimer = serverTimer2 = 0;
}

void TimeManager::_startServerTime(const Arguments&) {
    keepGoing("server clock", &DorvoTimeUtils::advanceServerTime);
}

void TimeManager::checkPassToday(const Arguments&) {
    keepGoing("day change", [this] {
        std::int32_t day = DorvoTimeUtils::dateOf(Clock::localTicks()).day;
        bool passed = today_day_ != 0 && day != today_day_;
        today_day_ = day;
        if (passed) sendAppEvent(DorvoEventEnum::passTodayEvent);
    });
}

void TimeManager::describe(ClassOf<TimeManager>& it) {
    it.extends<DorvoDyBehaviour>();
    it.variable("sinstance", &TimeManager::sinstance);
}
DORVO_CLASS(TimeManager);

}  // namespace dorvo
