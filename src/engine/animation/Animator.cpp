/*
 * Runs layers of named states and mixes their clips into one pose. Each layer has a list of what
 * plays, oldest first: crossFade adds to its end, stepLayer moves times and fades on and drops
 * what is hidden, and show turns the list into shares for the pose. A step follows transitions,
 * advances each layer, shows the pose and calls events, in that order. The plans with the states
 * can be shared between animators, while weights, times and fades belong to one.
 */
#include "engine/animation/Animator.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <utility>

#include "engine/animation/AnimationClip.h"
#include "engine/log/Log.h"
#include "engine/object/Finite.h"
#include "engine/scene/Running.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Clock.h"

namespace dorvo {

std::vector<Ref<AnimatorLayer>> Animator::layers() const {
    std::vector<Ref<AnimatorLayer>> plans;
    for (const Layer& layer : layers_) plans.push_back(layer.plan);
    return plans;
}

void Animator::setLayers(const std::vector<Ref<AnimatorLayer>>& layers) {
    layers_.clear();
    // The plan's weight is copied, so setLayerWeight later changes this animator and not the
    // others that share the plan.
    for (const Ref<AnimatorLayer>& plan : layers) layers_.push_back({plan, plan->weight});
    playDefault();
}

Ref<AnimatorState> Animator::addState(const std::string& name, const Ref<AnimationClip>& clip, std::int32_t layer) {
    // A number equal to the count makes the next layer; one beyond it, or below 0, throws.
    if (layer == layerCount()) layers_.push_back({create<AnimatorLayer>()});
    if (!has(layer)) throw ArgumentError("the animator has no layer " + std::to_string(layer));
    Ref<AnimatorState> state = create<AnimatorState>();
    state->name = name;
    state->clip = clip;
    // Other animators may share the layer as it was.
    Ref<AnimatorLayer> shared = std::exchange(layers_[layer].plan, create<AnimatorLayer>()), own = layers_[layer].plan;
    own->name = shared->name;
    own->weight = shared->weight;
    // The new state takes the place of its namesake, so the order stays, and with it which state
    // is the default. Without a namesake it goes to the end.
    for (const Ref<AnimatorState>& one : shared->states) own->states.push_back(one->name == name ? state : one);
    if (std::ranges::count(own->states, state) == 0) own->states.push_back(state);
    // A layer that already plays goes on with what it has, even when that is the state just
    // replaced.
    if (layers_[layer].playing.empty()) layers_[layer].playing = {{state}};
    return state;
}

Ref<AnimatorController> Animator::controller() const {
    Ref<AnimatorController> controller = create<AnimatorController>();
    // The list is new but the layers in it are shared. A later addState here gives this animator a
    // layer of its own and leaves the controller's as it was.
    controller->layers = layers();
    return controller;
}

void Animator::setController(const Ref<AnimatorController>& controller) {
    setLayers(controller ? controller->layers : std::vector<Ref<AnimatorLayer>>());
}

std::vector<Ref<AnimationClip>> AnimatorController::clips() const {
    std::vector<Ref<AnimationClip>> all;
    // In the order in which they first appear; states without a clip are passed over.
    for (const Ref<AnimatorLayer>& layer : layers)
        for (const Ref<AnimatorState>& state : layer->states)
            if (state->clip && std::ranges::count(all, state->clip) == 0) all.push_back(state->clip);
    return all;
}

std::int32_t Animator::layerIndex(const std::string& name) const {
    for (std::int32_t index = 0; index < layerCount(); ++index)
        if (layers_[index].plan->name == name) return index;
    return -1;
}

float Animator::layerWeight(std::int32_t layer) const { return has(layer) ? layers_[layer].weight : 0; }

void Animator::setLayerWeight(std::int32_t layer, float weight) {
    // The first layer keeps the weight set here too, but weightOf counts it as 1 all the same.
    if (has(layer)) layers_[layer].weight = std::clamp(finite(weight, "weight"), 0.0f, 1.0f);
}

// With anyLayer the first layer that knows the name takes it, and the others go on as they are.
// Without a fade time the new state replaces all that plays; otherwise it goes to the end, and a
// newest one that hasn't begun to fade in is dropped for it. A state that plays alone is kept even
// then, because it carries the whole pose under the fade.
bool Animator::crossFade(const std::string& state, float seconds, std::int32_t layer) {
    finite(seconds, "the time");
    for (std::int32_t index = 0; index < layerCount(); ++index) {
        Layer& one = layers_[index];
        for (const Ref<AnimatorState>& known : one.plan->states) {
            if ((layer != anyLayer && layer != index) || known->name != state) continue;
            // What hasn't shown yet never will.
            if (seconds <= 0)
                one.playing.clear();
            else if (one.playing.size() > 1 && one.playing.back().faded == 0)
                one.playing.pop_back();
            one.playing.push_back({known, seconds});
            return true;
        }
    }
    return false;
}

void Animator::playDefault() {
    for (std::int32_t index = 0; index < layerCount(); ++index)
        if (!layers_[index].plan->states.empty()) play(layers_[index].plan->states.front()->name, index);
}

std::string Animator::currentState(std::int32_t layer) const {
    return has(layer) && !layers_[layer].playing.empty() ? layers_[layer].playing.back().state->name : "";
}

float Animator::number(const std::string& name) const {
    auto found = parameters_.find(name);
    return found == parameters_.end() ? 0 : found->second;
}

void Animator::onEnabled() { Running<Animator>::add(*this); }
void Animator::onDisabled() { Running<Animator>::remove(*this); }

void Animator::step() {
    // A negative speed counts as 0, so time never runs backwards.
    float seconds = std::max(speed, 0.0f) * static_cast<float>(Clock::delta());
    for (std::int32_t index = 0; index < layerCount(); ++index) {
        followTransitions(index);
        stepLayer(layers_[index], seconds);
    }
    show();
    // Last, for what they call may change the layers.
    for (std::int32_t index = 0; index < layerCount() && !isDestroyed(); ++index) callEvents(index);
}

void Animator::followTransitions(std::int32_t index) {
    if (layers_[index].playing.empty()) return;
    // A copy, for crossFade changes the list and would leave a reference into it dangling. It also
    // keeps the state, whose transitions are being gone through.
    Playing now = layers_[index].playing.back();
    // The time isn't wrapped for loops, so a looping clip is at its end once its first round is
    // over. A state without a clip is at its end after its first step.
    bool isAtEnd = now.time >= (now.state->clip ? now.state->clip->length() : 0);
    for (const Ref<AnimatorTransition>& way : now.state->transitions) {
        // The first way that is due wins; if its target isn't in this layer, the next is tried. A
        // layer takes one at most in a step.
        bool isDue = way->flag.empty() ? isAtEnd : flag(way->flag) == way->value;
        if (isDue && crossFade(way->to, way->seconds, index)) return;
    }
}

void Animator::stepLayer(Layer& layer, float seconds) {
    for (Playing& one : layer.playing) {
        // The first step brings the time from -1 to 0 and leaves the fade alone, so the clip's
        // first picture isn't skipped. After that the fade goes by the animator's speed, without
        // the state's own.
        if (one.time >= 0) one.faded += seconds;
        one.time = one.time < 0 ? 0 : one.time + seconds * std::max(one.state->speed, 0.0f);
    }
    // What has faded in hides those before it.
    auto last = std::ranges::find_if(layer.playing.rbegin(), layer.playing.rend(),
                                     [](const Playing& one) { return one.faded >= one.fadeSeconds; });
    // The reverse iterator's base lies one behind the state it means, hence the prev, which keeps
    // that state. Of three with the middle one faded in, the first goes.
    if (last != layer.playing.rend()) layer.playing.erase(layer.playing.begin(), std::prev(last.base()));
}

void Animator::showWhatHasBegun() {
    // The time stays below 0 here, so the next step still counts as the first.
    auto hasBegun = [](const Layer& one) { return !one.playing.empty() && one.playing.back().time < 0; };
    if (std::ranges::any_of(layers_, hasBegun)) show();
}

void Animator::show() {
    pose_.begin();
    for (std::int32_t index = 0; index < layerCount(); ++index) {
        // A layer left out moves nothing, so fields that it alone has moved go back to their rest.
        if (weightOf(index) == 0) continue;
        float left = 1;  // for those over which the later ones fade in
        const std::vector<Playing>& playing = layers_[index].playing;
        for (auto one = playing.rbegin(); one != playing.rend() && left > 0; ++one) {
            bool isFirst = std::next(one) == playing.rend();
            // From the newest back, each takes its faded part of what is left, and the oldest
            // takes the remainder, so the shares make 1. If the newest is at 0.25 and the one
            // before at 0.5, they get 0.25 and 0.375, and the oldest 0.375. A state without a fade
            // time is the oldest in its list, so nothing is divided by 0.
            float share = isFirst ? left : left * one->faded / one->fadeSeconds;
            left -= share;
            const Ref<AnimationClip>& clip = one->state->clip;
            // A state without a clip has used up its share by now. The pose is led that much less,
            // and what the layers before have made shows through.
            if (!clip || share <= 0) continue;
            double length = clip->length();
            // A loop wraps round, while any other clip holds its last picture. The state's own
            // time runs on in both cases, which callEvents relies on to count loops.
            double time = clip->loops && length > 0 ? std::fmod(one->time, length) : std::min(one->time, length);
            pose_.add(*clip, sceneObject(), static_cast<float>(std::max(time, 0.0)), share);
        }
        pose_.endLayer(weightOf(index));
    }
    pose_.show();
}

void Animator::callEvents(std::int32_t index) {
    if (layers_[index].playing.empty()) return;
    // During a cross-fade the events of the newest state are called, and those of the ones fading
    // out are not.
    Playing& now = layers_[index].playing.back();
    // All that is needed is taken out before the calls, since they may change the list that now
    // refers into.
    double after = std::exchange(now.called, now.time), upTo = now.time;
    Ref<AnimationClip> clip = now.state->clip;
    // What was passed at weight 0 isn't made up for when the layer gets weight again, because
    // called has moved on already.
    if (clip && weightOf(index) > 0) clip->callEvents(sceneObject(), after, upTo);
}

void AnimatorTransition::describe(ClassOf<AnimatorTransition>& it) {
    it.extends<Object>();
    it.field("to", &AnimatorTransition::to);
    it.field("flag", &AnimatorTransition::flag);
    it.field("value", &AnimatorTransition::value);
    it.field("seconds", &AnimatorTransition::seconds);
}
DORVO_CLASS(AnimatorTransition);

void AnimatorState::describe(ClassOf<AnimatorState>& it) {
    it.extends<Object>();
    it.field("name", &AnimatorState::name);
    it.field("clip", &AnimatorState::clip);
    it.field("speed", &AnimatorState::speed);
    it.field("transitions", &AnimatorState::transitions);
}
DORVO_CLASS(AnimatorState);

void AnimatorLayer::describe(ClassOf<AnimatorLayer>& it) {
    it.extends<Object>();
    it.field("name", &AnimatorLayer::name);
    it.field("weight", &AnimatorLayer::weight);
    it.field("states", &AnimatorLayer::states);
}
DORVO_CLASS(AnimatorLayer);

void AnimatorController::describe(ClassOf<AnimatorController>& it) {
    it.extends<Object>();
    it.field("layers", &AnimatorController::layers);
    it.property("clips", &AnimatorController::clips);
}
DORVO_CLASS(AnimatorController);

/// The names of the states stand in the model's file, where the author of a script can't read them.
static bool warnOfUnknown(const Animator& animator, const std::string& state) {
    std::string known;
    // Names the states of all layers, so the wanted one can be among them when the call asked for
    // a layer that hasn't got it.
    for (const Ref<AnimatorLayer>& layer : animator.layers())
        for (const Ref<AnimatorState>& one : layer->states) known += (known.empty() ? "" : ", ") + one->name;
    log::warning(animator.sceneObject().name() + " can't play '" + state + "'; its states: " + known);
    return false;
}

void Animator::describe(ClassOf<Animator>& it) {
    it.extends<Component>();
    it.field("layers", &Animator::layers, &Animator::setLayers);
    it.field("speed", &Animator::speed);
    // A copy that is made in mid-movement knows by it how the original rests.
    it.field(
        "restPose", +[](Animator& self) { return self.pose_.rest(); },
        +[](Animator& self, const std::vector<Value>& rest) { self.pose_.setRest(rest); });
    it.property("controller", &Animator::controller, &Animator::setController);
    it.property("layerCount", &Animator::layerCount);
    it.property("clips", &Animator::clips);
    it.operation(
        "Play", +[](Animator& self, const std::string& state, std::optional<std::int32_t> layer) {
            // The warning gives back false, so the script gets the same answer as from play
            // itself. Without a layer number all layers are searched.
            return self.play(state, layer.value_or(anyLayer)) || warnOfUnknown(self, state);
        });
    it.operation(
        "CrossFade", +[](Animator& self, const std::string& state, float seconds, std::optional<std::int32_t> layer) {
            return self.crossFade(state, seconds, layer.value_or(anyLayer)) || warnOfUnknown(self, state);
        });
    it.operation("PlayDefault", &Animator::playDefault);
    it.operation("GetCurrentStateName", &Animator::currentState);
    it.operation("GetLayerIndex", &Animator::layerIndex);
    it.operation("GetLayerWeight", &Animator::layerWeight);
    it.operation("SetLayerWeight", &Animator::setLayerWeight);
    it.operation("GetBool", &Animator::flag);
    it.operation("SetBool", &Animator::setFlag);
    it.operation("GetFloat", &Animator::number);
    it.operation("SetFloat", &Animator::setNumber);
    it.holds(&Animator::layers_);
}
DORVO_CLASS(Animator);

}  // namespace dorvo
