/*
 * Plays named clips by the game clock: a state keeps when it was started, and its place in the
 * clip is worked out anew from that for each picture. The step first makes the calls left over
 * from states that ended unseen, then shows each state that is underway and calls the events
 * passed since the last step. The fields isUnderway, called and unheard tie play, stop, show and
 * step together, so a change to one of these methods concerns the others.
 */
#include "engine/animation/Animation.h"

#include <cmath>

#include "engine/scene/Running.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"

namespace dorvo {

bool AnimationState::isPlaying() const {
    // A looping clip with a length plays until it is stopped. One of length 0 is over as soon as
    // it starts, looping or not.
    if (!isUnderway || !clip) return false;
    float length = clip->length();
    return (clip->loops && length > 0) || static_cast<float>(Clock::time() - started) < length;
}

Ref<AnimationState> Animation::state(const std::string& name) const {
    for (const Ref<AnimationState>& one : states_)
        if (one->name == name) return one;
    return nullptr;
}

void Animation::addClip(const Ref<AnimationClip>& clip, const std::string& name) {
    Ref<AnimationState> added = state(name);
    // A known name keeps its state and its place in the list, so the clip that plays by default
    // stays the first.
    if (!added) states_.push_back(added = create<AnimationState>());
    added->name = name;
    added->clip = clip;
}

/// The last events of what is over don't wait until it is shown again.
void Animation::onDisabled() {
    Running<Animation>::remove(*this);
    for (const Ref<AnimationState>& one : states_) {
        one->unheard.reset();
        // With called at the end of the clip, the next step still shows the last picture but finds
        // no event behind it.
        if (one->clip && !one->isPlaying()) one->called = one->clip->length();
    }
}

void Animation::onEnabled() {
    Running<Animation>::add(*this);
    // The mark is set at the first enabling that plays, so enabling the object again doesn't start
    // the clip anew.
    if (playsOnCreate && !std::exchange(playedOnCreate_, true)) play();
}

bool Animation::play(const std::string& name) {
    Ref<AnimationState> wanted = !name.empty() ? state(name) : states_.empty() ? nullptr : states_.front();
    if (!wanted || !wanted->clip) return false;
    // Comes before the new start, for stop keeps in unheard what an ended run of this same state
    // still has to call, and called is reset below.
    stop();
    wanted->isUnderway = true;
    wanted->started = Clock::time();
    wanted->called = -1;
    show(*wanted);
    return true;
}

void Animation::stop(const std::string& name) {
    for (const Ref<AnimationState>& one : std::vector(states_)) {
        if (!name.empty() && one->name != name) continue;
        if (one->isUnderway && !one->isPlaying()) {  // it has come to its end unseen
            show(*one);
            // If a clip of 1 second was called up to 0.9 and is stopped at 1.05, the next step
            // calls what lies behind 0.9 up to 1.
            one->unheard = one->called;
        }
        one->isUnderway = false;
    }
}

bool Animation::isPlaying(const std::string& name) const {
    for (const Ref<AnimationState>& one : states_)
        if (one->isPlaying() && (name.empty() || one->name == name)) return true;
    return false;
}

void Animation::step() {
    // The calls below can add or replace states, so the loops go over a copy.
    const std::vector<Ref<AnimationState>> states = states_;
    for (const Ref<AnimationState>& one : states)
        if (std::optional<double> after = std::exchange(one->unheard, {}); after && one->clip && !isDestroyed())
            one->clip->callEvents(sceneObject(), *after, one->clip->length());
    for (const Ref<AnimationState>& one : states) {
        if (!one->isUnderway || !one->clip || isDestroyed()) continue;
        show(*one);
        // After its last picture a clip counts up to its length, so that an event at the very end
        // is called too.
        double time = one->isUnderway ? Clock::time() - one->started : one->clip->length();
        // Moved on before the calls are made: if one of them plays this state again, the -1 it
        // sets there stays.
        one->clip->callEvents(sceneObject(), std::exchange(one->called, time), time);
    }
}

void Animation::show(AnimationState& state) {
    if (!state.isUnderway || !state.clip || isDestroyed()) return;
    state.isUnderway = state.isPlaying();
    double time = Clock::time() - state.started;
    // 5 seconds into a loop of 2 this shows second 1. The length is above 0 here, or isPlaying
    // would have ended the loop.
    if (state.isUnderway && state.clip->loops) time = std::fmod(time, state.clip->length());
    state.clip->apply(sceneObject(), static_cast<float>(time));
}

void AnimationState::describe(ClassOf<AnimationState>& it) {
    it.extends<Object>();
    it.field("name", &AnimationState::name);
    it.field("clip", &AnimationState::clip);
}

void Animation::describe(ClassOf<Animation>& it) {
    it.extends<Component>();
    it.field(
        "states", +[](Animation& self) { return self.states_; },
        +[](Animation& self, std::vector<Ref<AnimationState>> states) {
            self.states_.clear();  // each has its own, also in a copy
            // Where names repeat, one state remains, with the last of their clips.
            for (const Ref<AnimationState>& one : states) self.addClip(one->clip, one->name);
        });
    it.field("playAutomatically", &Animation::playsOnCreate);
    it.property("isPlaying", +[](Animation& self) { return self.isPlaying(); });
    it.operation(
        "Play", +[](Animation& self, std::optional<std::string> name) { return self.play(name.value_or("")); });
    it.operation("Stop", +[](Animation& self, std::optional<std::string> name) { self.stop(name.value_or("")); });
    it.operation("IsPlaying", &Animation::isPlaying);
    it.operation("AddClip", &Animation::addClip);
    it.operation("GetState", &Animation::state);
}
DORVO_CLASS(AnimationState);
DORVO_CLASS(Animation);

}  // namespace dorvo
