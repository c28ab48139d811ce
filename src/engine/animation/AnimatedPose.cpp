/*
 * Mixes what several clips want of the same fields and writes the outcome to the components in one
 * go. A round is begin, then for each layer its calls of add and one endLayer, and at last show;
 * the parts carry values from call to call and from round to round. Until show the components keep
 * their old values, so a field that is new in a round can still be read for its rest.
 */
#include "engine/animation/AnimatedPose.h"

#include <utility>

#include "engine/animation/AnimationClip.h"
#include "engine/models/SkinnedMeshRenderer.h"

namespace dorvo {

void AnimatedPose::begin() {
    for (Part& part : parts_) {
        part.now = part.rest;
        part.share = 0;
        part.isMoved = false;
    }
}

AnimatedPose::Part& AnimatedPose::partOf(const AnimatedField& field) {
    // The search goes on behind the last hit and wraps round, so fields that come in the same
    // order as before are found at the first try.
    for (std::size_t tried = 0; tried < parts_.size(); ++tried) {
        Part& part = parts_[next_ < parts_.size() ? next_ : 0];
        next_ = &part - parts_.data() + 1;
        if (part.field.isSameAs(field)) return part;
    }
    const Value rest = field.get();
    return parts_.emplace_back(field, rest, rest);
}

void AnimatedPose::add(const AnimationClip& clip, const SceneObject& object, float time, float share) {
    clip.eachField(object, time, [this, share](const AnimatedField& field, const Value& value) {
        Part& part = partOf(field);
        part.share += share;
        // A running mean by share: after a first value with 0.25, a second with 0.75 draws it 0.75
        // / 1 of the way to itself.
        part.wanted = part.share > share ? between(part.wanted, value, share / part.share, value) : value;
        part.isMoved = true;
    });
}

void AnimatedPose::endLayer(float weight) {
    for (Part& part : parts_) {
        // A share of 0.5 in a layer of weight 0.5 leads a quarter of the way. The share is cleared
        // for the next layer.
        const float taken = std::exchange(part.share, 0.0f) * weight;
        if (taken > 0) part.now = taken < 1 ? between(part.now, part.wanted, taken, part.rest) : part.wanted;
    }
}

void AnimatedPose::show() {
    std::erase_if(parts_, [](const Part& part) { return !part.field.component; });
    // What nothing moved since begin is set to its rest here once more and then dropped; if a clip
    // moves it again, its rest is read afresh.
    for (const Part& part : parts_) part.field.set(part.now);
    std::erase_if(parts_, [](const Part& part) { return !part.isMoved; });
}

/// Three values for each field: its component, its name or the number of its blend shape, and how it rests.
std::vector<Value> AnimatedPose::rest() const {
    std::vector<Value> rest;
    for (const Part& part : parts_) {
        const AnimatedField& field = part.field;
        const bool isShape = field.kind == AnimatedField::Kind::blendShape;
        rest.insert(rest.end(), {field.component, isShape ? Value(field.blendShape) : Value(field.name()), part.rest});
    }
    return rest;
}

void AnimatedPose::setRest(const std::vector<Value>& rest) {
    parts_.clear();
    // Goes by the threes that rest() writes; an incomplete three at the end is left out.
    for (std::size_t i = 0; i + 2 < rest.size(); i += 3) {
        const Ref<Component> component = rest[i].as<Component>();
        std::optional<AnimatedField> field;
        if (component && rest[i + 1].isText()) field = AnimatedField::find(component, rest[i + 1].text());
        if (rest[i].as<SkinnedMeshRenderer>() && rest[i + 1].isNumber())
            field = {component, AnimatedField::Kind::blendShape, rest[i + 1].int32()};
        if (field) parts_.emplace_back(*field, rest[i + 2], rest[i + 2]);
    }
}

}  // namespace dorvo
