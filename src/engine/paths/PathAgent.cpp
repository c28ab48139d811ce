/*
 * Moves path agents once a frame in passes over all of them: each gets its walk and the length it
 * may go, the walks advance together, objects are put on their floors and turned, and arrivals are
 * told last. A walk lives from the first frame that needs it until arrival, a new destination,
 * another ground or a move from outside. The last is noticed by comparing the object's position
 * with `leftAt_`. Floors come from a list of colliders that all agents share, and it serves for
 * sight as well as for standing.
 */
#include "engine/paths/PathAgent.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>
#include <glm/trigonometric.hpp>

#include "engine/paths/FunnelModifier.h"
#include "engine/paths/PathGraph.h"
#include "engine/paths/Walk.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Running.h"
#include "engine/scene/World.h"
#include "engine/time/Clock.h"

namespace dorvo {
namespace {

constexpr float highestStep = 0.5f;

/// Something to stand on, with the rectangle that it covers on the map.
struct Floor {
    const Collider* collider;
    std::int32_t layer;
    Rect covers;
};

/// Gathered once a frame for all agents, each of which then casts its ray at a few only.
const std::vector<Floor>& floors() {
    static std::vector<Floor> all;
    static std::pair<std::int64_t, std::uint32_t> asOf;
    std::pair now(Clock::frame(), World::changes());
    // The exchange stores the new key while the old one is compared, so the list is gathered again
    // only when the frame or the count of changes differs.
    if (std::exchange(asOf, now) == now) return all;
    all.clear();
    for (const Collider* collider : Running<Collider>::all()) {
        // Colliders with an agent above them are left out, so agents neither stand on each other
        // nor block each other's sight.
        if (collider->isTrigger || collider->isDying() || collider->sceneObject().getAbove<PathAgent>()) continue;
        Shape shape = collider->shape();
        Vector2 middle(shape.center.x, shape.center.z);
        // A little wider than the shape, so that rounding at the rim loses no floor. A centre at x
        // = 3 and a farthest point at 5 give a half of 2.01, thus 0.99 to 5.01.
        Vector2 half = Vector2(shape.farthest({1, 0, 0}).x, shape.farthest({0, 0, 1}).z) - middle + 0.01f;
        Rect covers{middle.x - half.x, middle.y - half.y, half.x * 2, half.y * 2};
        // Kept within 0 to 31, since floorUnder() shifts a 32-bit mask by it.
        all.push_back({collider, collider->sceneObject().layer() & 31, covers});
    }
    return all;
}

/// What is lower than a step isn't in the way.
bool isClearWay(Vector3 from, Vector3 to) {
    // Straight up or down nothing is tested. This also keeps a way of no length from being
    // normalized.
    if (std::hypot(to.x - from.x, to.z - from.z) < 1e-4f) return true;
    Ray ray{from + Vector3(0, highestStep, 0), glm::normalize(to - from)};
    return std::ranges::none_of(floors(), [&](const Floor& floor) {
        std::optional<Collider::Hit> hit = floor.collider->cast(ray);
        return hit && hit->distance < glm::distance(from, to);
    });
}

}  // namespace

PathAgent::PathAgent() = default;
PathAgent::~PathAgent() = default;

void PathAgent::onEnabled() { Running<PathAgent>::add(*this); }

void PathAgent::onDisabled() {
    Running<PathAgent>::remove(*this);
    walk_ = nullptr;  // it would keep the ground of a scene that has gone
}

void PathAgent::setDestination(Vector3 point) {
    destination_ = isFinite(point) ? point : nowhere;
    hasArrived_ = false;
    // Taken before the walk goes. A slow agent that gets a new destination every frame would
    // otherwise never gather enough to pass a corner. Without a walk, the earlier savings stay.
    if (walk_) savedUp_ = walk_->savedUp();
    walk_ = nullptr;
}

void PathAgent::stepAll() {
    auto seconds = static_cast<float>(Clock::delta());
    // A clock that stands still moves nobody, and the negated form catches a NaN too.
    if (Running<PathAgent>::all().empty() || !(seconds > 0)) return;
    std::vector<Ref<PathAgent>> agents = Running<PathAgent>::held();
    auto withEach = [&](const auto& step) {
        // Tested anew in each pass, because a handler called for one agent may end or stop another
        // that is still to come.
        for (const Ref<PathAgent>& agent : agents)
            if (agent && agent->isRunning() && agent->canMove)
                World::guard("walking", agent.behind(), [&] { step(*agent); });
    };
    std::shared_ptr<Ground> ground = PathGraph::current();
    std::vector<Walk*> walks;
    withEach([&](PathAgent& agent) {
        if (Walk* walk = agent.prepareWalk(ground, seconds)) walks.push_back(walk);
    });
    // They share the ground's crowd, which makes one stride for all that asked, so they can't be
    // advanced one after another.
    Walk::advanceAll(std::move(walks));
    withEach([&](PathAgent& agent) { agent.takePlace(seconds); });
    // A pass of its own, so a handler finds every agent already in its place for this frame.
    withEach([](PathAgent& agent) { agent.noticeArrival(); });
}

Walk* PathAgent::prepareWalk(const std::shared_ptr<Ground>& ground, float seconds) {
    if (hasArrived_ || destination_ == nowhere) return nullptr;
    Vector3 from = transform().position();
    // Comes before the test for a missing ground, so that a walk doesn't hold on to one that was
    // dropped.
    if (walk_ && (walk_->ground() != ground.get() || from != leftAt_)) walk_ = nullptr;
    if (!ground) return nullptr;
    if (!walk_) walk_ = std::make_unique<Walk>(ground, from, destination_, &isClearWay);
    FunnelModifier* funnel = sceneObject().get<FunnelModifier>();
    // Savings are spent once. At a speed of 3 and 0.02 seconds it may go 0.06, with 0.01 saved up
    // 0.07. A negative speed counts as 0.
    walk_->allow(std::exchange(savedUp_, 0) + std::max(maxSpeed, 0.0f) * seconds, funnel && funnel->isRunning());
    return walk_.get();
}

void PathAgent::takePlace(float seconds) {
    Vector3 from = transform().position();
    // One that stands still, unmoved and not falling, needs no ray.
    if (!walk_ && from == leftAt_ && fallSpeed_ == 0) return;
    Vector3 to = walk_ ? walk_->position() : from;
    // The ray starts a step above the higher of the old and new heights. Going from 2 to 1.4, the
    // climb is 0.6 + 0.5, so it starts at 2.5.
    if (std::optional<float> floor = floorUnder(to, std::max(from.y - to.y, 0.0f) + highestStep))
        to.y = fall(from.y, *floor, seconds);
    else
        fallSpeed_ = 0;
    transform().setPosition(to);
    // Read back rather than copied from `to`, because the comparison with it is exact and the
    // transform may round.
    leftAt_ = transform().position();
    turnAlong(to - from, seconds);
}

void PathAgent::noticeArrival() {
    if (!walk_ || !walk_->isOver()) return;
    // Both are set before the handler is called, so a destination that it sets isn't overwritten.
    walk_ = nullptr;
    hasArrived_ = true;
    OnTargetReached();
}

void PathAgent::turnAlong(Vector3 way, float seconds) {
    if (std::hypot(way.x, way.z) < 1e-4f) return;
    Vector3 angles = transform().eulerAngles();
    // The remainder picks the shorter way round: from 350 to 10 degrees the difference of -340
    // becomes 20.
    float turn = std::remainder(glm::degrees(std::atan2(way.x, way.z)) - angles.y, 360.0f);
    float most = std::max(rotationSpeed, 0.0f) * seconds;
    angles.y += std::clamp(turn, -most, most);
    transform().setEulerAngles(angles);
}

std::optional<float> PathAgent::floorUnder(Vector3 point, float climb) const {
    // Without a downward pull there is no floor, and takePlace() keeps the height of the walk.
    if (!(gravity.y < 0)) return std::nullopt;
    Ray down{point + Vector3(0, climb, 0), {0, -1, 0}};
    std::optional<float> highest;
    for (const Floor& floor : floors()) {
        if (!(groundMask >> floor.layer & 1) || !floor.covers.contains({point.x, point.z})) continue;
        if (std::optional<Collider::Hit> hit = floor.collider->cast(down))
            highest = std::max(highest, std::optional(down.at(hit->distance).y));
    }
    return highest;
}

/// Down a slope or a stair it keeps its feet on the floor.
float PathAgent::fall(float height, float floor, float seconds) {
    // Decided before gravity adds speed. From rest, a floor 0.3 below is reached at once. One that
    // is 1 below starts a fall: after 0.02 seconds at -9.81 the speed is about 0.196 and the drop
    // about 0.004.
    bool staysDown = fallSpeed_ == 0 && height - floor <= highestStep;
    fallSpeed_ -= gravity.y * seconds;
    height -= fallSpeed_ * seconds;
    if (height > floor && !staysDown) return height;
    fallSpeed_ = 0;
    return floor;
}

void PathAgent::describe(ClassOf<PathAgent>& it) {
    it.extends<Component>();
    it.field("canMove", &PathAgent::canMove);
    it.field("maxSpeed", &PathAgent::maxSpeed);
    it.field("rotationSpeed", &PathAgent::rotationSpeed);
    it.field("gravity", &PathAgent::gravity);
    it.field("groundMask", &PathAgent::groundMask);
    // Goes through the setter, so that a change also drops the walk.
    it.property("destination", &PathAgent::destination, &PathAgent::setDestination);
    it.property("hasArrived", &PathAgent::hasArrived);
    it.operation("OnTargetReached", &PathAgent::OnTargetReached);
    it.takeAnyNumber({"destination"});  // nowhere
}
DORVO_CLASS(PathAgent);

}  // namespace dorvo
