#include "engine/paths/Walk.h"

#include <recastnavigation/DetourCommon.h>
#include <recastnavigation/DetourCrowd.h>

#include <algorithm>
#include <glm/common.hpp>
#include <glm/geometric.hpp>
#include <glm/gtc/type_ptr.hpp>
#include <iterator>
#include <utility>

namespace dorvo {
namespace {

constexpr float worldsEnd = 1e5f;
constexpr int mostStrides = 256;      // in a frame
constexpr int longestCorridor = 200;  // of the crowd's 256 polygons; the others are room for its own changes
constexpr float shortestStride = 0.001f;
constexpr float samePlace = 0.002f;
/// The crowd takes a corner for passed from 0.01 before it, and would turn into the wall there. No stride ends so near.
constexpr float beforeCorner = 0.015f;

float distanceOnMap(Vector3 a, Vector3 b) { return glm::length(Vector2(a.x - b.x, a.z - b.z)); }

std::span<const dtPolyRef> polygonsOf(const dtPathCorridor& corridor) {
    return {corridor.getPath(), static_cast<std::size_t>(corridor.getPathCount())};
}

}  // namespace

Walk::Walk(std::shared_ptr<Ground> ground, Vector3 from, Vector3 to, Ground::IsClear isClear)
    : ground_(std::move(ground)), position_(from) {
    std::optional<Ground::Place> start = ground_->entryFrom(from, isClear);
    if (!start) return;
    Ground::Place end = ground_->nearestReachable(*start, glm::clamp(to, -worldsEnd, worldsEnd));
    entry_ = start->point;
    end_ = end.point;
    beyondCorridor_ = ground_->search(*start, end);
    dtVcopy(member_.emplace(ground_->crowd()).agent().npos, &start->point.x);
    extendCorridor({});
}

/// The crowd is handed the way. Its own search is spread over frames, and it sets off on a guess meanwhile.
void Walk::setCorridor(std::span<const dtPolyRef> way) {
    dtCrowdAgent& agent = member_->agent();
    Vector3 target = beyondCorridor_.empty() ? end_ : ground_->nearestOn(way.back(), end_);
    agent.corridor.reset(way.front(), agent.npos);
    agent.corridor.setCorridor(&target.x, way.data(), static_cast<int>(way.size()));
    agent.targetState = DT_CROWDAGENT_TARGET_VALID;
    agent.targetRef = way.back();
    dtVcopy(agent.targetPos, &target.x);
}

void Walk::extendCorridor(std::span<const dtPolyRef> present) {
    std::vector<dtPolyRef> way(present.begin(), present.end());
    auto handed = beyondCorridor_.begin() + std::min(std::ssize(beyondCorridor_), longestCorridor - std::ssize(way));
    way.insert(way.end(), beyondCorridor_.begin(), handed);
    beyondCorridor_.erase(beyondCorridor_.begin(), handed);
    setCorridor(way);
    passedCorner_.reset();  // the corridor of the last stride is too short now to go back to
}

void Walk::allow(float length, bool takesShortcuts) {
    allowed_ = std::max(length, std::min(allowed_ + length, 2 * beforeCorner));  // a slow one saves up for a corner
    takesShortcuts_ = takesShortcuts;
}

float Walk::savedUp() const { return std::min(allowed_, 2 * beforeCorner); }

void Walk::advanceAll(std::vector<Walk*> walks) {
    std::erase_if(walks, [](Walk* walk) { return walk->isOver() || !walk->stepOntoGround(); });
    for (int round = 0; round < mostStrides; ++round) {
        std::erase_if(walks, [](Walk* walk) { return !walk->askForStride(); });
        if (walks.empty()) return;
        walks.front()->ground_->crowd().step();
        for (Walk* walk : walks) walk->endStride();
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

Ground::Corners Walk::cornersAhead() {
    dtPathCorridor& corridor = member_->agent().corridor;
    Ground::Corners corners = ground_->cornersAhead(corridor);
    // Along the edge between two polygons the crowd may take the one from which the way leads back to the corner.
    if (corners.count > 0 && passedCorner_ && distanceOnMap(corners.points[0], *passedCorner_) < samePlace) {
        putAtEndOfStride();
        corners = ground_->cornersAhead(corridor);
    }
    if (beyondCorridor_.empty() || corridor.getPathCount() >= longestCorridor / 2) return corners;
    extendCorridor(polygonsOf(corridor));
    return ground_->cornersAhead(corridor);
}

bool Walk::askForStride() {
    if (allowed_ < shortestStride && distanceOnMap(position_, end_) >= beforeCorner) return false;
    Ground::Corners corners = cornersAhead();
    if (corners.count == 0) {
        member_.reset();
        return false;
    }
    Vector3 corner = corners.points[0];
    float way = distanceOnMap(position_, corner);
    float length = std::min(allowed_, std::max(ground_->longestStride(), 2 * beforeCorner));
    length = length >= way ? way : std::min(length, way - beforeCorner);
    if (length < shortestStride) return false;

    allowed_ -= length;
    std::span<const dtPolyRef> polygons = polygonsOf(member_->agent().corridor);
    stride_.corridor.assign(polygons.begin(), polygons.end());
    stride_.corner = {corners.polygons[0], corner};
    stride_.end = length == way ? corner : glm::mix(position_, corner, length / way);
    member_->stride(length, takesShortcuts_ && corners.count > 1 ? distanceOnMap(position_, corners.points[1]) : 0);
    return true;
}

void Walk::endStride() {
    const dtCrowdAgent& agent = member_->agent();
    bool isAtCorner = stride_.end == stride_.corner.point;
    if (isAtCorner) passedCorner_ = stride_.end;
    // A point on an edge is now and then within neither polygon, and the crowd jumps to the nearest wall instead.
    if (isAtCorner || distanceOnMap(glm::make_vec3(agent.npos), stride_.end) > samePlace) putAtEndOfStride();
    position_ = glm::make_vec3(agent.npos);
    position_.y = ground_->nearestOn(agent.corridor.getFirstPoly(), position_).y;  // the crowd finds none on an edge
}

/// Of all polygons that touch that place, it is on the one that lies farthest along its way.
void Walk::putAtEndOfStride() {
    const std::vector<dtPolyRef>& way = stride_.corridor;
    auto last = std::min(std::ranges::find(way, stride_.corner.polygon), way.end() - 1);
    auto on = std::ranges::min_element(std::make_reverse_iterator(last + 1), way.rend(), {}, [&](dtPolyRef polygon) {
        return std::max(distanceOnMap(ground_->nearestOn(polygon, stride_.end), stride_.end), samePlace);
    });
    dtVcopy(member_->agent().npos, &stride_.end.x);
    setCorridor({on.base() - 1, way.end()});
}

}  // namespace dorvo
