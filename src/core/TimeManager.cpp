/*
 * Keeps timers and calls them from one routine that runs step once a frame. add files a new timer
 * in times_ by its id, in byTarget_ by the object it calls, and in fresh_. step later moves a
 * frame listener to eachFrame_, and an interval or a time-out to the heap of its clock. Those that
 * come up while held or not quite due wait in held_ for the next step. Removal by id, tag or
 * target ends in clearInterval, which leaves the lists and heaps alone: step drops a removed timer
 * when it comes to it.
 */
#include "core/TimeManager.h"

#include <algorithm>
#include <cmath>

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
    // call ends a timer whose callback throws, so the exception has to be caught here for the
    // timer to live on.
    try {
        body();
    } catch (const std::exception& error) {
        log::exception(what, error);
    }
}

}  // namespace

constinit Ref<TimeManager> TimeManager::sinstance;
bool TimeManager::isPauseGame_ = false;
// Counted up before use, so the first id is 11, and 0 stays free to mean that there is no timer.
std::int32_t TimeManager::time_total = 10;
bool TimeManager::flag2 = false;
std::int32_t TimeManager::serverTimer = 0;
std::int32_t TimeManager::serverTimer2 = 0;

TimeManager::TimeManager() {
    // Instance assigns sinstance after this constructor has returned, so it is still empty here
    // for the first object.
    if (sinstance) DorvoDebug::LogError("TimeManager error");
}

const Ref<TimeManager>& TimeManager::Instance() {
    if (!sinstance) sinstance = create<TimeManager>();
    return sinstance;
}

std::int32_t TimeManager::add(TimerData::Kind kind, const setFunction& callback, std::int32_t proxyId, float time,
                              const std::string& sign, const Arguments& args) {
    // A missing tag is only reported; the timer is made all the same.
    if (sign.empty()) DorvoDebug::LogError("addFrameListener sign must have value");
    // NaN equals nothing, not even 0, hence the second test. A negative time passes and is due as
    // soon as it counts.
    if (kind != TimerData::Kind::frame && (time == 0 || std::isnan(time))) {
        std::string operation = kind == TimerData::Kind::interval ? "setInterval" : "setTimeout";
        DorvoDebug::LogError(operation + (time == 0 ? " time = 0" : " time is no number"), sign);
        return 0;
    }
    Ref<TimerData> timer = create<TimerData>();
    timer->args = args;
    timer->setFun = callback;
    timer->setFunProxyId = proxyId;
    timer->setSign(sign);
    timer->time = time;
    timer->kind = kind;
    timer->index = ++time_total;
    times_[timer->index] = timer;
    // Lets removeAllOf find the timers of one object without a search through times_.
    byTarget_.emplace(callback.target().object(), timer->index);
    fresh_.push_back(timer);
    timer->start();
    // Started with the first timer, and again when the routine no longer runs. A running one is
    // kept, or step would run twice a frame.
    if (!stepping_ || !stepping_->isRunning())
        stepping_ = TaskManager::host().start(stepEachFrame(Ref<TimeManager>(this)));
    return timer->index;
}

// Steps ---------------------------------------------------------------------------------------------------------------

Routine TimeManager::stepEachFrame(Ref<TimeManager> service) {
    // The service parameter lives in the coroutine, so the service can't go away between two
    // frames.
    while (true) {
        co_await nextFrame();
        service->step();
    }
}

void TimeManager::step() {
    // A callback may register timers: those are fresh, and wait.
    std::vector<Ref<TimerData>> fresh = std::exchange(fresh_, {}), due = std::exchange(held_, {});
    // Registered in frame N, before or after that frame's step, a timer stays fresh in N, gets
    // passed set in N+1 and leaves the list in N+2. There a listener has its first call, while an
    // interval only begins to count.
    for (Ref<TimerData>& one : fresh) {
        TimerData& timer = *one;
        if (timer.isStoping) continue;
        // The order counts: for a held timer the test ends before passed is set, so its idle frame
        // is still to come after the pause.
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
            // clearInterval doesn't search the heaps, so an id missing from times_ belongs to a
            // removed timer, and its entry is dropped here.
            auto found = times_.find(heap->back().id);
            heap->pop_back();
            if (found != times_.end()) due.push_back(found->second);
        }
    }
    // Holds what waited in held_ and what just left the heaps. Such a timer has no heap entry any
    // more, so unless it is called it must go back to held_, or it would be lost.
    for (const Ref<TimerData>& one : due) {
        if (one->isStoping) continue;
        if (one->isHeld() || !one->isDue())
            held_.push_back(one);
        else
            call(one);
    }
    // By index and with a reference of its own, because a callback may remove its timer or empty
    // this list through closeAll.
    for (std::size_t i = 0; i < eachFrame_.size(); ++i) {
        Ref<TimerData> one = eachFrame_[i];
        if (!one->isStoping && !one->isHeld()) call(one);
    }
    // Stopped listeners leave the list only after the loop, so that its indices hold while
    // callbacks run.
    std::erase_if(eachFrame_, [](const Ref<TimerData>& one) { return one->isStoping; });
}

void TimeManager::call(const Ref<TimerData>& timer) {
    const Object* target = timer->setFun.target().object();
    if (target && target->isDestroyed()) return timer->stop();
    bool failed = false;
    try {
        timer->callFun();
    } catch (const std::exception& error) {
        log::exception("timer " + timer->sign() + ", which ends here", error);
        failed = true;
    }
    if (timer->isStoping) return;  // its callback has removed it
    // A failed interval or listener ends too, so that it can't fail again in every period.
    if (failed || timer->kind == TimerData::Kind::timeout) return timer->stop();
    if (timer->kind == TimerData::Kind::frame) return;
    // Counts from now and not from the due time, so missed periods aren't made up: an interval of
    // 1 second due at 5.0 but called at 5.3 is next due at 6.3.
    timer->beginToCount();
    await(*timer);
}

