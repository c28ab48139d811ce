#pragma once
#include <map>
#include <vector>

#include "engine/animation/AnimatedPose.h"
#include "engine/object/ClassOf.h"
#include "engine/scene/Component.h"

namespace dorvo {

class AnimationClip;

/// Leads on to another state when a flag has a value or, without a flag, when the clip is at its end.
class AnimatorTransition : public Object {
public:
    static void describe(ClassOf<AnimatorTransition>& it);

    std::string to, flag;
    bool value = true;
    float seconds = 0;  // of the cross-fade
};

/// A clip under the name by which an animator plays it.
class AnimatorState : public Object {
public:
    static void describe(ClassOf<AnimatorState>& it);

    std::string name;
    Ref<AnimationClip> clip;  // none moves nothing
    float speed = 1;
    std::vector<Ref<AnimatorTransition>> transitions;
};

/// States of which one plays at a time; at first the first. Copies of a template share their layers.
class AnimatorLayer : public Object {
public:
    static void describe(ClassOf<AnimatorLayer>& it);

    std::string name;
    float weight = 1;  // at the start
    std::vector<Ref<AnimatorState>> states;
};

/// The layers of an animator as a thing of their own, which scripts hand from one model to another.
class AnimatorController : public Object {
public:
    static void describe(ClassOf<AnimatorController>& it);

    /// Each once.
    std::vector<Ref<AnimationClip>> clips() const;

    std::vector<Ref<AnimatorLayer>> layers;
};

/// Plays clips on its object in layers, each over those before it by its weight. The first layer always counts in full.
/// What no clip moves any more goes back to where it was before them. It goes by game time, holds still while it isn't
/// running, and calls the operations that the clips name.
class Animator : public Component {
public:
    static void describe(ClassOf<Animator>& it);
    static constexpr std::int32_t anyLayer = -1;

    std::vector<Ref<AnimatorLayer>> layers() const;
    /// Each begins with its first state.
    void setLayers(const std::vector<Ref<AnimatorLayer>>& layers);
    /// Into a layer that is there, or the next one, which is then made. It replaces a state of the same name.
    Ref<AnimatorState> addState(const std::string& name, const Ref<AnimationClip>& clip, std::int32_t layer = 0);
    /// With its layers as they are now.
    Ref<AnimatorController> controller() const;
    void setController(const Ref<AnimatorController>& controller);
    std::vector<Ref<AnimationClip>> clips() const { return controller()->clips(); }

    std::int32_t layerCount() const { return static_cast<std::int32_t>(layers_.size()); }
    /// -1 when there is none of that name.
    std::int32_t layerIndex(const std::string& name) const;
    // A layer that isn't there weighs 0 and stays so.
    float layerWeight(std::int32_t layer) const;
    void setLayerWeight(std::int32_t layer, float weight);

    /// From its start, which shows with this frame. False when there is no such state. A cross-fade goes on from the
    /// pose that shows, also from the middle of another.
    bool play(const std::string& state, std::int32_t layer = anyLayer) { return crossFade(state, 0, layer); }
    bool crossFade(const std::string& state, float seconds, std::int32_t layer = anyLayer);
    void playDefault();
    /// During a cross-fade the one it leads to. Empty for a layer that isn't there.
    std::string currentState(std::int32_t layer = 0) const;

    // Parameters. What nobody has set is false, or 0.
    bool flag(const std::string& name) const { return number(name) != 0; }
    void setFlag(const std::string& name, bool value) { setNumber(name, value ? 1.0f : 0.0f); }
    float number(const std::string& name) const;
    void setNumber(const std::string& name, float value) { parameters_[name] = value; }

    void onEnabled() override;
    void onDisabled() override;
    /// The frame loop calls it between the updates and the late updates.
    void step();
    /// And this before drawing: a state that has had no step yet shows its first picture, so that nothing flashes.
    void showWhatHasBegun();

    float speed = 1;

private:
    struct Playing {
        Ref<AnimatorState> state;
        float fadeSeconds = 0, faded = 0;
        double time = -1;    // below 0: its first frame is still to come
        double called = -1;  // up to when the events of its clip were called
    };
    struct Layer {
        Ref<AnimatorLayer> plan;
        float weight = 1;
        std::vector<Playing> playing{};  // each fades in over those before it
    };
    bool has(std::int32_t layer) const { return layer >= 0 && layer < layerCount(); }
    /// The first layer always counts in full.
    float weightOf(std::int32_t layer) const { return layer == 0 ? 1 : layers_[layer].weight; }
    void followTransitions(std::int32_t index);
    static void stepLayer(Layer& layer, float seconds);
    void show();
    void callEvents(std::int32_t index);

    std::vector<Layer> layers_;
    std::map<std::string, float> parameters_;
    AnimatedPose pose_;
};

}  // namespace dorvo
