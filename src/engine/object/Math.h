#pragma once
// GLM's headers are small one by one; what needs quaternion functions includes <glm/gtc/quaternion.hpp>.
#include <algorithm>
#include <cstdint>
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

/// The same in bytes: a pixel, or a corner's colour.
struct alignas(4) Color32 {
    std::uint8_t r = 255, g = 255, b = 255, a = 255;
    constexpr Color32() = default;
    constexpr Color32(int r, int g, int b, int a = 255)
        : r(static_cast<std::uint8_t>(r)),
          g(static_cast<std::uint8_t>(g)),
          b(static_cast<std::uint8_t>(b)),
          a(static_cast<std::uint8_t>(a)) {}
    Color32(const Color& color) : Color32(byte(color.r), byte(color.g), byte(color.b), byte(color.a)) {}
    operator Color() const { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }
    bool operator==(const Color32&) const = default;

private:
    static int byte(float part) { return part > 0 ? static_cast<int>(std::min(part, 1.0f) * 255 + 0.5f) : 0; }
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
