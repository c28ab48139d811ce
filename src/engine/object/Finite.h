#pragma once
#include <cmath>
#include <string>

#include "engine/object/Error.h"
#include "engine/object/Math.h"

namespace dorvo {

/// Neither 0/0 nor endless, in any of its parts.
inline bool isFinite(double number) { return std::isfinite(number); }
inline bool isFinite(Vector2 v) { return isFinite(v.x) && isFinite(v.y); }
inline bool isFinite(Vector3 v) { return isFinite(v.x) && isFinite(v.y) && isFinite(v.z); }
inline bool isFinite(Vector4 v) { return isFinite(v.x) && isFinite(v.y) && isFinite(v.z) && isFinite(v.w); }
inline bool isFinite(Quaternion q) { return isFinite(Vector4(q.x, q.y, q.z, q.w)); }
inline bool isFinite(Color c) { return isFinite(Vector4(c.r, c.g, c.b, c.a)); }
inline bool isFinite(Rect r) { return isFinite(Vector4(r.x, r.y, r.width, r.height)); }

/// Lets a value through, or refuses it with an `ArgumentError`. For what C++ works out and keeps: one 0/0 would stay
/// for good, and `std::clamp` doesn't stop it. What scripts and templates hand in, `Call` has checked.
///
///     volume_ = std::clamp(finite(volume, "volume"), 0.0f, 1.0f);
template <class T>
T finite(T value, const char* name) {
    if (!isFinite(value)) throw ArgumentError(std::string(name) + " must be finite");
    return value;
}

}  // namespace dorvo