void TimeManager::await(const TimerData& timer) {
    std::vector<Waiting>& heap = timer.unscaledTime ? real_ : scaled_;
    // Entries of removed timers would pile up when their times are far off. With 10 live timers
    // the heap is cleared of them once it holds more than 84 entries.
    if (heap.size() > 2 * times_.size() + 64) {
        std::erase_if(heap, [this](const Waiting& one) { return !times_.contains(one.id); });
        // Erasing from the middle breaks the heap order, which push_heap relies on.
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
    // Keeps the timer alive once times_ has let go of it.
    Ref<TimerData> timer = found->second;
    times_.erase(found);
    // Must come before stop, which empties setFun and with it the object in this key. stop calls
    // back into this method, but finds the id gone and returns.
    byTarget_.erase({timer->setFun.target().object(), id});
    timer->stop();
}

void TimeManager::removeAllOf(const Object& target) {
    if (!sinstance) return;
    auto& all = sinstance->byTarget_;
    // Ids start above 0, so this bound comes before every timer of the target. It is looked up
    // anew each time because clearInterval changes the set, and extracting the entry first makes
    // sure that the loop moves on.
    for (auto own = all.lower_bound({&target, 0}); own != all.end() && own->first == &target;
         own = all.lower_bound({&target, 0}))
        sinstance->clearInterval(all.extract(own).value().second);
}

void TimeManager::removeAll(const char* label, const std::string& detail,
                            const std::function<bool(const std::string&)>& matches) {
    // The ids are gathered first, since clearInterval erases from the map that is being walked.
    std::vector<std::int32_t> ids;
    for (auto& [id, timer] : times_)
        if (matches(timer->sign())) ids.push_back(id);
    // The map has no order; sorted ids remove the timers in the order they were registered.
    std::sort(ids.begin(), ids.end());
    if (detail.empty())
        DorvoDebug::Log(label, static_cast<std::int32_t>(ids.size()));
    else
        DorvoDebug::Log(label, static_cast<std::int32_t>(ids.size()), detail);
    for (std::int32_t id : ids) clearInterval(id);
}

void TimeManager::removeAllTimeByDomain(const std::string& tag) {
    removeAll("timer removeAllTimeByDomain", tag,
              [&](const std::string& sign) { return ownertag::isOwnedBy(sign, tag); });
}

void TimeManager::removeAllLua() { removeAll("timer removeAllLua", "", ownertag::isFromLua); }

const Ref<TimerData>& TimeManager::getTimerData(std::int32_t id) const {
    auto found = times_.find(id);
    if (found == times_.end()) throw ArgumentError("there is no timer " + std::to_string(id));
    // Refers into times_, so it is valid only until this timer is removed. Copy it to keep the
    // timer longer.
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
    byTarget_.clear();
    for (auto* list : {&fresh_, &eachFrame_, &held_}) list->clear();
    for (auto* heap : {&real_, &scaled_}) heap->clear();
    // Asked directly, because host() would make a manager just to have it destroyed.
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
        // The title needs the count, so it is put in front afterwards: two listeners at positions
        // 1 and 2 give a size of 3, and "frame:2" goes to position 1.
        lines.insert(lines.begin() + at, title + std::to_string(lines.size() - at));
    };
    group("frame:", Kind::frame);
    group("isInterval:", Kind::interval);
    lines.push_back("isNextframe:0");
    group("isTimeout:", Kind::timeout);
    return lines;
}

void TimeManager::setPauseGame(bool paused) {
    // The scripts are told of changes only.
    if (paused == isPauseGame_) return;
    isPauseGame_ = paused;
    DorvoCallLuaTool::callLua("DorvoLuaHooks.set_isPauseGame", paused);
}

void TimeManager::setTimeScale(float scale) { Clock::setScale(scale); }
void TimeManager::targetFrameRate(std::int32_t rate) { DorvoEngConfig::targetFrameRate = rate; }

void TimeManager::startServerTime() {
    // A second start would leave the first pair of timers running with nobody knowing their ids.
    if (serverTimer > 0) return;
    serverTimer = setInterval(setFunction(this, &TimeManager::_startServerTime), 1, "startServerTime");
    // The server's time and the day go on while the game is paused.
    skipPause(serverTimer, true);
    serverTimer2 = setInterval(setFunction(this, &TimeManager::checkPassToday), 1, "checkPassToday");
    skipPause(serverTimer2, true);
}

void TimeManager::stopServerTime() {
    clearInterval(serverTimer);
    clearInterval(serverTimer2);
    serverTimer = serverTimer2 = 0;
}

void TimeManager::_startServerTime(const Arguments&) { keepGoing("server clock", &DorvoTimeUtils::advanceServerTime); }

void TimeManager::checkPassToday(const Arguments&) {
    keepGoing("day change", [this] {
        std::int32_t day = DorvoTimeUtils::dateOf(Clock::localTicks()).day;
        // 0 means that no day has been seen yet, so the first check only notes the day.
        bool passed = today_day_ != 0 && day != today_day_;
        // Noted before the event is sent: if a handler throws, the same change isn't announced
        // again a second later.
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
