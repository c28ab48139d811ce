#pragma once
#include <cmath>
#include <glm/common.hpp>
#include <glm/gtc/quaternion.hpp>

#include "engine/object/Math.h"
#include "engine/time/Clock.h"

/// One frame's step towards a value, by so many times the remaining way a second, and never beyond it.
namespace dorvo::damping {

inline float part(float perSecond) { return std::clamp(perSecond * static_cast<float>(Clock::delta()), 0.0f, 1.0f); }

template <class T>
T towards(T from, T to, float perSecond) {
    return glm::mix(from, to, part(perSecond));
}

/// The short way round, in degrees.
inline float towardsAngle(float from, float to, float perSecond) {
    return from + std::remainder(to - from, 360.0f) * part(perSecond);
}

/// Along the chord, which turns a little less at first.
inline Quaternion straightTowardsRotation(Quaternion from, Quaternion to, float perSecond) {
    return glm::normalize(glm::lerp(from, glm::dot(from, to) < 0 ? -to : to, part(perSecond)));
}

/// Along the arc.
inline Quaternion towardsRotation(Quaternion from, Quaternion to, float perSecond) {
    return glm::normalize(glm::slerp(from, to, part(perSecond)));
}

}  // namespace dorvo::damping
