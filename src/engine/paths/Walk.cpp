#include "engine/paths/Walk.h"

#include <glm/common.hpp>
#include <glm/geometric.hpp>

namespace dorvo {
namespace {

constexpr float worldsEnd = 1e5f;

}  // namespace

Walk::Walk(std::shared_ptr<const Ground> ground, Vector3 from, Vector3 to)
    : ground_(std::move(ground)), place_{0, from} {
    if (std::optional<Ground::Place> start = ground_->placeAt(from))
        corners_ = ground_->corners(*start, ground_->nearestReachable(*start, glm::clamp(to, -worldsEnd, worldsEnd)));
}

void Walk::advance(float length, bool takesShortcuts) {
    while (!isOver() && length > 0) {
        while (takesShortcuts && next_ > 0 && next_ + 1 < corners_.size() && ground_->sees(place_, corners_[next_ + 1]))
            ++next_;
        length = stride(length);
    }
}

float Walk::stride(float length) {
    const Ground::Place& corner = corners_[next_];
    float way = glm::length(Vector2(corner.point.x - place_.point.x, corner.point.z - place_.point.z));
    if (way <= length) {
        place_ = corner;
        ++next_;
        return length - way;
    }
    Vector3 point = glm::mix(place_.point, corner.point, length / way);
    place_ = next_ > 0 ? ground_->moved(place_, point) : Ground::Place{0, point};
    return 0;
}

}  // namespace dorvo
