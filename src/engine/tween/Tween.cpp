#include "engine/tween/Tween.h"

#include <cmath>
#include <utility>

#include "engine/object/Finite.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

namespace dorvo {

Tween::Tween(float duration) : duration_(std::max(finite(duration, "duration"), 0.0f)) {}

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
    goTo(-1);
    run();
}

void Tween::kill() {
    killed_ = true;
    playing_ = false;
    onComplete = nullptr;
}

bool Tween::isAnyPlaying() {
    return std::ranges::any_of(stepped(), [](const Ref<Tween>& one) { return one->playing_; });
}

void Tween::killAll() {
    for (const Ref<Tween>& one : std::vector(stepped())) one->kill();
}

/// Those that a callback starts wait for the next frame. Those that are paused stay listed while somebody holds them,
/// so that `killAll` finds them.
void Tween::stepAll() {
    std::vector<Ref<Tween>>& tweens = stepped();
    double seconds = Clock::delta();
    for (std::size_t i = 0, count = tweens.size(); i < count; ++i) {
        Tween& one = *tweens[i];
        if (!one.playing_) continue;
        try {
            one.step(seconds);
        } catch (const std::exception&) {
            one.kill();  // or it would fail in every frame
            World::guard("a tween", &one, [] { throw; });
        }
    }
    std::erase_if(tweens, [](const Ref<Tween>& one) {
        one->listed_ = one->playing_ || (!one->killed_ && !one->nested_ && !one->complete_ && one->references() > 1);
        return !one->listed_;
    });
}

void Tween::step(double seconds) {
    double time = time_ + (backwards_ ? -seconds : seconds);
    if (backwards_ && time <= 0) {
        playing_ = false;
        time = -1;
    }
    goTo(time);
}

/// A time below 0 is its start, also for one without a duration.
void Tween::goTo(double time) {
    if (!killed_ && !hasTarget()) kill();
    if (killed_) return;
    bool isAtEnd = !isEndless() && time >= length();
    time_ = isAtEnd ? length() : std::max(time, 0.0);
    double loop = isAtEnd ? std::max(loops, 1) - 1 : duration_ > 0 ? std::floor(time_ / duration_) : 0;
    if (loop > std::exchange(loop_, loop)) beginLoop();
    bool wasComplete = std::exchange(complete_, isAtEnd);
    show(isAtEnd ? 1 : time_ > 0 ? eased(ease, static_cast<float>(time_ / duration_ - loop)) : 0);
    if (!complete_ || wasComplete) return;
    playing_ = false;
    if (onComplete) World::guard("onComplete", this, [this] { onComplete(); });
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
}
DORVO_CLASS(Tween);

}  // namespace dorvo
