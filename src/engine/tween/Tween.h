#pragma once
#include <algorithm>
#include <vector>

#include "engine/object/ClassOf.h"
#include "engine/scene/Component.h"
#include "engine/tween/Ease.h"

namespace dorvo {

/// Something that changes over game time, and can be played, paused and wound back. A new one is paused. While it
/// plays, the engine holds it and steps it after the updates. One whose target is destroyed is killed without a word.
class Tween : public Object {
public:
    static void describe(ClassOf<Tween>& it);
    ~Tween() override;

    /// Goes on in its direction. One that has come to its end begins again.
    void play();
    void playForward();
    void playBackwards();
    void restart();
    void pause() { playing_ = false; }
    /// Ends it for good, without completing. The target stays as it is; only one that is shaken is put back.
    virtual void kill();
    bool isPlaying() const { return playing_; }
    bool isKilled() const { return killed_; }

    /// Of one loop.
    float duration() const { return duration_; }

    static bool isAnyPlaying();
    /// Also those that are paused, complete or were never played.
    static void killAll();
    /// Once a frame.
    static void stepAll();

    Callback<void()> onComplete;
    Ease ease = Ease::outQuad;
    std::int32_t loops = 1;  // below 0: for ever; once, when it is in a sequence
    bool autoKill = true;    // when it has completed

protected:
    /// A sequence has no target.
    Tween(const Ref<Component>& target, float duration);
    bool hasLostTarget() const { return target_.object() && (!target_ || target_->isDying()); }
    /// Alive whenever `show` is called.
    template <class C>
    C& target() const {
        return static_cast<C&>(*target_.behind());
    }
    /// Shows an eased part of one loop.
    virtual void show(float part) = 0;
    /// Another loop begins.
    virtual void beginLoop() {}

    float duration_;

private:
    friend class TweenSequence;
    static std::vector<Ref<Tween>>& stepped();
    void run();
    void step(double seconds);
    double length() const { return static_cast<double>(duration_) * std::max(loops, 1); }
    bool isEndless() const { return loops < 0 && !nested_ && duration_ > 0; }
    /// Shows a moment of all its loops, and completes at the last.
    void goTo(double time);

    // What each frame reads lies together, with the values of the subclass right behind it.
    bool playing_ = false, backwards_ = false, complete_ = false, killed_ = false;
    bool listed_ = false;  // among those that are stepped
    bool nested_ = false;  // a sequence plays it
    double time_ = 0;
    double loop_ = 0;
    Ref<Component> target_;
};

}  // namespace dorvo
