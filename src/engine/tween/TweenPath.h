#pragma once
#include <vector>

#include "engine/object/Math.h"

namespace dorvo {

class Transform;
class Tween;

enum class PathType { linear, catmullRom };
/// How an object is turned towards where it looks: not at all, freely, or about z with its up or its right side ahead.
enum class PathMode { ignore, full3D, topDown2D, sidescroller2D };
enum class PathOrientation { none, toPath, lookAtTransform, lookAtPosition };

/// A way through points of the world, from where an object stands, at an even speed.
struct TweenPath {
    Ref<Tween> tweenOf(const Ref<Transform>& target, float duration) const;

    std::vector<Vector3> waypoints;
    PathType type = PathType::catmullRom;
    PathMode mode = PathMode::full3D;
    std::int32_t resolution = 10;  // straight pieces between two points
    bool isClosed = false;
    PathOrientation orientation = PathOrientation::none;  // the place to look at is `lookAt` for both kinds
    float lookAhead = 0.1f;                               // as a part of the way
    Vector3 lookAt{0};
};

}  // namespace dorvo
