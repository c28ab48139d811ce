#pragma once
#include <recastnavigation/DetourPathCorridor.h>

#include <memory>

#include "engine/paths/Ground.h"

namespace dorvo {

/// One way over the ground, from corner to corner, to a point or as near to it as can be.
class Walk {
public:
    /// From a point that has no ground near it, it is over at once.
    Walk(std::shared_ptr<Ground> ground, Vector3 from, Vector3 to);

    /// With `takesShortcuts` it leaves the polygons that the search has chosen wherever it sees farther.
    void advance(float length, bool takesShortcuts);
    /// At the height of the graph.
    Vector3 position() const { return position_; }
    bool isOver() const { return isOver_; }
    const Ground* ground() const { return ground_.get(); }

private:
    /// Each answers the length that is left.
    float stepOntoGround(float length);
    float stride(float length, bool takesShortcuts);
    Vector3 placeInCorridor() const;

    std::shared_ptr<Ground> ground_;
    dtPathCorridor corridor_;
    Vector3 position_;
    bool isOnGround_ = false, isOver_ = false;
};

}  // namespace dorvo
