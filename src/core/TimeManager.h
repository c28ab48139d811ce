#pragma once
#include <set>
#include <unordered_map>
#include <vector>

#include "core/DorvoDyBehaviour.h"
#include "core/Task.h"
#include "core/TimerData.h"

namespace dorvo {

/// The one timer service: calls in every frame, every so many seconds, or once after so many. Timers carry an owner
/// tag, by which whole groups are removed when a pop-up or a scene goes away. They hold still while the game is paused.
///
/// A timer registered in frame N calls in frame N+2 at the earliest. Each period counts from the frame of its last
/// call. One that isn't due costs nothing.
class TimeManager : public DorvoDyBehaviour {
public:
    using setFunction = TimerData::setFunction;
    static void describe(ClassOf<TimeManager>& it);
    TimeManager();
    static const Ref<TimeManager>& Instance();

    std::int32_t addFrameListener(const setFunction& callback, const std::string& sign,
                                  const Arguments& args = {}) override;
    std::int32_t addFrameListener(std::int32_t proxyId, const std::string& sign, const Arguments& args = {}) override;
    /// The id, or 0 when the time is 0 or no number.
    std::int32_t setInterval(const setFunction& callback, float time, const std::string& sign,
                             const Arguments& args = {}) override;
    std::int32_t setInterval(std::int32_t proxyId, float time, const std::string& sign, const Arguments& args = {});
    std::int32_t setTimeout(const setFunction& callback, float time, const std::string& sign,
                            const Arguments& args = {}) override;
    std::int32_t setTimeout(std::int32_t proxyId, float time, const std::string& sign, const Arguments& args = {});
    // The three are one: an id that isn't live does nothing.
    void removeFrameListener(std::int32_t id) override { clearInterval(id); }
    void clearSetTimeout(std::int32_t id) override { clearInterval(id); }
    void clearInterval(std::int32_t id) override;
    /// Removes the timers whose tag is this one, or has it as its second part.
    void removeAllTimeByDomain(const std::string& sign);
    /// Removes the timers of the scripts.
    void removeAllLua();
    /// Removes the timers whose callback is an operation of this object.
    static void removeAllOf(const Object& target);

    /// Fails for an id that isn't live.
    const Ref<TimerData>& getTimerData(std::int32_t id) const;
    void skipPause(std::int32_t id, bool skip) { getTimerData(id)->setSkip(skip); }
    void pause(std::int32_t id);
    void unpause(std::int32_t id);
    void closeAll();
    std::vector<std::string> logs() const;
    std::size_t liveCount() const { return times_.size(); }

    static bool isPauseGame() { return isPauseGame_; }
    static void setPauseGame(bool paused);
    void setTimeScale(float scale);
    void resetTimeScale() { setTimeScale(1); }
    void targetFrameRate(std::int32_t rate);
    std::int32_t total() const { return time_total; }

    /// Advances the server clock every second and watches for a new day.
    void startServerTime();
    void stopServerTime();

    static std::int32_t time_total;  // the last id handed out
    static bool flag2;               // set by the remote configuration; it has no effect
    static std::int32_t serverTimer;
    static std::int32_t serverTimer2;

private:
    std::int32_t add(TimerData::Kind kind, const setFunction& callback, std::int32_t proxyId, float time,
                     const std::string& sign, const Arguments& args);
    static Routine stepEachFrame(Ref<TimeManager> service);
    void step();
    void call(const Ref<TimerData>& timer);
    void await(const TimerData& timer);
    void removeAll(const char* label, const std::string& detail,
                   const std::function<bool(const std::string&)>& matches);
    void _startServerTime(const Arguments&);
    void checkPassToday(const Arguments&);

    static Ref<TimeManager> sinstance;
    static bool isPauseGame_;
    /// An interval or a time-out that counts. Removed ones stay in their heap until their time comes or they are too
    /// many.
    struct Waiting {
        double due;
        std::int32_t id;
        bool operator>(const Waiting& other) const { return due != other.due ? due > other.due : id > other.id; }
    };
    std::vector<Waiting> real_, scaled_;     // heaps by clock, the next to fall due first
    std::vector<Ref<TimerData>> fresh_;      // not counting yet
    std::vector<Ref<TimerData>> eachFrame_;  // frame listeners
    std::vector<Ref<TimerData>> held_;       // fell due in a pause
    Ref<RunningRoutine> stepping_;
    std::unordered_map<std::int32_t, Ref<TimerData>> times_;
    std::set<std::pair<const Object*, std::int32_t>> byTarget_;  // the ids, by the object that is called
    std::int32_t today_day_ = 0;
};

}  // namespace dorvo
