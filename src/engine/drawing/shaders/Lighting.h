#pragma once
#include <glm/geometric.hpp>
#include <glm/mat3x3.hpp>

#include "engine/drawing/Material.h"

/// What the shaders of characters and scenes have in common.
namespace dorvo::lighting {

/// A family of shaders comes in three levels, which the endings of their names tell apart.
enum class Level { low, medium, high };
inline constexpr std::pair<Level, const char*> levels[] = {
    {Level::high, ""}, {Level::medium, "_m"}, {Level::low, "_l"}};

inline constexpr int solidQueue = 2000, seeThroughQueue = 3000;

inline float saturated(float value) { return value > 0 ? std::min(value, 1.0f) : 0; }
/// From 0 to 1 between two values, without a kink.
inline float eased(float from, float to, float value) {
    float part = saturated((value - from) / (to - from));
    return part * part * (3 - 2 * part);
}
inline Vector3 unit(Vector3 vector) { return vector * (1 / std::sqrt(glm::dot(vector, vector) + 1e-30f)); }

// Colours are worked on as three numbers from 0 to 1.
inline Vector3 rgb(Color color) { return {color.r, color.g, color.b}; }
inline Vector3 rgb(Color32 color) { return Vector3(color.r, color.g, color.b) * (1 / 255.0f); }
inline void setRgb(Color32& color, Vector3 to) {
    color = {int(saturated(to.r) * 255 + 0.5f), int(saturated(to.g) * 255 + 0.5f), int(saturated(to.b) * 255 + 0.5f),
             color.a};
}

/// Toward the light: "_WorldLightDir", or else high up at the left of a camera that looks along z.
inline Vector3 lightOf(const Material& material) {
    Vector3 given = material.get("_WorldLightDir").vector4();
    return unit(given == Vector3(0) ? Vector3(-0.45f, 0.6f, -0.66f) : given);
}

/// Turns the normals of an item's mesh into the world.
class Normals {
public:
    explicit Normals(const DrawItem& item) : mesh_(item.mesh) {
        const glm::mat3 axes(item.toWorld);
        toWorld_ = {glm::cross(axes[1], axes[2]), glm::cross(axes[2], axes[0]), glm::cross(axes[0], axes[1])};
        if (glm::dot(axes[0], toWorld_[0]) < 0) toWorld_ = -toWorld_;
    }
    Vector3 operator[](std::size_t vertex) const { return unit(toWorld_ * mesh_->normal(vertex)); }

private:
    const VertexList* mesh_;
    glm::mat3 toWorld_;
};

}  // namespace dorvo::lighting
