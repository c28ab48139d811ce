/*
 * Advances tweens through their time and loops, and shows the value that belongs to each moment.
 * One static set knows every tween without holding it, while the list of stepped ones keeps those
 * that play alive. run() adds a tween to that list and stepAll() moves it on once per call;
 * pausing or killing only changes flags, and the entry is removed after a pass. Ordinary steps
 * take a short way through step(), while goTo() handles starts, loop changes, ends and lost
 * targets.
 */
#include "engine/tween/Tween.h"

#include <cmath>
#include <unordered_set>
#include <utility>

#include "engine/object/Finite.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

/// It doesn't hold them.
std::unordered_set<Tween*>& allTweens() {
    // Never deleted, so a tween that is destroyed while the program ends can still take itself
    // out.
    static auto* tweens = new std::unordered_set<Tween*>;
    return *tweens;
}

/// The first three cache lines of an object hold what a step needs.
[[gnu::always_inline]] inline void prefetch(const Object* object) {
    if (!object) return;
    for (int offset : {0, 64, 128}) __builtin_prefetch(reinterpret_cast<const char*>(object) + offset);
}

}  // namespace

Tween::Tween(const Ref<Component>& target, float duration)
    : duration_(std::max(finite(duration, "duration"), 0.0f)), target_(target) {
    allTweens().insert(this);
}

Tween::~Tween() { allTweens().erase(this); }

std::vector<Ref<Tween>>& Tween::stepped() {
    static auto* tweens = [] {
        Object::atEnd([] { stepped().clear(); });
        return new std::vector<Ref<Tween>>;
    }();
    return *tweens;
}

void Tween::run() {
    if (killed_ || nested_) return;
    playing_ = true;
    // A tween that was paused and played again before the next pass is still in the list; a second
    // entry would step it twice a frame.
    if (!std::exchange(listed_, true)) stepped().emplace_back(this);
}

void Tween::play() {
    if (backwards_ ? time_ == 0 : complete_)
        restart();
    else
        run();
}

void Tween::playForward() {
    backwards_ = false;
    if (!complete_) run();
}

void Tween::playBackwards() {
    backwards_ = true;
    if (time_ > 0)
        run();
    else
        pause();
}

void Tween::restart() {
    if (nested_) return;
    backwards_ = false;
    // This also clears `complete_` and goes back to the first loop, so `onComplete` can be called
    // again at the next end.
    goTo(-1);
    run();
}

// The entry in stepped() stays for now, so a callback can kill tweens without shifting the list
// under the loop in stepAll().
void Tween::kill() {
    killed_ = true;
    playing_ = false;
    onComplete = nullptr;
}

bool Tween::isAnyPlaying() {
    return std::ranges::any_of(stepped(), [](const Ref<Tween>& one) { return one->playing_; });
}

void Tween::killAll() {
    for (Tween* one : allTweens()) one->kill();
}

/// Those that a callback starts wait for the next frame.
void Tween::stepAll() {
    std::vector<Ref<Tween>>& tweens = stepped();
    double seconds = Clock::delta();
    bool allPlayOn = true;
    for (std::size_t i = 0, count = tweens.size(); i < count; ++i) {
        // Refers to the tween and not to its entry, since a callback that starts others may make
        // the vector move its entries.
        Tween& one = *tweens[i].behind();
        // Thousands don't fit into the processor's cache: each is sent for some turns early, and then its target.
        if (i + 16 < count) {
            prefetch(tweens[i + 16].object());
            prefetch(tweens[i + 8].behind()->target_.object());
        }
        try {
            if (one.playing_) one.step(seconds);
        } catch (const std::exception&) {
            one.kill();  // or it would fail in every frame
            // The bare throw raises the caught exception again inside guard(), which is possible
            // as long as this catch block is active.
            World::guard("a tween", &one, [] { throw; });
        }
        allPlayOn &= one.playing_;
    }
    if (allPlayOn) return;
    std::erase_if(tweens, [](const Ref<Tween>& one) {
        // The flag has to follow the entry, or run() would never add the tween again.
        one->listed_ = one->playing_;
        return !one->listed_;
    });
}

inline void Tween::step(double seconds) {
    // With a duration of 2 in loop 1, a step from 3.0 to 3.1 is 1.1 into the loop.
    double time = time_ + (backwards_ ? -seconds : seconds), inLoop = time - loop_ * duration_;
    // Nearly every frame: it stays inside its loop.
    if (inLoop > 0 && inLoop < duration_ && !complete_ && !hasLostTarget()) [[likely]] {
        time_ = time;
        return show(eased(ease, static_cast<float>(inLoop) / duration_));
    }
    if (backwards_ && time <= 0) {
        playing_ = false;
        // Below 0 means the start even without a duration, where 0 could count as the end.
        time = -1;
    }
    goTo(time);
}

/// A time below 0 is its start, also for one without a duration.
void Tween::goTo(double time) {
    if (!killed_ && hasLostTarget()) kill();
    if (killed_) return;
    bool isAtEnd = !isEndless() && time >= length();
    time_ = isAtEnd ? length() : std::max(time, 0.0);
    // At the end it stays in the last loop, 2 of 3, where rounding down could already give the
    // next. Otherwise time 5 with a duration of 2 is loop 2, half way through.
    double loop = isAtEnd ? std::max(loops, 1) - 1 : duration_ > 0 ? std::floor(time_ / duration_) : 0;
    if (loop > std::exchange(loop_, loop)) beginLoop();
    bool wasComplete = std::exchange(complete_, isAtEnd);
    show(isAtEnd ? 1 : time_ > 0 ? eased(ease, static_cast<float>(time_ / duration_ - loop)) : 0);
    // Only the step that reaches the end goes on, so showing a complete tween again doesn't repeat
    // the callback.
    if (!complete_ || wasComplete) return;
    playing_ = false;
    if (onComplete) World::guard("onComplete", this, [this] { onComplete(); });
    // `complete_` is asked once more because the callback may have restarted the tween, which then
    // has to live on.
    if (autoKill && complete_ && !nested_) kill();
}

void Tween::describe(ClassOf<Tween>& it) {
    it.extends<Object>();
    it.operation("Play", &Tween::play);
    it.operation("PlayForward", &Tween::playForward);
    it.operation("PlayBackwards", &Tween::playBackwards);
    it.operation("Restart", &Tween::restart);
    it.operation("Pause", &Tween::pause);
    it.operation("Kill", &Tween::kill);
    it.property("isPlaying", &Tween::isPlaying);
    it.property("duration", &Tween::duration);
    it.property("ease", &Tween::ease);
    it.property("loops", &Tween::loops);
    it.property("autoKill", &Tween::autoKill);
    it.property("onComplete", &Tween::onComplete);
    it.function("IsAnyPlaying", &Tween::isAnyPlaying);
    it.function("KillAll", &Tween::killAll);
    it.holds(&Tween::target_);
}
DORVO_CLASS(Tween);

}  // namespace dorvo
