#pragma once
#include <memory>

#include "engine/paths/Ground.h"

namespace dorvo {

/// One way over the ground, to a point or as near to it as can be. Its corners are found once and only ever passed, so
/// it always ends.
class Walk {
public:
    /// From a point that has no ground near it, it is over at once.
    Walk(std::shared_ptr<const Ground> ground, Vector3 from, Vector3 to);

    /// With `takesShortcuts` it leaves out a corner when it sees the one after.
    void advance(float length, bool takesShortcuts);
    /// At the height of the graph.
    Vector3 position() const { return place_.point; }
    bool isOver() const { return next_ == corners_.size(); }
    const Ground* ground() const { return ground_.get(); }

private:
    /// Answers the length that is left.
    float stride(float length);

    std::shared_ptr<const Ground> ground_;
    // The first is where it steps onto the ground: a joystick leads nearer to the walls than that reaches.
    std::vector<Ground::Place> corners_;
    std::size_t next_ = 0;
    Ground::Place place_;
};

}  // namespace dorvo
