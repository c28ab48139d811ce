#pragma once
#include <string>

#include "engine/object/ClassOf.h"

namespace dorvo {

/// One timer: what it calls, and when.
class TimerData : public Object {
public:
    using setFunction = Callback<void(const Arguments&)>;
    enum class Kind { frame, interval, timeout };
    static void describe(ClassOf<TimerData>& it);

    const std::string& sign() const { return sign_; }
    void setSign(const std::string& sign);
    /// The moment by its own clock.
    double getTimeee() const;
    /// It goes on while the game is paused.
    void setSkip(bool skip) { skipPause = skip; }
    bool isHeld() const;

    void start();
    void stop();
    /// A pause makes a time-out later by its length. An interval that fell due calls right after it. Each
    /// of the two does nothing when the timer is so already.
    void Pause();
    void Unpause();
    void callFun();

    // Of intervals and time-outs.
    void beginToCount() { preTime_ = getTimeee(); }
    /// By its clock; the service looks at it then.
    double dueTime() const { return preTime_ + wait(); }
    bool isDue() const;

    setFunction setFun;
    std::int32_t setFunProxyId = 0;
    Kind kind = Kind::frame;
    float time = 0;
    std::int32_t index = 0;
    Arguments args;
    bool isStoping = false;
    bool isStarting = false;
    bool unscaledTime = true;  // real time, or game time that the time scale stretches; set before it begins to count
    bool paused = false;
    bool skipPause = false;
    std::int64_t startFrame = 0;
    bool passed = false;  // its first frame, in which it does nothing

private:
    double wait() const { return kind == Kind::timeout ? time + pauseTime_ : time; }

    std::string sign_;
    double preTime_ = 0;
    double pauseTime_ = 0;  // when it was paused; after that, for how long
};

}  // namespace dorvo
