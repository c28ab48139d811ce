#include "engine/paths/Walk.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace dorvo {
namespace {

constexpr int cornersAhead = 4;
constexpr float longestStride = 1;  // the corridor follows only over a few polygons at a time
constexpr int mostStrides = 256;    // in one advance
constexpr int spareRoom = 64;       // polygons, for shortcuts
constexpr float sight = 30;
constexpr float worldsEnd = 1e5f;

float distanceOnMap(Vector3 a, Vector3 b) { return glm::length(Vector2(a.x - b.x, a.z - b.z)); }

}  // namespace

Walk::Walk(std::shared_ptr<Ground> ground, Vector3 from, Vector3 to) : ground_(std::move(ground)), position_(from) {
    std::optional<Ground::Place> start = ground_->placeAt(from);
    isOver_ = !start;
    if (isOver_) return;
    Ground::Place end = ground_->nearestReachable(*start, glm::clamp(to, -worldsEnd, worldsEnd));
    std::vector<dtPolyRef> way = ground_->search(*start, end);
    if (!corridor_.init(static_cast<int>(way.size()) + spareRoom)) throw std::bad_alloc();
    corridor_.reset(start->polygon, &start->point.x);
    corridor_.setCorridor(&end.point.x, way.data(), static_cast<int>(way.size()));
}

void Walk::advance(float length, bool takesShortcuts) {
    if (!isOver_ && !isOnGround_) length = stepOntoGround(length);
    for (int i = 0; i < mostStrides && isOnGround_ && !isOver_ && length > 0; ++i)
        length = stride(length, takesShortcuts);
}

/// A joystick leads nearer to the walls than the graph reaches.
float Walk::stepOntoGround(float length) {
    float gap = distanceOnMap(position_, placeInCorridor());
    isOnGround_ = gap <= length;
    position_ = isOnGround_ ? placeInCorridor() : glm::mix(position_, placeInCorridor(), length / gap);
    return length - gap;
}

float Walk::stride(float length, bool takesShortcuts) {
    Vector3 corners[cornersAhead];
    unsigned char flags[cornersAhead];
    dtPolyRef polygons[cornersAhead];
    auto look = [&] {
        return corridor_.findCorners(&corners[0].x, flags, polygons, cornersAhead, ground_->query(), ground_->filter());
    };
    int count = look();
    if (count > 1 && takesShortcuts) {
        corridor_.optimizePathVisibility(&corners[1].x, sight, ground_->query(), ground_->filter());
        count = look();
    }
    isOver_ = count == 0;
    if (isOver_) return 0;

    float toCorner = distanceOnMap(position_, corners[0]), way = std::min({length, toCorner, longestStride});
    Vector3 next = glm::mix(position_, corners[0], way / toCorner);
    corridor_.movePosition(&next.x, ground_->query(), ground_->filter());
    position_ = placeInCorridor();
    return length - way;
}

Vector3 Walk::placeInCorridor() const {
    const float* place = corridor_.getPos();
    return {place[0], place[1], place[2]};
}

}  // namespace dorvo
