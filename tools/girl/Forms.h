#pragma once
#include <functional>
#include <glm/geometric.hpp>
#include <vector>

#include "engine/object/Math.h"

/// The sample game's girl. She stands at the origin, is 1.6 tall, and faces a camera that looks along z.
namespace dorvo::girl {

struct Spot {
    Vector3 position, normal;
};
/// A curved sheet. `u` goes around it and `v` along it, both from 0 to 1.
using Form = std::function<Spot(float u, float v)>;
/// Places with a radius, from 0 to 1.
using Path = std::function<Vector4(float along)>;

/// Smoothly through all of them.
Path through(std::vector<Vector4> points);

/// Waves around a form, which grow along it.
struct Folds {
    int count = 0;
    float depth = 0;
};
/// Around the y-axis, through rings of {height, half the width, half the depth, z of the middle}. Its front is at u =
/// ½.
Form turned(std::vector<Vector4> rings, Folds folds = {});
/// Along a path. It is pressed to `thickness` of its width on the side that looks at `inside`.
Form tube(const Path& path, float thickness = 1, Vector3 inside = {0, 1, 10});
Form ball(Vector3 center, Vector3 radii, Vector3 degrees = Vector3(0));

/// The same, turned about the origin and then moved.
Form placed(const Form& form, Vector3 position, Vector3 degrees = Vector3(0));
/// On the left for -1.
Form onSide(const Form& form, float side);

/// A height for each angle from the front, in degrees from -180 to 180.
struct Height {
    Height(float everywhere) : at([everywhere](float) { return everywhere; }) {}
    template <std::invocable<float> F>
    Height(F function) : at(function) {}
    std::function<float(float degrees)> at;
};
/// Of a form that only rises or only falls: the spot at an angle and a height, and a little above its surface.
Spot spotOn(const Form& form, float degrees, float height, float lift = 0);
/// What lies between two heights on such a form.
Form band(const Form& form, const Height& from, const Height& to, float lift = 0);
/// A cord that runs around a form.
Form piping(const Form& form, float v, float radius);

/// From 0 to 1 between two values, without a kink.
float eased(float from, float to, float value);

}  // namespace dorvo::girl
