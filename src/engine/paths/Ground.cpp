/*
 * Builds a Detour mesh out of a graph and answers where one stands on it, where one can get to and
 * through which polygons. Places carry a polygon's reference along with the point, and the
 * reference leads to the number of its island. nearestReachable() moves a target onto the island
 * of the start, which gives search() two ends with a way between them. The polygons found by
 * search() then serve as a corridor, whose bends cornersAhead() reads.
 */
#include "engine/paths/Ground.h"

#include <recastnavigation/DetourCrowd.h>
#include <recastnavigation/DetourNavMeshBuilder.h>

#include <glm/geometric.hpp>
#include <span>

#include "engine/paths/GraphFile.h"

namespace dorvo {
namespace {

// Detour takes these as half the size of the box, so it reaches 2 to each side and 4 up and down.
constexpr float searchedAround[] = {2, 4, 2};
constexpr float heightError = 0.5f;  // how far the graph may lie from the ground that it stands for
constexpr int noIsland = -1;
// With cells 0.1 wide, the longest stride is 0.6.
constexpr float cellsInStride = 6;

// Detour reads the file's lists in place through the casts, so the members of GraphFile's structs
// must keep their order and width: six corners before six neighbours, for instance. It copies what
// it needs, and the file may go afterwards.
void load(dtNavMesh& mesh, const GraphFile& file) {
    // The default filter passes over a polygon without flags, so each gets one.
    std::vector<unsigned short> flags(file.polygons.size(), 1);
    std::vector<unsigned char> areas(file.polygons.size(), 0);
    dtNavMeshCreateParams plan{};
    plan.verts = reinterpret_cast<const unsigned short*>(file.corners.data());
    plan.vertCount = static_cast<int>(file.corners.size());
    plan.polys = reinterpret_cast<const unsigned short*>(file.polygons.data());
    plan.polyFlags = flags.data();
    plan.polyAreas = areas.data();
    plan.polyCount = static_cast<int>(file.polygons.size());
    plan.nvp = GraphFile::mostCorners;
    plan.detailMeshes = reinterpret_cast<const unsigned int*>(file.surfaces.data());
    plan.detailVerts = reinterpret_cast<const float*>(file.points.data());
    plan.detailVertsCount = static_cast<int>(file.points.size());
    plan.detailTris = reinterpret_cast<const unsigned char*>(file.triangles.data());
    plan.detailTriCount = static_cast<int>(file.triangles.size());
    for (int axis = 0; axis < 3; ++axis) {
        plan.bmin[axis] = file.grid.lowest[axis];
        plan.bmax[axis] = file.grid.highest[axis];
    }
    plan.cs = file.grid.cellWidth;
    plan.ch = file.grid.cellHeight;
    plan.walkableClimb = heightError;
    plan.buildBvTree = true;

    unsigned char* data = nullptr;
    int size = 0;
    // Once init succeeds, the mesh owns the data and frees it. Until then it belongs to this
    // function, which frees it below; dtFree accepts null.
    if (dtCreateNavMeshData(&plan, &data, &size) && dtStatusSucceed(mesh.init(data, size, DT_TILE_FREE_DATA))) return;
    dtFree(data);
    throw FormatError("the graph can't be used");
}

}  // namespace

Ground::Ground(const GraphFile& file) : longestStride_(file.grid.cellWidth * cellsInStride) {
    load(mesh_, file);
    // This has to come before the query is set up, since polygonCount() is the size of `islands_`.
    findIslands(file);
    // A search may visit every polygon, so it never gives up half way.
    if (dtStatusFailed(query_.init(&mesh_, polygonCount() + 64))) throw std::bad_alloc();
}

void Ground::findIslands(const GraphFile& file) {
    islands_.assign(file.polygons.size(), noIsland);
    // Each polygon that no earlier fill has reached starts an island and gives it its own index.
    // If 0 and 1 are joined and 2 is alone, the result is 0, 0, 2. A polygon may be pushed several
    // times, but is numbered once.
    for (int island = 0; island < polygonCount(); ++island)
        for (std::vector<int> open{island}; !open.empty();) {
            int polygon = open.back();
            open.pop_back();
            if (islands_[polygon] != noIsland) continue;
            islands_[polygon] = island;
            for (int neighbour : file.polygons[polygon].neighbours)
                if (neighbour < polygonCount()) open.push_back(neighbour);
        }
}

std::optional<Ground::Place> Ground::placeAt(Vector3 point) const {
    Place place;
    query_.findNearestPoly(&point.x, searchedAround, &filter_, &place.polygon, &place.point.x);
    // Detour leaves the reference at 0 when nothing is within the box.
    return place.polygon ? std::optional(place) : std::nullopt;
}

std::optional<Ground::Place> Ground::entryFrom(Vector3 point, IsClear isClear) const {
    std::optional<Place> entry = placeAt(point);
    if (!entry || isClear(point, entry->point)) return entry;
    std::array<dtPolyRef, 128> around;
    int count = 0;
    query_.queryPolygons(&point.x, searchedAround, &filter_, around.data(), &count, around.size());
    // The blocked place must go, or it would beat those farther off that are clear.
    entry.reset();
    for (dtPolyRef polygon : std::span(around.data(), count)) {
        Place place{polygon, nearestOn(polygon, point)};
        bool isNearer = !entry || glm::distance(place.point, point) < glm::distance(entry->point, point);
        // Distance is compared first, which spares the test of the way for places that couldn't
        // win.
        if (isNearer && isClear(point, place.point)) entry = place;
    }
    return entry;
}

Ground::Place Ground::nearestReachable(const Place& from, Vector3 point) const {
    int island = islandOf(from.polygon);
    if (std::optional<Place> there = placeAt(point); there && islandOf(there->polygon) == island) return *there;
    // Starting with the place itself guarantees an answer on the right island.
    Place nearest = from;
    // The lowest bits of a reference are the index within the tile. Taking away index 5 from the
    // reference of polygon 5 gives that of polygon 0, and adding `i` gives any other in this
    // single tile.
    dtPolyRef first = from.polygon - mesh_.decodePolyIdPoly(from.polygon);
    for (int i = 0; i < polygonCount(); ++i) {
        if (islands_[i] != island) continue;
        Place place{first + i, nearestOn(first + i, point)};
        if (glm::distance(place.point, point) < glm::distance(nearest.point, point)) nearest = place;
    }
    return nearest;
}

Vector3 Ground::nearestOn(dtPolyRef polygon, Vector3 point) const {
    Vector3 nearest = point;
    query_.closestPointOnPoly(polygon, &point.x, &nearest.x, nullptr);
    return nearest;
}

std::vector<dtPolyRef> Ground::search(const Place& from, const Place& to) const {
    // A way enters no polygon twice, so this is always long enough.
    std::vector<dtPolyRef> way(polygonCount());
    int count = 0;
    query_.findPath(from.polygon, to.polygon, &from.point.x, &to.point.x, &filter_, way.data(), &count, polygonCount());
    way.resize(count);
    // Callers take the front and back of the way, so it must never be empty.
    if (way.empty()) way.push_back(from.polygon);
    return way;
}

Ground::Corners Ground::cornersAhead(dtPathCorridor& corridor) {
    constexpr int most = DT_CROWDAGENT_MAX_CORNERS;
    Corners corners;
    // Detour writes the points as a plain row of floats, which the array must hold without gaps.
    static_assert(sizeof corners.points == most * sizeof(Vector3));
    unsigned char kinds[most];
    corners.count = corridor.findCorners(&corners.points[0].x, kinds, corners.polygons.data(), most, &query_, &filter_);
    return corners;
}

}  // namespace dorvo
