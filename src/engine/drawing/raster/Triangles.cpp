#include "engine/drawing/raster/Triangles.h"

#include <bit>
#include <cmath>

namespace dorvo {
namespace {

using namespace lanes;
using Corner = Figure::Corner;

/// Where an edge crosses the rows. It is computed from its lower end and stepped in whole numbers, so it is the same
/// for the triangles on both sides of it.
class Edge {
public:
    DORVO_INLINE Edge(const Corner& low, const Corner& high, int firstRow) : firstRow_(firstRow) {
        double rise = double(high.y) - low.y, slope = rise > 0 ? (double(high.x) - low.x) / rise : 0;
        double start = low.x + std::clamp(firstRow + double(coveredAt) - low.y, 0.0, rise) * slope - coveredAt;
        start_ = fine(start) + (std::int64_t(1) << digits) - 1;
        step_ = fine(slope);
    }
    /// The first pixel to the right of it.
    DORVO_INLINE int columnIn(int row) const { return int((start_ + (row - firstRow_) * step_) >> digits); }

private:
    static constexpr int digits = 24;
    DORVO_INLINE static std::int64_t fine(double value) {
        return std::int64_t((value > -1e6 ? std::min(value, 1e6) : -1e6) * (1 << digits));
    }

    std::int64_t start_, step_;
    int firstRow_;
};

/// Something that changes evenly over the target.
struct Slope {
    float atOrigin, perColumn, perRow;

    template <class Across>
    DORVO_INLINE Across at(Across across, float up) const {
        return (atOrigin + perRow * up) + perColumn * across;
    }
};

/// What runs over a triangle. All but the depth does so evenly once it is divided by the distance.
class Slopes {
public:
    /// `far` is the corner farthest from the camera. There the smallest error shows most, so it is the origin.
    DORVO_INLINE Slopes(const PixelQueue& queue, std::uint32_t far, std::uint32_t second, std::uint32_t third)
        : figure_(*queue.figure), a_(figure_.corners[far]), b_(figure_.corners[second]), c_(figure_.corners[third]) {
        double toBx = double(b_.x) - a_.x, toBy = double(b_.y) - a_.y;
        double toCx = double(c_.x) - a_.x, toCy = double(c_.y) - a_.y;
        double area = toBx * toCy - toCx * toBy, perArea = area != 0 ? 1 / area : 0;
        bPerColumn_ = toCy * perArea, cPerColumn_ = -toBy * perArea;
        bPerRow_ = -toCx * perArea, cPerRow_ = toBx * perArea;

        depth_ = even(a_.z, b_.z, c_.z);
        nearness_ = even(a_.nearness, b_.nearness, c_.nearness);
        u_ = inPerspective(a_.u, b_.u, c_.u), v_ = inPerspective(a_.v, b_.v, c_.v);
        shaded_ = a_.color != b_.color || a_.color != c_.color;
        if (shaded_) {
            color_[0] = inPerspective(a_.color.r, b_.color.r, c_.color.r);
            color_[1] = inPerspective(a_.color.g, b_.color.g, c_.color.g);
            color_[2] = inPerspective(a_.color.b, b_.color.b, c_.color.b);
            color_[3] = inPerspective(a_.color.a, b_.color.a, c_.color.a);
        }
        for (int i = 0; i < figure_.valueCount; ++i)
            values_[i] =
                inPerspective(figure_.valuesAt(far)[i], figure_.valuesAt(second)[i], figure_.valuesAt(third)[i]);
    }

    /// Whether it goes so far into the distance that its texture is needed in several sizes.
    DORVO_INLINE bool recedes() const { return std::max(b_.nearness, c_.nearness) > a_.nearness * 1.25f; }

    DORVO_INLINE int halvingsAt(float x, float y) const {
        float across = x - a_.x, up = y - a_.y, distance = 1 / std::max(nearness_.at(across, up), a_.nearness);
        auto squaredChange = [&](const Slope& slope, int size) {
            float value = slope.at(across, up) * distance, scale = distance * size;
            float perColumn = (slope.perColumn - value * nearness_.perColumn) * scale;
            float perRow = (slope.perRow - value * nearness_.perRow) * scale;
            return perColumn * perColumn + perRow * perRow;
        };
        const Sampler& texture = figure_.texture;
        return texture.halvingsFor(std::max(squaredChange(u_, texture.width()), squaredChange(v_, texture.height())));
    }

