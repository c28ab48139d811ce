#include "engine/drawing/raster/Figure.h"

#include <array>
#include <cmath>
#include <glm/mat3x3.hpp>
#include <glm/matrix.hpp>

#include "engine/drawing/Material.h"
#include "engine/drawing/raster/PixelRows.h"
#include "engine/drawing/shaders/BuiltInShaders.h"

namespace dorvo {
namespace {

/// The planes around what is drawn: near, far, and four sides. The sides stand well outside the view, so that few
/// triangles need cutting and none is too large to calculate with.
constexpr int planes = 6;
constexpr std::uint8_t outOfRange = 3;

template <class Place>
auto insideOf(int plane, const Place& place) {
    constexpr float reach = 4, slack = 1 + 1e-6f;
    auto along = plane < 2 ? place.z : plane < 4 ? place.x : place.y;
    return place.w * (plane < 2 ? slack : reach) + (plane & 1 ? -along : along);
}

/// One bit for each plane that a place lies outside of.
std::uint8_t planesBefore(const Vector4& place) {
    unsigned outside = !(place.w > 0);
#pragma GCC unroll 6
    for (int plane = 0; plane < planes; ++plane) outside |= (insideOf(plane, place) < 0) << plane;
    return static_cast<std::uint8_t>(outside);
}

/// A corner of a triangle that is being cut. A ground may reach a million times as far as the near plane is from the
/// camera: single precision would put the new corner behind it.
struct Point {
    glm::dvec4 place, color;
    glm::dvec2 uv;
    std::array<double, Shading::mostValues> values;

    Point toward(const Point& other, double part) const {
        Point point{glm::mix(place, other.place, part), glm::mix(color, other.color, part),
                    glm::mix(uv, other.uv, part)};
        for (std::size_t i = 0; i < values.size(); ++i) point.values[i] = glm::mix(values[i], other.values[i], part);
        return point;
    }
};

std::vector<Point> cutAt(int plane, const std::vector<Point>& polygon) {
    std::vector<Point> rest;
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Point *from = &polygon[i], *to = &polygon[(i + 1) % polygon.size()];
        double before = insideOf(plane, from->place), after = insideOf(plane, to->place);
        if (before >= 0) rest.push_back(*from);
        if ((before >= 0) == (after >= 0)) continue;
        // Always from the inner end, so that both triangles at an edge get the same corner.
        if (before < 0) std::swap(from, to), std::swap(before, after);
        rest.push_back(from->toward(*to, before / (before - after)));
    }
    return rest;
}

}  // namespace

/// Makes a figure's corners and shapes of a mesh.
class Figure::Placing {
public:
    Placing(Figure& figure, const DrawItem& item, const Shading& shading, Shader::Cull cull)
        : figure_(figure), item_(item), shading_(shading) {
        if (cull != Shader::Cull::none)  // what is mirrored shows its corners the other way round
            culledTurn_ = (cull == Shader::Cull::back) == (glm::determinant(glm::mat3(item.toWorld)) >= 0) ? 1 : -1;
    }

    /// False where a scale went wrong: then nothing is shown.
    bool placeCorners() {
        const std::vector<Vertex>& vertices = item_.mesh->vertices;
        figure_.corners.reserve(vertices.size());
        figure_.values_.resize(vertices.size() * figure_.valueCount);
        origins_.reserve(vertices.size());
        Color32 tint = shading_.tint;
        if (figure_.texture.isOneColor()) tint = pixels::times(tint, *figure_.texture.row(0));
        glm::dvec2 scale(shading_.scaleOffset), offset(shading_.scaleOffset.z, shading_.scaleOffset.w);
        offset -= turnsIn(glm::dvec2(vertices.front().uv) * scale + offset);
        for (std::size_t i = 0; i < vertices.size(); ++i) {
            Vertex vertex = vertices[i];
            if (shading_.vertexStep) shading_.vertexStep(i, vertex, figure_.values_.data() + i * figure_.valueCount);
            Vector4 place = shading_.toClip * Vector4(vertex.position, 1);
            Vector2 uv = glm::dvec2(vertex.uv) * scale + offset;
            origins_.push_back({vertex.position, planesBefore(place)});
            addCorner(place, uv, tint == Color32() ? vertex.color : pixels::times(vertex.color, tint));
            const Corner& corner = figure_.corners.back();
            if (!std::isfinite(corner.x + corner.y + corner.z + place.w + uv.x + uv.y)) return false;
        }
        return true;
    }

