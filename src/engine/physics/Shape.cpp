#include "engine/physics/Shape.h"

#include <ccd/ccd.h>

#include <algorithm>
#include <glm/geometric.hpp>

#include "engine/object/Finite.h"

namespace dorvo {
namespace {

constexpr float belowSurface = 0.002f;

/// A shape or a triangle as the library sees it.
template <class Form>
struct Body {
    const Form& form;
    Vector3 inside;
};

Vector3 read(const ccd_vec3_t& vector) { return {vector.v[0], vector.v[1], vector.v[2]}; }
ccd_vec3_t written(Vector3 vector) { return {{vector.x, vector.y, vector.z}}; }

template <class Form>
void farthestOf(const void* body, const ccd_vec3_t* direction, ccd_vec3_t* point) {
    *point = written(static_cast<const Body<Form>*>(body)->form.farthest(read(*direction)));
}
template <class Form>
void insideOf(const void* body, ccd_vec3_t* point) {
    *point = written(static_cast<const Body<Form>*>(body)->inside);
}

/// The way out is looked for along the line between a point inside each. Their centers won't do: at the edge of a wide
/// floor that line lies almost flat. False when they cross, and there is no such line.
template <class Form>
bool chooseInsides(Body<Shape>& a, Body<Form>& b) {
    Vector3 middleOfB = b.inside;
    for (int round = 0; round < 6; ++round) {
        b.inside = b.form.innerPointNear(a.inside);
        a.inside = a.form.innerPointNear(b.inside);
    }
    if (glm::distance(a.inside, b.inside) > belowSurface / 2) return true;
    a.inside = a.form.center;
    b.inside = middleOfB;
    return false;
}

// Where its flat sides face, in any length. A round shape has none.
std::array<Vector3, 3> facesOf(const Shape& shape) { return shape.radius > 0 ? Shape().halves : shape.halves; }
std::array<Vector3, 1> facesOf(const Facet& facet) {
    return {glm::cross(facet.corners[1] - facet.corners[0], facet.corners[2] - facet.corners[0])};
}

/// For a round shape whose very core is in the other, such as a role that was put down with its middle on the ground:
/// the shortest way out through a flat side, and in doubt the one upwards.
template <class Form>
std::optional<Overlap> throughFace(const Shape& round, const Form& other) {
    auto effort = [&](const Overlap& way) { return way.depth - way.normal.y * round.radius / 2; };
    std::optional<Overlap> easiest;
    for (Vector3 face : facesOf(other))
        for (Vector3 normal : {glm::normalize(face), -glm::normalize(face)}) {
            if (!isFinite(normal)) continue;
            Vector3 deepest = round.farthest(-normal);
            Overlap way{deepest, normal, glm::dot(other.farthest(normal) - deepest, normal)};
            if (!easiest || effort(way) < effort(*easiest)) easiest = way;
        }
    return easiest;
}

/// `beside` is seen from the shape's center: numbers are finest around the origin.
template <class Form>
std::optional<Overlap> overlapWith(const Shape& shape, const Form& beside, Vector3 middle) {
    Shape own{Vector3(0), shape.halves, shape.radius};
    Body<Shape> a{own, own.center};
    Body<Form> b{beside, middle};
    if (!chooseInsides(a, b) && own.radius > 0)
        if (std::optional<Overlap> way = throughFace(own, beside))
            return Overlap{shape.center + way->point, way->normal, way->depth};

    ccd_t settings;
    CCD_INIT(&settings);
    settings.support1 = &farthestOf<Shape>;
    settings.support2 = &farthestOf<Form>;
    settings.center1 = &insideOf<Shape>;
    settings.center2 = &insideOf<Form>;
    settings.max_iterations = 64;
    ccd_real_t depth = 0;
    ccd_vec3_t direction, point;
    if (ccdMPRPenetration(&a, &b, &settings, &depth, &direction, &point) != 0) return std::nullopt;
    Vector3 normal = -read(direction);
    if (!(depth > 0) || !isFinite(normal) || normal == Vector3(0)) return std::nullopt;  // they only touch
    Vector3 deepest = own.radius > 0 ? a.inside - normal * own.radius : read(point);
    return Overlap{shape.center + deepest, normal, static_cast<float>(depth)};
}

}  // namespace

float Shape::reach() const { return glm::length(halves[0]) + glm::length(halves[1]) + glm::length(halves[2]) + radius; }

Vector3 Shape::farthest(Vector3 direction) const {
    Vector3 point = center;
    for (Vector3 half : halves) point += glm::dot(half, direction) < 0 ? -half : half;
    float length = glm::length(direction);
    return length > 0 ? point + direction * (radius / length) : point;
}

Vector3 Shape::innerPointNear(Vector3 point) const {
    Vector3 inner = center;
    for (Vector3 half : halves) {
        float length = glm::length(half), limit = radius > 0 ? length : std::max(length - belowSurface, 0.0f);
        if (length > 0) inner += half / length * std::clamp(glm::dot(point - center, half) / length, -limit, limit);
    }
    return inner;
}

Vector3 Facet::farthest(Vector3 direction) const {
    return std::ranges::max(corners, {}, [&](Vector3 corner) { return glm::dot(corner, direction); });
}

Vector3 Facet::innerPointNear(Vector3 point) const {
    ccd_vec3_t from = written(point), a = written(corners[0]), b = written(corners[1]), c = written(corners[2]);
    ccd_vec3_t nearest;
    ccdVec3PointTriDist2(&from, &a, &b, &c, &nearest);
    return read(nearest);
}

std::optional<Overlap> overlap(const Shape& shape, const Shape& other) {
    float reach = shape.reach() + other.reach();
    if (!isFinite(reach) || !(glm::distance(shape.center, other.center) < reach)) return std::nullopt;
    Shape beside{other.center - shape.center, other.halves, other.radius};
    return overlapWith(shape, beside, beside.center);
}

std::optional<Overlap> overlap(const Shape& shape, const Facet& other) {
    Facet beside = other;
    for (Vector3& corner : beside.corners) corner -= shape.center;
    Vector3 nearest = beside.innerPointNear(Vector3(0));
    float reach = shape.reach();
    if (!isFinite(reach) || !(glm::length(nearest) < reach)) return std::nullopt;
    return overlapWith(shape, beside, nearest);
}

}  // namespace dorvo
