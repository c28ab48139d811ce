#pragma once
#include <string>
#include <vector>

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
    Value from, to;         // numbers, vectors, rotations or colours
    Ref<Curve> curve = create<Curve>();  // how far it has come, by time
};

/// A movement of an object and what is below it.
class AnimationClip : public Asset {
public:
    static void describe(ClassOf<AnimationClip>& it);
    AnimationClip() : Asset("") {}

    /// As long as its longest track.
    float length() const;
    /// Puts an object where the clip is at a time. What is missing there is passed over.
    void apply(const SceneObject& object, float time) const;

    bool loops = false;
    std::vector<Ref<AnimationTrack>> tracks;
};

}  // namespace dorvo
