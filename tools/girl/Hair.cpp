/*
 * Builds three hairstyles, mostly of locks: tubes led through a few points with a width each. Two
 * helpers give those points by the angle around her head, scalp() on the head and hanging() for
 * hair that falls free. Each style first calls addCrown(), which also ties what follows to the
 * head, then adds its side locks and the back, and changes the hold only where hair should move
 * with another bone.
 */
#include <glm/trigonometric.hpp>

#include "Parts.h"

namespace dorvo::girl {
namespace {

const Vector3 middle(0, 1.355f, 0.01f), radii(0.232f, 0.222f, 0.222f);

/// On the scalp: degrees around from the front, degrees down from the crown, and the width of a lock there.
Vector4 scalp(float around, float down, float width, float lift = 0.006f) {
    // Angle 0 looks along -z and 90 along +x, so 90 around and 90 down lies at x = 0.232 + 0.006 =
    // 0.238 and y = 1.355. A negative lift puts a place under the cap, where the roots are hidden.
    const float a = glm::radians(around), d = glm::radians(down);
    return {middle + Vector3(std::sin(d) * std::sin(a), std::cos(d), -std::sin(d) * std::cos(a)) * (radii + lift),
            width};
}

/// Where hair hangs free: at a distance from her axis and a height.
Vector4 hanging(float around, float distance, float height, float width) {
    const float a = glm::radians(around);
    return {std::sin(a) * distance, height, middle.z - std::cos(a) * distance * 0.95f, width};
}

/// With a ring of light around the crown, and another colour toward the tips.
Paint dyed(Color32 color, Color32 shine, Color32 tips, float tipsAt) {
    return [=](Vector3 at) {
        // The ring is full within 0.005 of the height 1.5 and gone 0.04 away from it, and it fades
        // to the sides between 0.21 and 0.24.
        const float ring = eased(0.04f, 0.005f, std::abs(at.y - 1.5f)) * eased(0.24f, 0.21f, std::abs(at.x));
        // The tips' colour begins 0.3 above tipsAt and is complete there; the shine goes on last,
        // over both.
        return mixed(mixed(color, tips, eased(tipsAt + 0.3f, tipsAt, at.y)), shine, ring * 0.8f);
    };
}

/// Every other lock lies deeper and is darker, or the back of her head would be one sheet.
Paint inLayer(int lock, const Paint& paint) {
    // This only darkens odd locks, by 9%. Their depth comes from the variable out in the styles,
    // which goes by the same parity.
    return [=](Vector3 at) { return mixed(paint.at(at), rgb(0x402050), lock % 2 * 0.09f); };
}

void addLock(Sculpture& it, const Paint& paint, std::vector<Vector4> points, float thickness = 0.3f) {
    it.add(tube(through(std::move(points)), thickness, middle), 6, 14, paint);
}

/// What all styles have: the cap and the fringe.
void addCrown(Sculpture& it, const Paint& paint) {
    it.hold = by(head);
    const Form whole = ball(middle, radii);
    // The ball is cut short by angle: at 0.36 of its length around u = ½, which leaves the face
    // open, and at 0.8 from 0.26 away, with a soft change between.
    it.add(
        [&](float u, float v) { return whole(u, v * std::lerp(0.36f, 0.8f, eased(0.12f, 0.26f, std::abs(u - 0.5f)))); },
        28, 12, paint);
    struct Strand {
        float around, tip, sweep, width;
    };
    // Each strand starts nearer the middle than it ends. The first runs from -30° under the cap
    // through -42.5°, -50° and -52° to its tip at -58°, 100° down, where its width is 0.
    for (auto [around, tip, sweep, width] : {Strand{-50, 100, -8, 0.044f},
                                             {50, 100, 9, 0.044f},
                                             {-30, 86, -13, 0.056f},
                                             {29, 84, 15, 0.058f},
                                             {-12, 89, -5, 0.05f},
                                             {5, 94, 5, 0.052f}})
        addLock(it, paint,
                {scalp(around * 0.6f, 6, 0.008f, -0.012f), scalp(around * 0.85f, 30, width * 0.7f),
                 scalp(around, 54, width, 0.012f), scalp(around + sweep * 0.25f, tip - 13, width * 0.84f, 0.008f),
                 scalp(around + sweep, tip, 0, -0.002f)});
}

/// The two locks that frame her face.
void addSideLocks(Sculpture& it, const Paint& paint, float length) {
    for (float side : {-1.0f, 1.0f})
        addLock(it, paint,
                {scalp(side * 60, 12, 0.01f, -0.012f), scalp(side * 66, 48, 0.048f, 0.012f),
                 scalp(side * 70, 86, 0.05f, 0.012f), hanging(side * 68, 0.232f, 1.25f, 0.036f),
                 hanging(side * 56, 0.19f, 1.25f - length, 0)},
                0.5f);
}

void tails(Sculpture& it) {
    const Paint paint = dyed(rgb(0xfba3c3), rgb(0xffdce9), rgb(0xffc6d4), 0.9f);
    addCrown(it, paint);
    addSideLocks(it, paint, 0.11f);
    for (float around = 100; around <= 260; around += 32)
        addLock(it, paint,
                {scalp(around, 6, 0.008f, -0.012f), scalp(around, 45, 0.058f), scalp(around, 85, 0.074f),
                 scalp(around, 122, 0.058f), hanging(around, 0.135f, 1.13f, 0)},
                0.25f);
    // They are tied low enough for the brim of a hat.
    const std::vector<Vector4> locks[] = {{{0.2f, 1.39f, 0.05f, 0.018f},
                                           {0.285f, 1.405f, 0.06f, 0.036f},
                                           {0.34f, 1.315f, 0.07f, 0.062f},
                                           {0.338f, 1.175f, 0.07f, 0.068f},
                                           {0.308f, 1.05f, 0.065f, 0.048f},
                                           {0.318f, 0.96f, 0.06f, 0.024f},
                                           {0.365f, 0.915f, 0.06f, 0}},
                                          {{0.21f, 1.4f, 0.04f, 0.015f},
                                           {0.303f, 1.415f, 0.035f, 0.024f},
                                           {0.365f, 1.325f, 0.025f, 0.038f},
                                           {0.372f, 1.195f, 0.02f, 0.036f},
                                           {0.375f, 1.1f, 0.025f, 0.022f},
                                           {0.415f, 1.045f, 0.03f, 0}}};
    for (float side : {-1.0f, 1.0f}) {
        // Above 1.43 a tail keeps to the head, below 1.25 it swings with its own bone, and between
        // them it bends.
        it.hold = between(head, 1.43f, onSide(tailL, side), 1.25f);
        for (const std::vector<Vector4>& lock : locks) it.add(onSide(tube(through(lock), 0.95f), side), 10, 18, paint);
        // The ties sit at the root, so they follow the head alone.
        it.hold = by(head);
        it.addBall({side * 0.25f, 1.442f, 0.005f}, 0.031f, rgb(0x8fd8f5));
        it.addBall({side * 0.268f, 1.394f, -0.008f}, 0.026f, white);
    }
}

void longHair(Sculpture& it) {
    const Paint paint = dyed(rgb(0xa384dc), rgb(0xdfcffa), rgb(0xe0b2ec), 0.8f);
    addCrown(it, paint);
    addSideLocks(it, paint, 0.24f);
    // Set after the crown and the side locks, so that those stay with the head while the back hair
    // passes over to the chest between 1.25 and 0.95.
    it.hold = between(head, 1.25f, chest, 0.95f);
    for (int i = 0; i < 9; ++i) {
        // Lower down the locks gather behind her: the angles 92 to 268 shrink toward 180 and
        // become about 115 to 245.
        const float around = 92 + i * 22.0f, behind = 180 + (around - 180) * 0.74f;
        const float out = i % 2 ? 0 : 0.012f;
        addLock(it, inLayer(i, paint),
                {scalp(around, 6, 0.008f, -0.012f), scalp(around, 45, 0.05f), scalp(around, 90, 0.066f, 0.008f + out),
                 hanging((around + behind) / 2, 0.224f + out, 1.15f, 0.064f),
                 hanging(behind, 0.231f + out, 0.96f, 0.056f), hanging(behind, 0.275f, 0.8f + i % 2 * 0.03f, 0)},
                0.45f);
    }
}

// The hold stays with the head throughout. The back locks curl in at their ends, where the
// distance falls from about 0.25 to 0.16.
void bob(Sculpture& it) {
    const Paint paint = dyed(rgb(0xb87a52), rgb(0xedc398), rgb(0xd49a6a), 1.05f);
    addCrown(it, paint);
    addSideLocks(it, paint, 0.1f);
    for (int i = 0; i < 9; ++i) {
        const float around = 88 + i * 23.0f, out = i % 2 ? 0 : 0.008f;
        addLock(it, inLayer(i, paint),
                {scalp(around, 6, 0.008f, -0.012f), scalp(around, 42, 0.05f), scalp(around, 80, 0.066f, 0.012f + out),
                 hanging(around, 0.252f + out, 1.26f, 0.068f), hanging(around, 0.224f + out, 1.165f, 0.054f),
                 hanging(around, 0.16f, 1.125f, 0)},
                0.45f);
    }
    // The normal is taken 2° higher than the place, which tips the flower slightly up.
    it.addFlower({scalp(-48, 64, 0, 0.031f), glm::normalize(Vector3(scalp(-48, 62, 0)) - middle)}, 0.042f, white, gold);
}

}  // namespace

std::vector<Part> hairs() { return {{"tails", tails}, {"long", longHair}, {"bob", bob}}; }

}  // namespace dorvo::girl
