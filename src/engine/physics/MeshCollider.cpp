/*
 * Answers rays and overlaps for a mesh through a FacetTree, which is built when first asked for
 * and again when the version of the geometry changes. Both queries carry the question into the
 * axes of the mesh, let the tree drop the boxes that can't matter, test the triangles that remain,
 * and keep one result: the nearest hit, or the deepest overlap. Results are in world space.
 */
#include "engine/physics/MeshCollider.h"

#include <cmath>
#include <glm/geometric.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/matrix.hpp>

#include "engine/drawing/renderers/MeshRenderer.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {
namespace {

using Box = FacetTree::Box;

constexpr float seam = 1e-4f;  // neighbours overlap by so much, or a ray might slip between them

Facet moved(const Matrix& matrix, Facet triangle) {
    for (Vector3& corner : triangle.corners) corner = Vector3(matrix * Vector4(corner, 1));
    return triangle;
}

// Narrows the stretch of the ray that lies between each pair of sides. It starts at 0, so a box
// wholly behind the origin ends with leave below enter.
bool passesThrough(const Ray& ray, const Box& box) {
    float enter = 0, leave = INFINITY;
    for (int axis = 0; axis < 3; ++axis) {
        float low = box.lowest[axis] - seam - ray.origin[axis], high = box.highest[axis] + seam - ray.origin[axis];
        // Along this axis the ray never moves, so it's between the two sides all the way or not at
        // all; dividing by 0 could give a NaN.
        if (ray.direction[axis] == 0) {
            if (low > 0 || high < 0) return false;
            continue;
        }
        // From origin 0, sides at 4 and 8 with direction 2 are met at 2 and 4. A negative
        // direction swaps them, hence the min and max below.
        low /= ray.direction[axis], high /= ray.direction[axis];
        enter = std::max(enter, std::min(low, high));
        leave = std::min(leave, std::max(low, high));
    }
    return enter <= leave;
}

/// Its normal faces the ray, and has any length.
std::optional<Collider::Hit> castAt(const Ray& ray, const Facet& triangle) {
    const auto& [a, b, c] = triangle.corners;
    Vector3 normal = glm::cross(b - a, c - a);
    float facing = glm::dot(normal, ray.direction);
    // The ray runs along the plane of the triangle, or the triangle has no area.
    if (facing == 0) return std::nullopt;
    float distance = glm::dot(normal, a - ray.origin) / facing;
    // Written as a negation so that a NaN is refused as well.
    if (!(distance >= 0)) return std::nullopt;
    Vector3 point = ray.at(distance);
    auto isWithin = [&](Vector3 from, Vector3 to) {
        // Divided by the normal's squared length, the left side would be the point's share of the
        // triangle opposite that edge: 0 on the edge, 1 at the far corner. So the seam is a
        // ten-thousandth of the triangle's height, whatever its size.
        return glm::dot(glm::cross(to - from, point - from), normal) >= -seam * glm::dot(normal, normal);
    };
    if (!isWithin(a, b) || !isWithin(b, c) || !isWithin(c, a)) return std::nullopt;
    return Collider::Hit{distance, facing < 0 ? normal : -normal};
}

/// How far a shape reaches along the axes of the mesh.
Box boxIn(const Matrix& toMesh, const Shape& shape) {
    Box box;
    for (int axis = 0; axis < 3; ++axis) {
        // One row of the matrix: the mesh coordinate of a world point is its dot product with
        // this, plus the translation. The extremes are therefore at the shape's farthest points
        // both ways.
        Vector3 along(toMesh[0][axis], toMesh[1][axis], toMesh[2][axis]);
        box.lowest[axis] = glm::dot(along, shape.farthest(-along)) + toMesh[3][axis];
        box.highest[axis] = glm::dot(along, shape.farthest(along)) + toMesh[3][axis];
    }
    return box;
}

// Boxes that only touch count as meeting, so a flat triangle's box without thickness isn't lost.
bool meet(const Box& a, const Box& b) {
    return glm::all(glm::lessThanEqual(a.lowest, b.highest)) && glm::all(glm::lessThanEqual(b.lowest, a.highest));
}

}  // namespace