    void findShapes() {
        const std::vector<std::uint32_t>& indices = item_.mesh->indices;
        if (*std::ranges::max_element(indices) >= origins_.size())
            throw ArgumentError("a triangle has a corner that its mesh lacks");
        figure_.shapes.reserve(indices.size() / 3);
        for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
            std::uint32_t a = indices[i], b = indices[i + 1], c = indices[i + 2];
            bool quad = i + 5 < indices.size() && indices[i + 3] == c && indices[i + 5] == a;
            if (quad && isRectangle(a, b, c, indices[i + 4]))
                addShape(a, b, c, true), i += 3;
            else if (outside(a) & outside(b) & outside(c))
                continue;
            else if (outside(a) | outside(b) | outside(c))
                addWhatIsSeenOf({a, b, c});
            else
                addShape(a, b, c, false);
        }
    }

private:
    /// The whole turns in the coordinates of a texture that has scrolled for long or is repeated far. They are taken
    /// off, or they would use up the digits.
    glm::dvec2 turnsIn(glm::dvec2 uv) const {
        return figure_.texture.repeats() ? glm::trunc(uv / 16.0) * 16.0 : glm::dvec2(0);
    }

    std::uint8_t outside(std::uint32_t corner) const { return origins_[corner].outside; }

    void addCorner(Vector4 place, Vector2 uv, Color32 color) {
        const PixelRect& view = item_.view;
        float nearness = place.w > 0 ? 1 / place.w : 0;
        figure_.corners.push_back({view.left + (place.x * nearness + 1) * (view.width() / 2.0f),
                                   view.bottom + (place.y * nearness + 1) * (view.height() / 2.0f),
                                   place.z * nearness * item_.depthScale + item_.depthShift, nearness, uv.x, uv.y,
                                   color});
    }

    bool isRectangle(std::uint32_t first, std::uint32_t second, std::uint32_t third, std::uint32_t fourth) const {
        if (figure_.valueCount > 0) return false;
        if ((outside(first) | outside(second) | outside(third) | outside(fourth)) & outOfRange) return false;
        const Corner &a = figure_.corners[first], &b = figure_.corners[second];
        const Corner &c = figure_.corners[third], &d = figure_.corners[fourth];
        auto same = [](float one, float other) { return std::abs(one - other) < 0.02f; };  // as nobody can see
        auto meets = [&](const Corner& corner, const Corner& across, const Corner& up) {
            return same(corner.x, across.x) && same(corner.y, up.y) && corner.u == across.u && corner.v == up.v;
        };
        if (!(meets(b, a, c) && meets(d, c, a)) && !(meets(b, c, a) && meets(d, a, c))) return false;
        auto alike = [&](const Corner& other) {  // in colour, and in its distance: it faces the camera
            return other.color == a.color && std::abs(other.nearness - a.nearness) <= a.nearness * 1e-3f;
        };
        return alike(b) && alike(c) && alike(d) && std::abs(a.z + c.z - b.z - d.z) < 1e-4f * item_.depthScale;
    }

    void addShape(std::uint32_t first, std::uint32_t second, std::uint32_t third, bool isRectangle) {
        const Corner &a = figure_.corners[first], &b = figure_.corners[second], &c = figure_.corners[third];
        float turn = (b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y);
        if (turn * culledTurn_ > 0) return;
        PixelRect box = pixelsBetween(std::min(a.x, std::min(b.x, c.x)), std::min(a.y, std::min(b.y, c.y)),
                                      std::max(a.x, std::max(b.x, c.x)), std::max(a.y, std::max(b.y, c.y)));
        if (isRectangle) box = {box.left - 1, box.bottom - 1, box.right + 1, box.top + 1};  // it may move to be sharp
        box = box.inside(figure_.clip);
        if (box.isEmpty()) return;
        figure_.shapes.push_back({first, second, third, box.bottom, box.top, isRectangle});
        figure_.bounds = figure_.bounds.with(box);
        (isRectangle ? figure_.hasRectangles_ : figure_.hasTriangles_) = true;
    }

    Point pointAt(std::uint32_t index) const {
        const Corner& corner = figure_.corners[index];
        Point point{glm::dmat4(shading_.toClip) * glm::dvec4(origins_[index].position, 1),
                    {corner.color.r, corner.color.g, corner.color.b, corner.color.a},
                    {corner.u, corner.v}};
        std::copy_n(figure_.valuesAt(index), figure_.valueCount, point.values.begin());
        return point;
    }

    /// The corner that a point of a cut triangle becomes. One that wasn't cut away stays in the very same place, or a
    /// gap would open toward the triangles beside it.
    std::uint32_t cornerFor(const Point& point, glm::dvec2 turns, const std::array<std::uint32_t, 3>& triangle) {
        glm::ivec4 color(point.color + 0.5);
        addCorner(point.place, point.uv - turns, {color.r, color.g, color.b, color.a});
        for (int i = 0; i < figure_.valueCount; ++i) figure_.values_.push_back(float(point.values[i]));
        Corner& corner = figure_.corners.back();
        for (std::uint32_t old : triangle)
            if (!outside(old) && pointAt(old).place == point.place)
                corner.x = figure_.corners[old].x, corner.y = figure_.corners[old].y;
        return static_cast<std::uint32_t>(figure_.corners.size() - 1);
    }

    void addWhatIsSeenOf(const std::array<std::uint32_t, 3>& triangle) {
        std::vector<Point> polygon{pointAt(triangle[0]), pointAt(triangle[1]), pointAt(triangle[2])};
        for (int plane = 0; plane < planes; ++plane) polygon = cutAt(plane, polygon);
        std::erase_if(polygon, [](const Point& point) { return !(point.place.w > 1e-20); });
        if (polygon.empty()) return;
        glm::dvec2 turns = turnsIn(std::ranges::min(polygon, {}, [](const Point& point) { return point.place.w; }).uv);
        std::vector<std::uint32_t> fan;
        for (const Point& point : polygon) fan.push_back(cornerFor(point, turns, triangle));
        for (std::size_t i = 2; i < fan.size(); ++i) addShape(fan[0], fan[i - 1], fan[i], false);
    }

    /// A vertex after its step.
    struct Origin {
        Vector3 position;
        std::uint8_t outside;
    };

    Figure& figure_;
    const DrawItem& item_;
    const Shading& shading_;
    float culledTurn_ = 0;  // the sign of the triangles that are left out; anticlockwise is positive
    std::vector<Origin> origins_;
};

