/*
 * Finds the ground on which a walker can go, in two stages. solidsOf() strips a scene's text down
 * to what can bring a collider, builds the objects and gathers their shapes and mesh triangles.
 * graph() makes all of these into triangles and passes them through Recast: cells, free cells,
 * regions, outlines, polygons. The Builder's steps each use what the one before left in its
 * fields, so their order is fixed. Any step that fails throws.
 */
#include "Graphs.h"

#include <recastnavigation/Recast.h>

#include <cmath>
#include <cstring>
#include <glm/geometric.hpp>
#include <glm/gtc/constants.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/gtc/type_ptr.hpp>
#include <iterator>
#include <memory>
#include <numeric>

#include "engine/assets/Resources.h"
#include "engine/assets/SceneFile.h"
#include "engine/data/Json.h"
#include "engine/object/Collections.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/MeshCollider.h"
#include "scene/paths/DorvoPathFollowControl.h"

namespace dorvo::packing {
namespace {

// The scene -----------------------------------------------------------------------------------------------------------

constexpr std::string_view keysThatCount[] = {
    "name",        "from",           "active",          "children",     "Transform",
    "BoxCollider", "SphereCollider", "CapsuleCollider", "MeshCollider", "DorvoPathFollowControl"};

// Edits the parsed text in place, down through lists and children. Anything that is neither a list
// nor a dictionary, such as missing children, ends the descent.
void keepSolids(const Value& objects) {
    if (Ref<List> list = objects.as<List>())
        for (const Value& object : list->items) keepSolids(object);
    Ref<Dictionary> object = objects.as<Dictionary>();
    if (!object) return;
    bool meshCounts = !object->get("MeshCollider").isNone();
    // Goes through a copy of the entries, because the loop removes from the original.
    for (const auto& [key, value] : ValueMap(object->entries))
        if (std::ranges::count(keysThatCount, key.text()) == 0 && !(meshCounts && key.text() == "MeshRenderer"))
            object->remove(key);
    keepSolids(object->get("children"));
}

// An inactive object, or a role that follows paths, ends the descent, so nothing below it counts
// either.
void gather(const SceneObject& object, Solids& solids) {
    if (!object.isActive() || object.get<DorvoPathFollowControl>()) return;
    for (const Ref<Collider>& collider : object.getAll<Collider>()) {
        if (!collider->isEnabled() || collider->isTrigger || as<CharacterController>(collider)) continue;
        if (Ref<MeshCollider> mesh = as<MeshCollider>(collider))
            std::ranges::copy(mesh->triangles(), std::back_inserter(solids.triangles));
        else
            solids.shapes.push_back(collider->shape());
    }
    for (int i = 0; i < object.transform().childCount(); ++i)
        gather(object.transform().child(i)->sceneObject(), solids);
}

// Triangles -----------------------------------------------------------------------------------------------------------

class Triangles {
public:
    void add(const Shape& solid) { solid.radius > 0 ? addRound(solid) : addBox(solid); }
    // Facets of meshes have no known outside and are all turned upwards, so one that faced down
    // can become ground as well.
    void add(const Facet& one) { addTriangle(one.corners[0], one.corners[1], one.corners[2], {0, 1, 0}); }
    // All corners as one row of floats, three to each. Needs at least one corner, which graph()
    // ensures by refusing empty solids.
    const float* numbers() const { return &corners_.front().x; }
    int cornerCount() const { return static_cast<int>(corners_.size()); }

private:
    /// Ground is what faces up, so each is turned outwards, however its solid was mirrored.
    void addTriangle(Vector3 a, Vector3 b, Vector3 c, Vector3 outwards) {
        // With a at the origin, b at (1, 0, 0) and c at (0, 0, 1) the normal points down; if
        // outwards is up, b and c change places.
        if (glm::dot(glm::cross(b - a, c - a), outwards) < 0) std::swap(b, c);
        corners_.insert(corners_.end(), {a, b, c});
    }

    void addQuad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, Vector3 outwards) {
        addTriangle(a, b, c, outwards);
        addTriangle(a, c, d, outwards);
    }

    void addBox(const Shape& box) {
        for (int axis = 0; axis < 3; ++axis)
            for (Vector3 out : {box.halves[axis], -box.halves[axis]}) {
                Vector3 middle = box.center + out, u = box.halves[(axis + 1) % 3], v = box.halves[(axis + 2) % 3];
                // A box that is flat along this axis has no direction here, so up is taken and it
                // can still carry.
                addQuad(middle - u - v, middle + u - v, middle + u + v, middle - u + v,
                        out == Vector3(0) ? Vector3(0, 1, 0) : out);
            }
    }

