/*
 * Describes surfaces as functions: for u around and v along, both from 0 to 1, a form answers a
 * position and a normal. Some are made from paths or radii, others wrap a form and ask it anew at
 * each call, so they hold copies and can outlive their arguments. `spotOn` finds the v that
 * belongs to a height, and with it bands and ornaments are laid on a form.
 */
#include "Forms.h"

#include <glm/gtc/quaternion.hpp>
#include <glm/gtx/spline.hpp>

#include "engine/scene/Transform.h"

namespace dorvo::girl {
namespace {

constexpr float turn = 6.2831853f;

/// Finds the normals of a sheet. They point away from its middle line.
Form withNormals(const std::function<Vector3(float, float)>& place) {
    auto across = [place](float u, float v) {
        // `place` is also asked this far beyond 0 and 1 in u; sines and cosines simply carry on
        // around the seam.
        constexpr float step = 0.002f;
        v = std::clamp(v, 2 * step, 1 - 2 * step);  // an end may be a single point
        return glm::normalize(
            glm::cross(place(u + step, v) - place(u - step, v), place(u, v + step) - place(u, v - step)));
    };
    // One sign for the whole sheet, found at its front by comparing with the direction from back
    // to front. Rings may therefore be listed upwards or downwards.
    const float side = glm::dot(across(0.5f, 0.5f), place(0.5f, 0.5f) - place(0, 0.5f)) < 0 ? -1 : 1;
    return [=](float u, float v) { return Spot{place(u, v), across(u, v) * side}; };
}

}  // namespace

// `from` may be the larger, which makes it fall: eased(0.08, 0, 0.04) is 0.5. The two must differ,
// as their difference is the divisor.
float eased(float from, float to, float value) {
    const float part = std::clamp((value - from) / (to - from), 0.0f, 1.0f);
    return part * part * (3 - 2 * part);
}

Path through(std::vector<Vector4> points) {
    // A point is added before the first and after the last, so that the curve reaches both given
    // ends. It takes at least two points.
    points.insert(points.begin(), points[0] * 2.0f - points[1]);
    points.push_back(points.back() * 2.0f - points[points.size() - 2]);
    return [points](float along) {
        // Five given points make four spans; 0.6 along is 2.4, the third span at 0.4. Beyond 1 the
        // last span is carried on, which `tube` needs when it looks ahead.
        const int spans = int(points.size()) - 3, span = std::clamp(int(along * spans), 0, spans - 1);
        const Vector4* near = points.data() + span;
        return glm::catmullRom(near[0], near[1], near[2], near[3], along * spans - span);
    };
}

Form turned(std::vector<Vector4> rings, Folds folds) {
    return withNormals([profile = through(std::move(rings)), folds](float u, float v) {
        const Vector4 ring = profile(v);
        // u = 0.5 faces negative z. The folds deepen with v, so a skirt is smooth at its first
        // ring and fullest at its last.
        const float angle = (u - 0.5f) * turn, wave = 1 + folds.depth * v * std::cos(angle * folds.count);
        return Vector3(ring[1] * wave * std::sin(angle), ring[0], ring[3] - ring[2] * wave * std::cos(angle));
    });
}

Form tube(const Path& path, float thickness, Vector3 inside) {
    return withNormals([=](float u, float v) {
        const Vector4 here = path(v);
        const Vector3 middle = here, ahead = glm::normalize(Vector3(path(v + 0.004f)) - middle);
        const Vector3 wide = glm::normalize(glm::cross(ahead, middle - inside)), thin = glm::cross(wide, ahead);
        // The least radius keeps a closed end from shrinking to a point, where no normal could be
        // found.
        return middle + (wide * std::sin(u * turn) - thin * std::cos(u * turn) * thickness) * std::max(here.w, 1e-4f);
    });
}

Form ball(Vector3 center, Vector3 radii, Vector3 degrees) {
    auto round = [radii](float u, float v) {
        const float around = (u - 0.5f) * turn, down = v * turn / 2;
        const Vector3 out(std::sin(down) * std::sin(around), std::cos(down), -std::sin(down) * std::cos(around));
        return Spot{out * radii, glm::normalize(out / radii)};
    };
    return placed(round, center, degrees);
}

Form placed(const Form& form, Vector3 position, Vector3 degrees) {
    return [=, rotation = fromEulerAngles(degrees)](float u, float v) {
        const Spot spot = form(u, v);
        return Spot{rotation * spot.position + position, rotation * spot.normal};
    };
}

Form onSide(const Form& form, float side) {
    return [=](float u, float v) {
        const Spot spot = form(u, v);
        return Spot{spot.position * Vector3(side, 1, 1), spot.normal * Vector3(side, 1, 1)};
    };
}

Spot spotOn(const Form& form, float degrees, float height, float lift) {
    const float u = degrees / 360 + 0.5f;
    // Height must run one way along v, up or down. Eleven halvings find v to 1/2048; a height
    // beyond the form ends up at its nearer end.
    const bool rises = form(u, 1).position.y > form(u, 0).position.y;
    float low = 0, high = 1;
    for (int i = 0; i < 11; ++i) {
        const float middle = (low + high) / 2;
        ((form(u, middle).position.y < height) == rises ? low : high) = middle;
    }
    const Spot spot = form(u, low);
    return {spot.position + spot.normal * lift, spot.normal};
}

Form band(const Form& form, const Height& from, const Height& to, float lift) {
    return [=](float u, float v) {
        const float degrees = (u - 0.5f) * 360;
        // Costs 14 calls of the form for a single point, and more if that form is itself a band.
        return spotOn(form, degrees, std::lerp(from.at(degrees), to.at(degrees), v), lift);
    };
}

Form piping(const Form& form, float v, float radius) {
    return [=](float u, float around) {
        const Spot spot = form(u, v);
        // At the two ends of u the step is taken to one side only, as a form need not reach beyond
        // them.
        const Vector3 ahead = form(std::min(u + 0.01f, 1.0f), v).position - form(std::max(u - 0.01f, 0.0f), v).position;
        const Vector3 aside = glm::normalize(glm::cross(ahead, spot.normal));
        const Vector3 out = spot.normal * std::cos(around * turn) + aside * std::sin(around * turn);
        return Spot{spot.position + out * radius, out};
    };
}

}  // namespace dorvo::girl