Figure::Figure(const DrawItem& item, const Shader::Pass& pass)
    : clip(item.clip.inside(item.view)),
      blend(pass.blend),
      depthTest(pass.depthTest && !item.onTop),
      depthWrite(pass.depthWrite) {
    if (clip.isEmpty() || item.mesh->vertices.empty() || item.mesh->indices.empty()) return;
    Shading shading{item.toClip, item.tint, item.scaleOffset, item.texture};
    if (pass.prepare) pass.prepare(item, shading);
    if (shading.valueCount < 0 || shading.valueCount > Shading::mostValues)
        throw ArgumentError("a pass can't have " + std::to_string(shading.valueCount) + " values of its own");
    if (const std::optional<Rect>& part = shading.touches) {
        float width = float(item.view.width()), height = float(item.view.height());
        clip = clip.inside(pixelsBetween(part->x * width, part->y * height, part->right() * width, part->top() * height)
                               .moved(item.view.left, item.view.bottom));
        if (clip.isEmpty()) return;
    }
    valueCount = shading.valueCount;
    coloring = std::move(shading.coloring);
    texture = Sampler(shading.texture);
    splitsAlpha = item.alphaTexture && !item.alphaTexture->picture().isEmpty() && item.material &&
                  item.material->isKeywordEnabled(alphaSplitKeyword);
    if (splitsAlpha) alphaTexture = Sampler(item.alphaTexture);

    const bool showsBacks =
        pass.cull == Shader::Cull::back && item.material && item.material->isKeywordEnabled(twoSidedKeyword);
    Placing placing(*this, item, shading, showsBacks ? Shader::Cull::none : pass.cull);
    if (placing.placeCorners()) placing.findShapes();
}

}  // namespace dorvo
