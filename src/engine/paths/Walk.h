#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "engine/paths/Ground.h"

namespace dorvo {

/// One way over the ground, to a point or as near to it as can be. The ground finds it and its crowd walks it, in
/// strides that end at each corner: whoever is carried beyond one turns back to it, and may do so for ever.
class Walk {
public:
    /// From a point that has no ground near it, it is over at once.
    Walk(std::shared_ptr<Ground> ground, Vector3 from, Vector3 to);

    /// How far it gets in the next `advanceAll`. With `takesShortcuts` it leaves out a corner when it sees the next.
    void allow(float length, bool takesShortcuts);
    /// They are all on one ground.
    static void advanceAll(std::vector<Walk*> walks);

    /// At the height of the graph.
    Vector3 position() const { return position_; }
    bool isOver() const { return !member_; }
    const Ground* ground() const { return ground_.get(); }

private:
    bool stepOntoGround();
    void extendCorridor();
    /// False when it goes no farther for now.
    bool askForStride();
    void notePosition();

    std::shared_ptr<Ground> ground_;
    std::optional<Crowd::Member> member_;
    Vector3 position_, end_{0};
    std::optional<Vector3> entry_;  // while it is beside the ground: a joystick leads nearer to walls than that reaches
    std::vector<dtPolyRef> beyondCorridor_;
    float allowed_ = 0;
    bool takesShortcuts_ = false;
};

}  // namespace dorvo
