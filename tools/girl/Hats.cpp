/*
 * Builds four hats, each shaped around the origin and then tilted and moved onto the head. Each
 * sets the hold to the head before it adds a form, as vertices get their weights from the hold of
 * that moment.
 */
#include "Parts.h"

namespace dorvo::girl {
namespace {

void bow(Sculpture& it) {
    it.hold = by(head);
    it.addBow({0.06f, 1.6f, -0.03f}, 0.17f, rgb(0xf5566e), {25, 0, -14});
}

void straw(Sculpture& it) {
    const Color32 wheat = rgb(0xf7dc9c), ribbon = rgb(0xf5788f);
    auto worn = [](const Form& form) { return placed(form, {0, 1.505f, 0.03f}, {15, 0, 3}); };
    const Form dome =
        turned({{0, 0.232f, 0.228f, 0}, {0.08f, 0.215f, 0.21f, 0}, {0.145f, 0.15f, 0.15f, 0}, {0.17f, 0, 0, 0}});
    it.hold = by(head);
    it.add(worn(dome), 28, 8, wheat);
    it.add(worn(ball(Vector3(0), {0.41f, 0.014f, 0.39f})), 36, 8, wheat);
    // The ribbon is cut from the dome before it is placed, as its heights count from the dome's
    // own base; the lift of 0.005 keeps it clear of the straw.
    it.add(worn(band(dome, 0.012f, 0.062f, 0.005f)), 28, 1, ribbon);
    const Spot front = worn(dome)(0.6f, 0.24f);
    it.addFlower({front.position + front.normal * 0.012f, front.normal}, 0.055f, white, gold);
}

void beret(Sculpture& it) {
    const Color32 red = rgb(0xe0526b);
    auto worn = [](const Form& form) { return placed(form, {0.035f, 1.555f, 0.03f}, {14, 0, -12}); };
    it.hold = by(head);
    it.add(worn(ball({0, 0.015f, 0}, {0.255f, 0.085f, 0.245f})), 28, 10, red);
    it.add(worn(ball({0, 0.112f, 0}, {0.014f, 0.03f, 0.014f})), 8, 5, red);
}

void crown(Sculpture& it) {
    auto worn = [](const Form& form) { return placed(form, {0, 1.552f, 0}, {3, 0, 0}); };
    const Form cone = turned({{0, 0.088f, 0.088f, 0}, {0.14f, 0.125f, 0.125f, 0}});
    // Makes six peaks: at 0° the height is 0.075 + 0.055 = 0.13, at 30° it is 0.075. Adding 360
    // keeps the remainder positive for angles from -180.
    auto points = [](float degrees) { return 0.075f + std::abs(std::fmod(degrees + 360, 60.0f) - 30) / 30 * 0.055f; };
    const Form outside = worn(band(cone, 0.0f, points));
    it.hold = by(head);
    it.add(outside, 24, 2, gold);
    // The inner wall is the same band 0.007 further in with its normals reversed, which makes the
    // triangles face inward.
    it.add([&](float u,
               float v) { return Spot{outside(u, v).position - outside(u, v).normal * 0.007f, -outside(u, v).normal}; },
           24, 2, rgb(0xf0b040));
    it.add(piping(worn(cone), 0.16f, 0.009f), 24, 4, white);
    for (int i = 0; i < 6; ++i) {
        // Steps of a sixth meet the peaks; i = 3 is the one in front.
        it.addBall(outside(i / 6.0f, 1).position, 0.013f, white);
        it.addBall(outside(i / 6.0f, 0.48f).position, 0.016f, i % 2 ? rgb(0xfa6490) : rgb(0x7fd0f5));
    }
}

}  // namespace

std::vector<Part> hats() { return {{"bow", bow}, {"straw", straw}, {"beret", beret}, {"crown", crown}}; }

}  // namespace dorvo::girl
