#pragma once
// GLM's headers are small one by one; what needs quaternion functions includes <glm/gtc/quaternion.hpp>.
#include <glm/ext/quaternion_float.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

namespace dorvo {

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Quaternion = glm::quat;

/// Red, green, blue and alpha from 0 to 1.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;
    bool operator==(const Color&) const = default;
};

/// Its origin is the bottom-left corner.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;
    float right() const { return x + width; }
    float top() const { return y + height; }
    Vector2 center() const { return {x + width / 2, y + height / 2}; }
    bool contains(Vector2 point) const { return point.x >= x && point.x < right() && point.y >= y && point.y < top(); }
    bool operator==(const Rect&) const = default;
};

}  // namespace dorvo