const FacetTree& MeshCollider::tree() const {
    const MeshRenderer* shown = sharedMesh ? nullptr : sceneObject().get<MeshRenderer>();
    const Ref<Mesh>& mesh = shown ? shown->mesh() : sharedMesh;
    // 0 stands for no mesh and matches the empty tree at the start. Only versions are compared, so
    // two meshes that follow each other here must differ in theirs.
    std::uint64_t version = mesh ? mesh->geometry().version : 0;
    if (version != treeAsOf_) tree_ = mesh ? FacetTree(mesh->geometry()) : FacetTree();
    treeAsOf_ = version;
    return tree_;
}

Matrix MeshCollider::meshToWorld() const { return glm::translate(transform().localToWorld(), center()); }

Shape MeshCollider::shape() const {
    Box box = tree().bounds();
    Matrix toWorld = meshToWorld();
    // The tree's box, carried into the world with its scale and any slant. A box from 2 to 6 along
    // an axis has its center at 4 and a half of 2.
    Shape shape{Vector3(toWorld * Vector4((box.lowest + box.highest) / 2.0f, 1))};
    for (int axis = 0; axis < 3; ++axis)
        shape.halves[axis] = Vector3(toWorld[axis]) * ((box.highest[axis] - box.lowest[axis]) / 2);
    return shape;
}

std::vector<Facet> MeshCollider::triangles() const {
    Matrix toWorld = meshToWorld();
    std::vector<Facet> all = tree().triangles();
    for (Facet& triangle : all) triangle = moved(toWorld, triangle);
    return all;
}

std::optional<Collider::Hit> MeshCollider::cast(const Ray& ray) const {
    // Distances along the ray stay what they are, because its direction is scaled too.
    const auto [toMesh, extent] = Frame(meshToWorld());
    // The direction has a last component of 0, so that the translation leaves it alone. Boxes and
    // corners are multiplied by the extent to be comparable with this ray.
    Ray own{Vector3(toMesh * Vector4(ray.origin, 1)), Vector3(toMesh * Vector4(ray.direction, 0))};
    std::optional<Hit> nearest;
    tree().search([&](const Box& box) { return passesThrough(own, {box.lowest * extent, box.highest * extent}); },
                  [&](Facet triangle) {
                      for (Vector3& corner : triangle.corners) corner *= extent;
                      std::optional<Hit> hit = castAt(own, triangle);
                      if (hit && (!nearest || hit->distance < nearest->distance)) nearest = hit;
                  });
    // Normals go back by the transpose of the inverse, which keeps them upright on their surface
    // under uneven scale. They get length 1 only here, once for the nearest.
    if (nearest) nearest->normal = glm::normalize(Vector3(glm::transpose(toMesh) * Vector4(nearest->normal, 0)));
    return nearest;
}

std::optional<Overlap> MeshCollider::overlapOf(const Shape& other) const {
    Matrix toWorld = meshToWorld();
    const auto [toMesh, extent] = Frame(toWorld);
    Box around = boxIn(toMesh, other);
    std::optional<Overlap> deepest;
    tree().search([&](const Box& box) { return meet({box.lowest * extent, box.highest * extent}, around); },
                  [&](const Facet& triangle) {
                      // The boxes are compared in the mesh's axes, but the exact test is done in
                      // the world, where the other shape is given.
                      std::optional<Overlap> where = overlap(other, moved(toWorld, triangle));
                      if (where && (!deepest || where->depth > deepest->depth)) deepest = where;
                  });
    return deepest;
}

void MeshCollider::describe(ClassOf<MeshCollider>& it) {
    it.extends<Collider>();
    it.field("sharedMesh", &MeshCollider::sharedMesh);
}
DORVO_CLASS(MeshCollider);

}  // namespace dorvo