    /// Rings around its long axis, none of them on the very middle, where both ends are equally far.
    void addRound(const Shape& solid) {
        // With 9 rings, ring 4 lies at 80 degrees from the axis and ring 5 at 100. An even number
        // would put one at 90.
        constexpr int rings = 9, sides = 16;
        Vector3 axis = solid.halves[0] + solid.halves[1] + solid.halves[2];
        Quaternion frame = lookRotation(axis);
        auto point = [&](int ring, int side) {
            float down = glm::pi<float>() * ring / rings, round = glm::two_pi<float>() * side / sides;
            Vector3 way(std::sin(down) * std::cos(round), std::sin(down) * std::sin(round), std::cos(down));
            // The solid's farthest point in a direction serves spheres and capsules alike. Between
            // rings 4 and 5 a capsule's points change from one end to the other, which makes its
            // straight wall.
            return solid.farthest(frame * way);
        };
        for (int ring = 0; ring < rings; ++ring)
            for (int side = 0; side < sides; ++side) {
                // The last side plus one is a full turn, which closes the ring. At both ends a
                // quad shrinks to a triangle, and its other half has no area.
                Vector3 a = point(ring, side), c = point(ring + 1, side + 1);
                addQuad(a, point(ring, side + 1), c, point(ring + 1, side), (a + c) / 2.0f - solid.center);
            }
    }

    std::vector<Vector3> corners_;
};

// The ground ----------------------------------------------------------------------------------------------------------

constexpr float cellsInRadius = 3, cellHeight = 0.1f;
// As many as 4000 by 4000. With a radius of 0.5 a cell is a sixth of a unit wide, so that is a
// square of about 666 units.
constexpr double mostCells = 16e6;

template <class T>
using Owned = std::unique_ptr<T, void (*)(T*)>;

void require(bool done, const char* step) {
    if (!done) throw ArgumentError(std::string("the graph failed at ") + step);
}

// T must have exactly the layout of Recast's items, as their bytes are copied.
template <class T>
std::vector<T> listOf(const void* items, int count) {
    std::vector<T> list(count);
    // An empty array may come as a null pointer, which memcpy must not get.
    if (count > 0) std::memcpy(static_cast<void*>(list.data()), items, count * sizeof(T));
    return list;
}

/// Triangles become columns of cells, the free ones among those regions, and their outlines polygons.
class Builder {
public:
    explicit Builder(const Walker& walker) : walker_(walker), cellWidth_(walker.radius / cellsInRadius) {}

    GraphFile build(const Solids& solids) {
        Triangles triangles;
        for (const Shape& solid : solids.shapes) triangles.add(solid);
        for (const Facet& triangle : solids.triangles) triangles.add(triangle);
        fillCells(triangles);
        findFreeCells();
        return polygons();
    }

private:
    // Rounded up, while the climb is rounded down, so that cells never allow more than the walker
    // can do. A height of 2 gives 20 cells.
    int headroom() const { return static_cast<int>(std::ceil(walker_.height / cellHeight)); }
    // The small addition keeps a whole step whole: 3.9999 from a division still gives 4, but 3.5
    // gives 3.
    int climb() const { return static_cast<int>(walker_.climb / cellHeight + 0.01f); }

    void fillCells(const Triangles& triangles) {
        Vector3 lowest, highest;
        rcCalcBounds(triangles.numbers(), triangles.cornerCount(), &lowest.x, &highest.x);
        // Gives the grid some height even over a single flat floor.
        highest.y += 1;
        Vector3 size = highest - lowest;
        // Comes before the sizes become integers and memory is taken. Written as a negated "less
        // than", it also refuses sizes that aren't numbers.
        if (!(double(size.x) * size.z / cellWidth_ / cellWidth_ < mostCells &&
              size.y / cellHeight < RC_SPAN_MAX_HEIGHT))
            throw ArgumentError("the scene is too large for walkers of this radius");
        int width = 0, depth = 0, count = triangles.cornerCount() / 3;
        rcCalcGridSize(&lowest.x, &highest.x, cellWidth_, &width, &depth);
        require(rcCreateHeightfield(&log_, *cells_, width, depth, &lowest.x, &highest.x, cellWidth_, cellHeight),
                "cells");

        // No corners are shared, so the indices simply count up.
        std::vector<int> order(triangles.cornerCount());
        std::iota(order.begin(), order.end(), 0);
        // All begin as not walkable, and only those that are flat enough get marked. Steep ones
        // still go into the cells, where they stand in the way.
        std::vector<unsigned char> kinds(count, RC_NULL_AREA);
        rcMarkWalkableTriangles(&log_, walker_.slope, triangles.numbers(), count * 3, order.data(), count,
                                kinds.data());
        require(rcRasterizeTriangles(&log_, triangles.numbers(), kinds.data(), count, *cells_, climb()), "triangles");
        // This filter can make cells walkable, and the two after it only take that away, so it has
        // to come first.
        rcFilterLowHangingWalkableObstacles(&log_, climb(), *cells_);
        rcFilterLedgeSpans(&log_, headroom(), climb(), *cells_);
        rcFilterWalkableLowHeightSpans(&log_, headroom(), *cells_);
    }

