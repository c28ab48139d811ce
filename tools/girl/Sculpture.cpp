/*
 * Turns forms into one mesh with a normal and bone weights for each vertex. Balls, bows and
 * flowers are forms too and end in add(), which samples a form on a grid, paints each point and
 * asks the current hold for its weights. So the hold has to be set first, and vertices, normals
 * and weights must grow together, since they are read by the same index.
 */
#include "Sculpture.h"

namespace dorvo::girl {

Color32 mixed(Color32 one, Color32 other, float part) {
    // Adding ½ rounds to the nearest: 255 moved toward 64 by 0.09 is 237.81 and gives 238.
    auto mix = [part](float a, float b) { return int(std::lerp(a, b, part) + 0.5f); };
    return {mix(one.r, other.r), mix(one.g, other.g), mix(one.b, other.b), mix(one.a, other.a)};
}

void Sculpture::add(const Form& form, int around, int along, const Paint& paint) {
    auto addTriangle = [this](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        const Vector3 corner = mesh.vertices[a].position;
        const Vector3 facing = glm::cross(mesh.vertices[b].position - corner, mesh.vertices[c].position - corner);
        // Where a row shrinks to a point, as at the tip of a lock, triangles have no area and are
        // left out.
        if (glm::length(facing) < 1e-9f) return;
        // The order of corners follows the normals, so mirrored forms and reversed normals need no
        // care by the caller.
        if (glm::dot(facing, mesh.normals[a] + mesh.normals[b] + mesh.normals[c]) < 0) std::swap(b, c);
        mesh.addTriangle(a, b, c);
    };
    for (int row = 0; row <= along; ++row)
        for (int column = 0; column <= around; ++column) {
            const auto [position, normal] = form(float(column) / around, float(row) / along);
            // The vertex before is in the same column one row earlier. In row 0 the subtraction
            // wraps around, but the result is used only from row 1 on.
            const std::uint32_t here = mesh.add({position, paint.at(position)}), before = here - around - 1;
            mesh.normals.push_back(normal);
            weights.push_back(hold(position));
            if (row > 0 && column > 0) addTriangle(before - 1, before, here), addTriangle(before - 1, here, here - 1);
        }
}

int Sculpture::bonesNeeded() const {
    auto isOfFace = [](const BoneWeight& weight) { return std::ranges::max(weight.bones) >= firstOfFace; };
    return std::ranges::any_of(weights, isOfFace) ? boneCount : firstOfFace;
}

void Sculpture::addBall(Vector3 center, float radius, Color32 color) {
    const int steps = radius < 0.02f ? 4 : 7;
    add(ball(center, Vector3(radius)), steps * 2, steps, color);
}

void Sculpture::addBow(Vector3 center, float size, Color32 color, Vector3 degrees) {
    auto ribbon = [size](std::vector<Vector4> points, float thickness) {
        // Scales the width in w along with the place, so a bow keeps its proportions at any size.
        for (Vector4& point : points) point *= size;
        return tube(through(points), thickness, {0, 0, 10});
    };
    const Form loop = ribbon({{0, 0, 0, 0.1f},
                              {0.4f, 0.06f, 0, 0.32f},
                              {0.78f, 0.13f, 0.04f, 0.44f},
                              {0.98f, 0.16f, 0.06f, 0.3f},
                              {1.04f, 0.17f, 0.06f, 0}},
                             0.45f);
    const Form end =
        ribbon({{0, 0, 0, 0.08f}, {0.26f, -0.45f, 0, 0.17f}, {0.44f, -0.85f, 0, 0.2f}, {0.56f, -1.02f, 0, 0}}, 0.35f);
    for (float side : {-1.0f, 1.0f}) {
        // Mirrored first and placed after, so both sides share one tilt.
        add(placed(onSide(loop, side), center, degrees), 8, 8, color);
        add(placed(onSide(end, side), center, degrees), 6, 6, color);
    }
    add(placed(ball({0, 0, -0.08f * size}, Vector3(0.22f * size)), center, degrees), 8, 5,
        mixed(color, rgb(0x802040), 0.12f));
}

void Sculpture::addFlower(const Spot& spot, float size, Color32 petals, Color32 heart) {
    // The normal must not point straight up or down: the cross product would be zero and have no
    // direction.
    const Vector3 right = glm::normalize(glm::cross(spot.normal, Vector3(0, 1, 0))),
                  up = glm::cross(right, spot.normal);
    auto disc = [&](float radius, float waves, float lift, float facing = 1) {
        return [=](float u, float v) {
            // The cosine's size peaks every 72°, which makes five petals: full reach at 0° and,
            // with waves of 0.55, only 0.45 of it at 36°.
            const float angle = u * 6.2831853f,
                        reach = radius * v * (1 - waves + waves * std::abs(std::cos(angle * 2.5f)));
            return Spot{spot.position + (right * std::sin(angle) + up * std::cos(angle)) * reach + spot.normal * lift,
                        spot.normal * facing};
        };
    };
    add(disc(size, 0.55f, 0), 25, 1, petals);
    add(disc(size, 0.55f, 0, -1), 25, 1, petals);  // or the ink of her outline would show from behind
    add(disc(size * 0.3f, 0, 0.002f), 7, 1, heart);
}

}  // namespace dorvo::girl
