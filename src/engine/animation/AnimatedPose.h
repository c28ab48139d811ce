#pragma once
#include <vector>

#include "engine/animation/AnimatedField.h"

namespace dorvo {

class AnimationClip;

/// What several clips together make of an object. Each field that they move starts out from where it rests, one layer
/// after the other leads it on, and it goes back there when none moves it any more.
class AnimatedPose {
public:
    void begin();
    /// The shares that the clips of one layer have in it make 1.
    void add(const AnimationClip& clip, const SceneObject& object, float time, float share);
    /// Leads what these clips move so far from what the layers before have made of it.
    void endLayer(float weight);
    void show();

    // What rests where, for the copy of an object that is moving.
    std::vector<Value> rest() const;
    void setRest(const std::vector<Value>& rest);

private:
    struct Part {
        AnimatedField field;
        Value rest, now, wanted{};
        float share = 0;  // that the layer's clips have in what it wants
        bool isMoved = false;
    };
    Part& partOf(const AnimatedField& field);

    std::vector<Part> parts_;
    std::size_t next_ = 0;  // clips name their fields in much the same order each time
};

}  // namespace dorvo
