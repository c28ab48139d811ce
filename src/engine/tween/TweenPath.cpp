/*
 * Moves an object along a chain of straight pieces at an even speed and can turn it on the way.
 * `tweenOf` makes a `TransformTween` that first builds a `Way` from where the object stands, then
 * asks `Way::at` for each place and `face` for the rotation. Curves are cut up and measured
 * beforehand, so that a part of the tween is simply a part of the length.
 */
#include "engine/tween/TweenPath.h"

#include <algorithm>
#include <cmath>
#include <glm/common.hpp>
#include <glm/geometric.hpp>

#include "engine/object/Finite.h"
#include "engine/scene/Transform.h"
#include "engine/tween/TransformTween.h"
#include "engine/tween/Tween.h"

namespace dorvo {
namespace {

/// The path as straight pieces, measured.
class Way {
public:
    Way(const TweenPath& path, Vector3 start) : isClosed_(path.isClosedPath) {
        std::vector<Vector3> stops = path.waypoints;
        if (stops.empty() || stops.front() != start) stops.insert(stops.begin(), start);
        // The closing stretch leads back to the first stop anyway; a last stop at the same place
        // would add one of no length.
        if (isClosed_ && stops.size() > 1 && stops.back() == start) stops.pop_back();
        int count = static_cast<int>(stops.size());
        int pieces = path.pathType == PathType::linear ? 1 : std::clamp(path.pathResolution, 1, 1000);
        auto stop = [&](int i) { return stops[isClosed_ ? (i + count) % count : std::clamp(i, 0, count - 1)]; };
        add(start);
        for (int i = 0; i < (isClosed_ ? count : count - 1); ++i) {
            for (int piece = 1; piece < pieces; ++piece)
                add(curved(stop(i - 1), stop(i), stop(i + 1), stop(i + 2), static_cast<float>(piece) / pieces));
            add(stop(i + 1));
        }
    }

    Vector3 at(float part) const {
        if (isClosed_) part -= std::floor(part);
        float distance = std::max(part, 0.0f) * distances_.back();
        // The first point strictly further than `distance`, so that the division below is never by
        // 0, even where two points coincide. With distances 0, 2, 6 and part 0.5 it is 3 along: a
        // quarter of the way from the second point to the third.
        auto next = static_cast<std::size_t>(std::ranges::upper_bound(distances_, distance) - distances_.begin());
        if (next == points_.size()) return points_.back();
        float before = distances_[next - 1];
        return glm::mix(points_[next - 1], points_[next], (distance - before) / (distances_[next] - before));
    }

private:
    // Passes through `from` at 0 and `to` at 1. The slope at each is half the step between its two
    // neighbours, so stretches join without a kink.
    static Vector3 curved(Vector3 before, Vector3 from, Vector3 to, Vector3 after, float t) {
        Vector3 bend = 2.0f * before - 5.0f * from + 4.0f * to - after, twist = after - before + 3.0f * (from - to);
        return from + 0.5f * t * (to - before + t * (bend + t * twist));
    }
    void add(Vector3 point) {
        distances_.push_back(points_.empty() ? 0 : distances_.back() + glm::distance(points_.back(), point));
        points_.push_back(point);
    }

    bool isClosed_;
    std::vector<Vector3> points_;
    std::vector<float> distances_;
};

void face(Transform& object, Vector3 direction, PathMode mode) {
    // At the end of an open path the point ahead is the end itself: with no direction left, the
    // rotation stays as it was.
    if (mode == PathMode::ignore || glm::length(direction) < 1e-6f) return;
    if (mode == PathMode::full3D) return object.setRotation(lookRotation(direction));
    float degrees = glm::degrees(std::atan2(direction.y, direction.x));
    object.setEulerAngles({0, 0, mode == PathMode::topDown2D ? degrees - 90 : degrees});
}

}  // namespace

Ref<Tween> TweenPath::tweenOf(const Ref<Transform>& target, float duration) const {
    for (Vector3 point : waypoints) finite(point, "a waypoint");
    // The settings are copied, so that later changes to this path don't reach the tween.
    return create<TransformTween>(target, duration, [path = *this](Transform& first) -> TransformTween::Show {
        return [path, way = Way(path, first.position())](Transform& object, float part) {
            Vector3 place = way.at(part);
            object.setPosition(place);
            if (path.orientType == PathOrientation::none) return;
            bool looksAhead = path.orientType == PathOrientation::toPath;
            face(object, (looksAhead ? way.at(part + std::max(path.lookAhead, 0.001f)) : path.lookAtPosition) - place,
                 path.pathMode);
        };
    });
}

}  // namespace dorvo
