/*
 * Gives the measures of her body and builds two parts from them, the face and the limbs. The
 * torso, the limbs' paths and their holds also serve as the ground on which clothes are laid, so a
 * changed number here moves the cloth along with the skin. A part sets `hold` before it adds a
 * form, because that decides which bones the new vertices follow.
 */
#include "Parts.h"

namespace dorvo::girl {

// Rings are {height, half width, half depth, shift along z}, from the bottom up; `turned` puts the
// front at negative z.
Form torso() {
    return turned({{0.8f, 0.105f, 0.082f, 0},
                   {0.87f, 0.092f, 0.074f, 0},
                   {0.95f, 0.106f, 0.086f, -0.004f},
                   {1.02f, 0.116f, 0.082f, -0.002f},
                   {1.075f, 0.108f, 0.06f, 0.002f},
                   {1.105f, 0.048f, 0.041f, 0.004f},
                   {1.14f, 0.036f, 0.036f, 0.004f},
                   {1.2f, 0.036f, 0.036f, 0.004f}});
}

Path arm() {
    return through({{0.085f, 1.062f, 0, 0.026f},
                    {0.135f, 1.03f, 0, 0.036f},
                    {0.19f, 0.91f, 0.005f, 0.029f},
                    {0.228f, 0.842f, 0, 0.028f},
                    {0.262f, 0.785f, -0.005f, 0.021f}});
}

Path leg() {
    return through({{0.056f, 0.7f, 0, 0.056f},
                    {0.058f, 0.55f, 0, 0.054f},
                    {0.055f, 0.39f, -0.004f, 0.042f},
                    {0.056f, 0.28f, 0.004f, 0.044f},
                    {0.055f, 0.13f, 0.004f, 0.031f},
                    {0.055f, 0.04f, 0.004f, 0.029f}});
}

Hold torsoHold() { return between(hips, 0.84f, chest, 0.96f); }
// The blend is centred on the bend of the arm: (0.945 + 0.875) / 2 = 0.91, the height of the
// path's third point.
Hold armHold(float side) { return between(onSide(armL, side), 0.945f, onSide(forearmL, side), 0.875f); }

Form around(const Path& limb, float from, float to, float wider) {
    return tube([=](float along) { return limb(std::lerp(from, to, along)) + Vector4(0, 0, 0, wider); });
}

namespace {

void face(Sculpture& it) {
    const Form skull = turned({{1.132f, 0, 0, -0.05f},
                               {1.143f, 0.07f, 0.068f, -0.042f},
                               {1.182f, 0.155f, 0.14f, -0.022f},
                               {1.245f, 0.206f, 0.183f, -0.008f},
                               {1.33f, 0.218f, 0.198f, 0},
                               {1.42f, 0.205f, 0.192f, 0},
                               {1.5f, 0.14f, 0.135f, 0},
                               {1.54f, 0, 0, 0}});
    constexpr int steps = 32;
    it.hold = byFace();
    it.add(skull, steps, 18, white);
    for (std::size_t i = 0; i < it.mesh.vertices.size(); ++i) {
        // The picture lies flat on the front, and its empty rim is drawn around the back.
        Vertex& vertex = it.mesh.vertices[i];
        // Relies on rows of `steps` + 1 vertices and on the skull being the first form in the
        // mesh. Columns 0 to 7 get 0, columns 25 to 32 get 1, and those between follow x.
        const float u = float(i % (steps + 1)) / steps;
        vertex.uv = {u < 0.25f   ? 0
                     : u > 0.75f ? 1
                                 : 0.5f + vertex.position.x / faceSide,
                     (vertex.position.y - faceBottom) / faceSide};
        // Shade under the cheeks would make her look tired.
        it.mesh.normals[i] = glm::normalize(it.mesh.normals[i] * Vector3(1, 0.45f, 1));
    }
}

void limbs(Sculpture& it) {
    it.hold = torsoHold();
    // Drawn in by 0.002, while a bodice stands out by 0.004, so the skin stays under the cloth.
    it.add(band(torso(), 0.98f, 1.19f, -0.002f), 16, 10,
           [](Vector3 at) { return mixed(skinColor, rgb(0xf2bcae), eased(1.095f, 1.135f, at.y)); });
    for (float side : {-1.0f, 1.0f}) {
        it.hold = armHold(side);
        it.add(onSide(tube(arm()), side), 10, 12, skinColor);
        it.add(onSide(ball({0.286f, 0.757f, -0.006f}, {0.026f, 0.046f, 0.03f}, {0, 0, 44}), side), 10, 7, skinColor);
        it.add(onSide(ball({0.262f, 0.753f, -0.026f}, {0.011f, 0.023f, 0.011f}, {15, 0, 0}), side), 6, 4, skinColor);
        it.hold = by(onSide(legL, side));
        it.add(onSide(tube(leg()), side), 12, 12, [](Vector3 at) {
            // The tint is 0.6 at height 0.4 and gone 0.08 above or below it; at 0.44 it is 0.3.
            return mixed(skinColor, rgb(0xffcfc4), eased(0.08f, 0, std::abs(at.y - 0.4f)) * 0.6f);
        });
    }
}

}  // namespace

std::vector<Part> bodyParts() { return {{"face", face}, {"limbs", limbs}}; }

}  // namespace dorvo::girl
