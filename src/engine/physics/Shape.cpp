#include "engine/physics/Shape.h"

#include <ccd/ccd.h>

#include <glm/geometric.hpp>

#include "engine/object/Finite.h"

namespace dorvo {
namespace {

constexpr float belowSurface = 0.002f;

/// A shape as the library sees it.
struct Body {
    const Shape& shape;
    Vector3 inside;
};

Vector3 read(const ccd_vec3_t& vector) { return {vector.v[0], vector.v[1], vector.v[2]}; }
ccd_vec3_t written(Vector3 vector) { return {{vector.x, vector.y, vector.z}}; }

void farthestOf(const void* body, const ccd_vec3_t* direction, ccd_vec3_t* point) {
    *point = written(static_cast<const Body*>(body)->shape.farthest(read(*direction)));
}
void insideOf(const void* body, ccd_vec3_t* point) { *point = written(static_cast<const Body*>(body)->inside); }

/// The way out is looked for along the line between a point inside each. Their centers won't do: at the edge of a wide
/// floor that line lies almost flat.
void chooseInsides(Body& a, Body& b) {
    for (int round = 0; round < 6; ++round) {
        b.inside = b.shape.innerPointNear(a.inside);
        a.inside = a.shape.innerPointNear(b.inside);
    }
    if (glm::distance(a.inside, b.inside) > belowSurface / 2) return;
    a.inside = a.shape.center;  // their boxes cross, and there is no such line
    b.inside = b.shape.center;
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

std::optional<Overlap> overlap(const Shape& shape, const Shape& other) {
    float reach = shape.reach() + other.reach();
    if (!isFinite(reach) || !(glm::distance(shape.center, other.center) < reach)) return std::nullopt;

    // Around the origin, where numbers are finest.
    Shape own{Vector3(0), shape.halves, shape.radius}, beside{other.center - shape.center, other.halves, other.radius};
    Body a{own, own.center}, b{beside, beside.center};
    chooseInsides(a, b);

    ccd_t settings;
    CCD_INIT(&settings);
    settings.support1 = settings.support2 = &farthestOf;
    settings.center1 = settings.center2 = &insideOf;
    settings.max_iterations = 64;
    ccd_real_t depth = 0;
    ccd_vec3_t direction, point;
    if (ccdMPRPenetration(&a, &b, &settings, &depth, &direction, &point) != 0) return std::nullopt;
    Vector3 normal = -read(direction);
    if (!(depth > 0) || !isFinite(normal) || normal == Vector3(0)) return std::nullopt;  // they only touch
    Vector3 deepest = own.radius > 0 ? a.inside - normal * own.radius : read(point);
    return Overlap{shape.center + deepest, normal, static_cast<float>(depth)};
}

}  // namespace dorvo
