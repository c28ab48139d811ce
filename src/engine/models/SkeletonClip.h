#pragma once
#include "engine/animation/AnimationClip.h"

namespace dorvo {

/// The keys of one thing that a skeleton's clip moves. Plain data.
struct BoneChannel {
    using Moves = AnimatedField::Kind;
    enum class Between { step, linear, cubic };

    std::string path;  // below the animated object
    Moves moves = Moves::position;
    std::int32_t blendShape = 0;
    Between between = Between::linear;
    std::vector<float> times;  // one at least, rising
    /// One for each time; for a cubic curve three: the slope before, the value, the slope behind.
    std::vector<Vector4> values;

    /// Beyond its ends the end value holds.
    Vector4 at(float time) const;
};

/// A clip as 3D programs write it: keys for the places of bones, and for blend shapes.
class SkeletonClip : public AnimationClip {
public:
    static void describe(ClassOf<SkeletonClip>& it);

    float length() const override;
    void eachField(const SceneObject& object, float time, const TakeField& take) const override;

    std::vector<BoneChannel> channels;
};

}  // namespace dorvo
