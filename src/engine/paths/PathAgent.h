#pragma once
#include <limits>
#include <memory>
#include <optional>

#include "engine/scene/Component.h"

namespace dorvo {

class Ground;
class Walk;

/// Walks its object over the current `PathGraph` to a destination, or as near to it as there is a way, and turns it
/// where it goes. Without a graph it waits for one. Agents pass through each other, so each gets where it was sent.
/// One that somebody else moves looks for its way anew.
class PathAgent : public Component {
public:
    static void describe(ClassOf<PathAgent>& it);
    PathAgent();
    ~PathAgent() override;
    void onEnabled() override;
    void onDisabled() override;

    /// Moves all that run, then tells those that have arrived. The frame loop calls it, before the updates.
    static void stepAll();

    static constexpr Vector3 nowhere{std::numeric_limits<float>::infinity()};
    Vector3 destination() const { return destination_; }
    /// What isn't finite is `nowhere`.
    void setDestination(Vector3 point);
    bool hasArrived() const { return hasArrived_; }
    /// Once for each destination that it gets to.
    virtual void OnTargetReached() {}

    bool canMove = true;        // without it nothing moves it, not even gravity
    float maxSpeed = 1;         // units a second
    float rotationSpeed = 360;  // degrees a second
    /// Its downward part keeps it on the colliders of the layers in `groundMask`. Without one, or above none of them,
    /// it walks at the height of the graph.
    Vector3 gravity{0, -9.81f, 0};
    std::int32_t groundMask = -1;

private:
    /// Its walk, ready for this frame; none while it stands.
    Walk* prepareWalk(const std::shared_ptr<Ground>& ground, float seconds);
    void takePlace(float seconds);
    void noticeArrival();
    void turnAlong(Vector3 way, float seconds);
    std::optional<float> floorUnder(Vector3 point, float climb) const;
    float fall(float height, float floor, float seconds);

    Vector3 destination_ = nowhere;
    bool hasArrived_ = false;
    std::unique_ptr<Walk> walk_;
    float savedUp_ = 0;         // by the walk before, for a stride past a corner
    Vector3 leftAt_ = nowhere;  // where it put its object last
    float fallSpeed_ = 0;
};

}  // namespace dorvo