    /// The pixels of a row from `left` up to and without `right`.
    DORVO_INLINE void queueRun(PixelQueue& queue, int left, int right, int y, int halvings) const {
        float up = y + coveredAt - a_.y;
        for (int x = left; x < right; x += lanes::count) {
            int count = std::min(right - x, lanes::count), at = queue.count;
            Floats across = floats(numbers + x) + (coveredAt - a_.x), z = depth_.at(across, up);
            if (queue.testsDepth && isHidden(*queue.surface, x, y, count, z)) continue;
            // No pixel is farther away than the farthest corner, however the last digits fall.
            Floats distance = 1 / larger(nearness_.at(across, up), Floats{} + a_.nearness);
            store(queue.z + at, z);
            store(queue.u + at, u_.at(across, up) * distance);
            store(queue.v + at, v_.at(across, up) * distance);
            store(queue.colors + at, colorsAt(across, up, distance));
            if (figure_.coloring) {
                store(queue.x + at, numbers + x);
                store(queue.y + at, Ints{} + y);
                for (int i = 0; i < figure_.valueCount; ++i)
                    store(queue.values[i] + at, values_[i].at(across, up) * distance);
            }
            queue.add(x, y, count, halvings);
        }
    }

private:
    DORVO_INLINE Slope even(double a, double b, double c) const {
        return {float(a), float((b - a) * bPerColumn_ + (c - a) * cPerColumn_),
                float((b - a) * bPerRow_ + (c - a) * cPerRow_)};
    }
    DORVO_INLINE Slope inPerspective(double a, double b, double c) const {
        return even(a * a_.nearness, b * b_.nearness, c * c_.nearness);
    }

    DORVO_INLINE Colors colorsAt(Floats across, float up, Floats distance) const {
        if (!shaded_) return Colors{} + std::bit_cast<std::uint32_t>(a_.color);
        Colors colors{};
#pragma GCC unroll 4
        for (int i = 0; i < 4; ++i) colors |= asChannel(color_[i].at(across, up) * distance, i);
        return colors;
    }

    DORVO_INLINE static bool isHidden(const Surface& surface, int x, int y, int count, Floats z) {
        int width = surface.picture.width();
        auto nearest = load<Floats>(surface.depth.data() + std::size_t(y) * width + x, width - x);
        return !any((z <= nearest) & (numbers < count));
    }

    const Figure& figure_;
    const Corner a_, b_, c_;
    double bPerColumn_, cPerColumn_, bPerRow_, cPerRow_;  // how the share of these corners grows
    bool shaded_;
    Slope depth_, nearness_, u_, v_, color_[4]{}, values_[Shading::mostValues];
};

/// A row of a triangle that recedes takes the size of its texture anew after so many pixels.
constexpr int piece = 32;

DORVO_LANES void paint(PixelQueue& queue, const Figure::Shape& triangle, const PixelRect clip) {
    const std::vector<Corner>& corners = queue.figure->corners;
    std::uint32_t a = triangle.a, b = triangle.b, c = triangle.c;
    if (corners[b].nearness < corners[a].nearness) std::swap(a, b);
    if (corners[c].nearness < corners[a].nearness) std::swap(a, c);
    const Slopes slopes(queue, a, b, c);

    const Corner *low = &corners[a], *middle = &corners[b], *high = &corners[c];
    if (middle->y < low->y) std::swap(low, middle);
    if (high->y < middle->y) std::swap(middle, high);
    if (middle->y < low->y) std::swap(low, middle);
    int firstRow = pixelAfter(low->y), bendRow = pixelAfter(middle->y);
    const Edge longest(*low, *high, firstRow), lower(*low, *middle, firstRow), upper(*middle, *high, bendRow);

    bool recedes = slopes.recedes();
    int halvings = slopes.halvingsAt((low->x + middle->x + high->x) / 3, (low->y + middle->y + high->y) / 3);
    for (int y = std::max(triangle.bottom, clip.bottom), top = std::min(triangle.top, clip.top); y < top; ++y) {
        int one = longest.columnIn(y), other = y < bendRow ? lower.columnIn(y) : upper.columnIn(y);
        int left = std::min(one, other), right = std::max(one, other);
        for (int x = std::max(left, clip.left), last = std::min(right, clip.right), end = last; x < last; x = end) {
            if (recedes) {
                int start = x / piece * piece;
                end = std::min(start + piece, last);
                halvings = slopes.halvingsAt(float(std::clamp(start + piece / 2, left, right)), y + coveredAt);
            }
            slopes.queueRun(queue, x, end, y, halvings);
        }
    }
}

}  // namespace

void paintTriangle(PixelQueue& queue, const Figure::Shape& triangle, const PixelRect& clip) {
    paint(queue, triangle, clip);
}

}  // namespace dorvo
