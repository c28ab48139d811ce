#pragma once
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/animation/AnimatedField.h"
#include "engine/animation/Curve.h"
#include "engine/assets/Asset.h"

namespace dorvo {

class SceneObject;

/// One field of one component that a clip moves between two values.
class AnimationTrack : public Object {
public:
    static void describe(ClassOf<AnimationTrack>& it);

    std::string path;       // below the animated object; empty: that itself
    std::string component;  // by class name
    std::string field;
    Value from, to;                      // numbers, vectors, rotations or colours
    Ref<Curve> curve = create<Curve>();  // how far it has come, by time
};

/// A moment at which a clip calls an operation by name, on each component of the animated object that has it.
class AnimationEvent : public Object {
public:
    static void describe(ClassOf<AnimationEvent>& it);

    float time = 0;
    std::string operation;
    std::optional<std::string> argument;
};

using TakeField = std::function<void(const AnimatedField& field, const Value& value)>;

/// A movement of an object and what is below it.
class AnimationClip : public Asset {
public:
    static void describe(ClassOf<AnimationClip>& it);
    AnimationClip() : Asset("") {}

    /// As long as its longest track, or until its last event.
    virtual float length() const;
    /// Hands over each field of an object that it moves, with its value at a time. What is missing is passed over.
    virtual void eachField(const SceneObject& object, float time, const TakeField& take) const;
    /// Puts an object where the clip is at a time. With a weight below 1 it is led only so far from where it is.
    void apply(const SceneObject& object, float time, float weight = 1) const;
    /// Makes the calls behind one time and up to another, both counted over all loops; `after` is below 0 at the start.
    void callEvents(SceneObject& object, double after, double upTo) const;

    bool loops = false;
    std::vector<Ref<AnimationTrack>> tracks;
    std::vector<Ref<AnimationEvent>> events;  // by time
};

}  // namespace dorvo