    void findFreeCells() {
        require(rcBuildCompactHeightfield(&log_, headroom(), climb(), *cells_, *free_), "free cells");
        // Three cells are one radius, since that is how the cell width was chosen. The graph may
        // then be walked as if by a point.
        require(rcErodeWalkableArea(&log_, static_cast<int>(cellsInRadius), *free_), "the room along walls");
        // Regions are grown from the distance field, so it must be built first. Isolated ones of
        // fewer than 8 cells are dropped, and those under 400 are merged into neighbours where
        // possible.
        require(rcBuildDistanceField(&log_, *free_) && rcBuildRegions(&log_, *free_, 0, 8, 400), "regions");
    }

    GraphFile polygons() {
        Owned<rcContourSet> outlines(rcAllocContourSet(), rcFreeContourSet);
        Owned<rcPolyMesh> mesh(rcAllocPolyMesh(), rcFreePolyMesh);
        Owned<rcPolyMeshDetail> fine(rcAllocPolyMeshDetail(), rcFreePolyMeshDetail);
        // Outlines may stray one cell from the true edge, and their edges are split at 12 units,
        // about 72 cells for a radius of 0.5.
        require(rcBuildContours(&log_, *free_, 1.0f, static_cast<int>(12 / cellWidth_), *outlines), "outlines");
        require(rcBuildPolyMesh(&log_, *outlines, GraphFile::mostCorners, *mesh), "polygons");
        // Recast counts an empty mesh as success, so this is checked apart: solids may be there
        // and yet leave no room to walk.
        if (mesh->npolys == 0) throw ArgumentError("there is no ground to walk on");
        // Heights are sampled every 6 cells, which is twice the radius, and may be off by one
        // cell's height.
        require(rcBuildPolyMeshDetail(&log_, *mesh, *free_, cellWidth_ * 6, cellHeight, *fine), "surfaces");
        // Everything is copied here, because Recast's own arrays are freed on return.
        return {{glm::make_vec3(mesh->bmin), glm::make_vec3(mesh->bmax), cellWidth_, cellHeight},
                listOf<std::array<std::uint16_t, 3>>(mesh->verts, mesh->nverts),
                listOf<GraphFile::Polygon>(mesh->polys, mesh->npolys),
                listOf<GraphFile::Surface>(fine->meshes, fine->nmeshes),
                listOf<Vector3>(fine->verts, fine->nverts),
                listOf<GraphFile::Triangle>(fine->tris, fine->ntris)};
    }

    Walker walker_;
    float cellWidth_;
    // False switches off Recast's log and timers.
    rcContext log_{false};
    Owned<rcHeightfield> cells_{rcAllocHeightfield(), rcFreeHeightField};
    Owned<rcCompactHeightfield> free_{rcAllocCompactHeightfield(), rcFreeCompactHeightfield};
};

}  // namespace

Solids solidsOf(std::string_view scene) {
    Value objects = json::parse(scene);
    keepSolids(objects);
    Solids solids;
    SceneObject::Assembly assembly;  // they are gone before they would wake up
    // The stripped objects are written back to text, so that the ordinary scene loader builds them
    // and meets nothing but the keys that were kept.
    for (const Ref<SceneObject>& root : SceneFile(json::write(objects)).build(assembly, *Resources::source())) {
        gather(*root, solids);
        root->destroyNow();
    }
    return solids;
}

GraphFile graph(const Solids& solids, const Walker& walker) {
    if (solids.shapes.empty() && solids.triangles.empty()) throw ArgumentError("there is no ground to walk on");
    // Cells are a third of the radius wide and divide the scene's size, so 0 can't be allowed. The
    // negated form also refuses a radius that isn't a number.
    if (!(walker.radius >= 0.01f && walker.radius <= 100)) throw ArgumentError("a radius lies between 0.01 and 100");
    return Builder(walker).build(solids);
}

}  // namespace dorvo::packing
