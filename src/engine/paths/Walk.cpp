#include "engine/paths/Walk.h"

#include <recastnavigation/DetourCommon.h>
#include <recastnavigation/DetourCrowd.h>

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/type_ptr.hpp>

namespace dorvo {
namespace {

constexpr float worldsEnd = 1e5f;
constexpr int mostStrides = 256;      // in a frame
constexpr int longestCorridor = 200;  // of the crowd's 256 polygons; the others are room for its own changes
constexpr float shortestStride = 0.001f;
/// The crowd takes a corner for passed from 0.01 before it, and would turn into the wall there. No stride ends so near.
constexpr float beforeCorner = 0.015f;

float distanceOnMap(Vector3 a, Vector3 b) { return glm::length(Vector2(a.x - b.x, a.z - b.z)); }

}  // namespace

Walk::Walk(std::shared_ptr<Ground> ground, Vector3 from, Vector3 to) : ground_(std::move(ground)), position_(from) {
    std::optional<Ground::Place> start = ground_->placeAt(from);
    if (!start) return;
    Ground::Place end = ground_->nearestReachable(*start, glm::clamp(to, -worldsEnd, worldsEnd));
    entry_ = start->point;
    end_ = end.point;
    beyondCorridor_ = ground_->search(*start, end);
    beyondCorridor_.erase(beyondCorridor_.begin());

    dtCrowdAgent& agent = member_.emplace(ground_->crowd()).agent();
    dtVcopy(agent.npos, &start->point.x);
    agent.corridor.reset(start->polygon, agent.npos);
    extendCorridor();
}

/// The crowd is handed the way. Its own search is spread over frames, and it sets off on a guess meanwhile.
void Walk::extendCorridor() {
    dtCrowdAgent& agent = member_->agent();
    std::vector<dtPolyRef> way(agent.corridor.getPath(), agent.corridor.getPath() + agent.corridor.getPathCount());
    auto handed = beyondCorridor_.begin() + std::min(std::ssize(beyondCorridor_), longestCorridor - std::ssize(way));
    way.insert(way.end(), beyondCorridor_.begin(), handed);
    beyondCorridor_.erase(beyondCorridor_.begin(), handed);

    Vector3 target = beyondCorridor_.empty() ? end_ : ground_->nearestOn(way.back(), end_);
    agent.corridor.setCorridor(&target.x, way.data(), static_cast<int>(way.size()));
    agent.targetState = DT_CROWDAGENT_TARGET_VALID;
    agent.targetRef = way.back();
    dtVcopy(agent.targetPos, &target.x);
}

void Walk::allow(float length, bool takesShortcuts) {
    allowed_ = std::max(length, std::min(allowed_ + length, 2 * beforeCorner));  // a slow one saves up for a corner
    takesShortcuts_ = takesShortcuts;
}

void Walk::advanceAll(std::vector<Walk*> walks) {
    std::erase_if(walks, [](Walk* walk) { return walk->isOver() || !walk->stepOntoGround(); });
    for (int round = 0; round < mostStrides; ++round) {
        std::erase_if(walks, [](Walk* walk) { return !walk->askForStride(); });
        if (walks.empty()) return;
        walks.front()->ground_->crowd().step();
        for (Walk* walk : walks) walk->notePosition();
    }
}

bool Walk::stepOntoGround() {
    if (!entry_) return true;
    float way = distanceOnMap(position_, *entry_);
    if (way > allowed_) {
        position_ = glm::mix(position_, *entry_, std::exchange(allowed_, 0) / way);
        return false;
    }
    allowed_ -= way;
    position_ = *std::exchange(entry_, std::nullopt);
    return true;
}

bool Walk::askForStride() {
    if (allowed_ < shortestStride && distanceOnMap(position_, end_) >= beforeCorner) return false;
    dtPathCorridor& corridor = member_->agent().corridor;
    if (!beyondCorridor_.empty() && corridor.getPathCount() < longestCorridor / 2) extendCorridor();
    Ground::Corners corners = ground_->cornersAhead(corridor);
    if (corners.count == 0) {
        member_.reset();
        return false;
    }
    float way = distanceOnMap(position_, corners.points[0]);
    float length = std::min(allowed_, std::max(ground_->longestStride(), 2 * beforeCorner));
    length = length >= way ? way : std::min(length, way - beforeCorner);
    if (length < shortestStride) return false;
    allowed_ -= length;
    member_->stride(length, takesShortcuts_ && corners.count > 1 ? distanceOnMap(position_, corners.points[1]) : 0);
    return true;
}

/// On the very edge of the ground, where ways lead round corners, the crowd keeps the height that it had before.
void Walk::notePosition() {
    const dtCrowdAgent& agent = member_->agent();
    position_ = glm::make_vec3(agent.npos);
    position_.y = ground_->nearestOn(agent.corridor.getFirstPoly(), position_).y;
}

}  // namespace dorvo
