#pragma once
#include "engine/animation/AnimationClip.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// A clip under the name by which an animation plays it.
class AnimationState : public Object {
public:
    static void describe(ClassOf<AnimationState>& it);

    std::string name;
    Ref<AnimationClip> clip;
    bool isUnderway = false;  // it was started, and its last picture isn't shown yet
    double started = 0;       // in game time
    double called = -1;       // up to when the events of its clip were called
    /// It was over, and stopped or begun again, before its last events were called: those behind this time.
    std::optional<double> unheard;

    /// It ends with the clock, whether or not its object is shown.
    bool isPlaying() const;
};

/// Plays clips on its object, by name. The first is the one that `Play` without a name means.
class Animation : public Component {
public:
    static void describe(ClassOf<Animation>& it);
    void onEnabled() override;
    void onDisabled() override;
    /// The frame loop calls it between the updates and the late updates.
    void step();

    const std::vector<Ref<AnimationState>>& states() const { return states_; }
    /// None when there is no such state.
    Ref<AnimationState> state(const std::string& name) const;
    void addClip(const Ref<AnimationClip>& clip, const std::string& name);

    /// From its beginning, which shows at once, in place of whatever plays. False when there is no such clip.
    bool play(const std::string& name = {});
    /// One, or all with an empty name. The object stays where it is.
    void stop(const std::string& name = {});
    bool isPlaying(const std::string& name = {}) const;

    bool playsOnCreate = true;

private:
    void show(AnimationState& state);

    std::vector<Ref<AnimationState>> states_;
    bool playedOnCreate_ = false;
};

}  // namespace dorvo
