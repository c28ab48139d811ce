#pragma once
#include <algorithm>
#include <cstdint>

namespace dorvo {

/// Whole pixels from `left` and `bottom` up to and without `right` and `top`.
struct PixelRect {
    int left = 0, bottom = 0, right = 0, top = 0;

    int width() const { return right - left; }
    int height() const { return top - bottom; }
    bool isEmpty() const { return left >= right || bottom >= top; }
    std::int64_t area() const { return isEmpty() ? 0 : std::int64_t(width()) * height(); }
    bool covers(const PixelRect& other) const { return with(other) == *this; }
    PixelRect moved(int x, int y) const { return {left + x, bottom + y, right + x, top + y}; }
    PixelRect inside(const PixelRect& other) const {
        return {std::max(left, other.left), std::max(bottom, other.bottom), std::min(right, other.right),
                std::min(top, other.top)};
    }
    /// The smallest one around both.
    PixelRect with(const PixelRect& other) const {
        if (other.isEmpty()) return *this;
        if (isEmpty()) return other;
        return {std::min(left, other.left), std::min(bottom, other.bottom), std::max(right, other.right),
                std::max(top, other.top)};
    }
    bool operator==(const PixelRect&) const = default;
};

/// Where in a pixel it is decided whether a shape covers it. Layouts put edges on the very middle, and there the last
/// digit of a calculation would decide; just beside it all of them lean to one side.
inline constexpr float coveredAt = 0.51f;

/// The first pixel beyond an edge. What lies far outside every picture, or is no number, stays just as far outside.
inline int pixelAfter(float edge) {
    constexpr float far = 1e6f;
    float place = edge > -far ? std::min(edge, far) - coveredAt : -far;
    int whole = static_cast<int>(place);
    return whole + (float(whole) < place);
}

/// The pixels that lie between two corners.
inline PixelRect pixelsBetween(float left, float bottom, float right, float top) {
    return {pixelAfter(left), pixelAfter(bottom), pixelAfter(right), pixelAfter(top)};
}

}  // namespace dorvo
