#pragma once
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/paths/Ground.h"

namespace dorvo {

/// One way over the ground, to a point or as near to it as can be. The ground finds it and its crowd walks it, in
/// strides that end at each corner: whoever is carried beyond one turns back to it, and may do so for ever.
class Walk {
public:
    /// From a point with no clear way to a ground near it, it is over at once.
    Walk(std::shared_ptr<Ground> ground, Vector3 from, Vector3 to, Ground::IsClear isClear);

    /// How far it gets in the next `advanceAll`. With `takesShortcuts` it leaves out a corner when it sees the next.
    void allow(float length, bool takesShortcuts);
    /// What a slow one has left of that: it can't stop close before a corner, and waits until it gets there at once.
    float savedUp() const;
    /// They are all on one ground.
    static void advanceAll(std::vector<Walk*> walks);

    /// At the height of the graph.
    Vector3 position() const { return position_; }
    bool isOver() const { return !member_; }
    const Ground* ground() const { return ground_.get(); }

private:
    /// The last that was asked for.
    struct Stride {
        std::vector<dtPolyRef> corridor;  // as it was before
        Ground::Place corner;             // that it heads for
        Vector3 end{0};
    };

    bool stepOntoGround();
    void setCorridor(std::span<const dtPolyRef> way);
    void extendCorridor(std::span<const dtPolyRef> present);
    Ground::Corners cornersAhead();
    /// False when it goes no farther for now.
    bool askForStride();
    void endStride();
    void putAtEndOfStride();

    std::shared_ptr<Ground> ground_;
    std::optional<Crowd::Member> member_;
    Vector3 position_, end_{0};
    std::optional<Vector3> entry_;  // while it is beside the ground: a joystick leads nearer to walls than that reaches
    std::vector<dtPolyRef> beyondCorridor_;
    Stride stride_;
    std::optional<Vector3> passedCorner_;
    float allowed_ = 0;
    bool takesShortcuts_ = false;
};

}  // namespace dorvo
