#pragma once
#include <vector>

#include "engine/object/Math.h"
#include "engine/object/Object.h"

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
    PathType pathType = PathType::catmullRom;
    PathMode pathMode = PathMode::full3D;
    std::int32_t pathResolution = 10;  // straight pieces between two points
    bool isClosedPath = false;
    PathOrientation orientType = PathOrientation::none;  // the place to look at is `lookAtPosition` for both kinds
    float lookAhead = 0.1f;                              // as a part of the way
    Vector3 lookAtPosition{0};
};

}  // namespace dorvo
