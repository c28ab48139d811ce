/*
 * Turns a graph into gzipped bytes and back. Lists are copied as raw memory, so the layout of the
 * structs in GraphFile is the file format, and a changed member or order makes older files
 * unreadable. Writing and reading run the same check, so a graph with broken references or
 * polygons that don't meet gets through neither. Failures surface as a FormatError whose text
 * completes "the graph ...".
 */
#include "engine/paths/GraphFile.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <span>

#include "engine/data/Compression.h"

namespace dorvo {
namespace {

// Numbers are neither swapped on writing nor on reading, so the machine itself has to be
// little-endian.
static_assert(std::endian::native == std::endian::little);
constexpr std::string_view signature = "dorvo graph 1\n";
constexpr float farthest = 1e6f;
// Detour reads a neighbour whose top bit is set as a border or a link to another tile, so indices
// of polygons must stay below 0x8000.
constexpr std::size_t mostPolygons = 0x7fff;

void require(bool isSo, const char* fault) {
    if (!isSo) throw FormatError(std::string("the graph ") + fault);
}

template <class T>
void append(std::string& out, const T* items, std::size_t count) {
    out.append(reinterpret_cast<const char*>(items), count * sizeof(T));
}
template <class T>
void appendList(std::string& out, const std::vector<T>& items) {
    auto count = static_cast<std::uint32_t>(items.size());
    append(out, &count, 1);
    append(out, items.data(), count);
}

template <class T>
T take(std::string_view& rest) {
    require(rest.size() >= sizeof(T), "is cut short");
    T item;
    // Copied, since an item may begin at any byte of the text and a cast pointer could be
    // misaligned.
    std::memcpy(&item, rest.data(), sizeof item);
    rest.remove_prefix(sizeof item);
    return item;
}
template <class T>
void takeList(std::string_view& rest, std::vector<T>& items) {
    // Nothing is reserved by the count that the file claims. A false one runs into "is cut short"
    // after the items that are really there.
    for (auto count = take<std::uint32_t>(rest); count > 0; --count) items.push_back(take<T>(rest));
}

bool isInWorld(Vector3 point) {
    // A NaN fails each comparison that it meets, so it counts as outside too.
    return std::abs(point.x) < farthest && std::abs(point.y) < farthest && std::abs(point.z) < farthest;
}

void checkGrid(const GraphFile::Grid& grid) {
    for (float cell : {grid.cellWidth, grid.cellHeight}) require(cell >= 0.001f && cell <= 100, "has impossible cells");
    require(isInWorld(grid.lowest) && isInWorld(grid.highest), "lies outside the world");
    for (int axis = 0; axis < 3; ++axis) require(grid.lowest[axis] <= grid.highest[axis], "is inside out");
}

std::size_t cornerCount(const GraphFile::Polygon& polygon) {
    // With all six corners in use no `none` is found, and the end of the array gives 6. Corners 4,
    // 7, 9, `none`... give 3.
    return std::ranges::find(polygon.corners, GraphFile::none) - polygon.corners.begin();
}

/// Answers how many corners it has.
std::size_t checkPolygon(const GraphFile& graph, const GraphFile::Polygon& polygon) {
    std::size_t count = cornerCount(polygon);
    require(count >= 3, "has a polygon without an area");
    for (std::size_t i = 0; i < count; ++i) {
        std::uint16_t neighbour = polygon.neighbours[i];
        require(polygon.corners[i] < graph.corners.size(), "lacks a corner");
        require(neighbour == GraphFile::none || neighbour < graph.polygons.size(), "lacks a polygon");
    }
    return count;
}

// The direction matters, and the last corner is joined to the first by the remainder.
bool hasEdge(const GraphFile::Polygon& polygon, std::uint16_t from, std::uint16_t to) {
    std::size_t count = cornerCount(polygon);
    for (std::size_t i = 0; i < count; ++i)
        if (polygon.corners[i] == from && polygon.corners[(i + 1) % count] == to) return true;
    return false;
}

/// A line of sight is followed from polygon to polygon. Where they don't fit together it may go round for ever.
void checkFit(const GraphFile& graph, const GraphFile::Polygon& polygon) {
    std::span<const std::uint16_t> corners(polygon.corners.data(), cornerCount(polygon));
    for (std::size_t i = 0; i < corners.size(); ++i) {
        std::uint16_t from = corners[i], to = corners[(i + 1) % corners.size()], beyond = polygon.neighbours[i];
        // Two neighbours run along their common edge in opposite directions: where this one goes
        // from 4 to 7, the other must go from 7 to 4.
        require(beyond == GraphFile::none || hasEdge(graph.polygons[beyond], to, from), "has polygons that don't meet");
        auto way = [&](std::uint16_t corner, int axis) {
            // In 64 bits, because the product of two differences of up to 65535 doesn't fit into
            // 32.
            return std::int64_t(graph.corners[corner][axis]) - graph.corners[from][axis];
        };
        // No corner may lie on the wrong side of an edge. For an edge from (0, 0) to (0, 2) in x
        // and z, the corner (2, 2) gives 4 >= 0 and passes, while (-1, 1) gives -2 >= 0 and fails.
        // Corners in line with the edge give equality and pass.
        for (std::uint16_t corner : corners)
            require(way(corner, 0) * way(to, 2) >= way(to, 0) * way(corner, 2), "has a polygon that isn't convex");
    }
}

void checkSurface(const GraphFile& graph, const GraphFile::Surface& surface, std::size_t corners) {
    // Triangles name their points by one byte, hence the limit of 255.
    require(surface.points >= corners && surface.points <= 255 && surface.triangles <= 255, "has an odd surface");
    // Widened before adding, so that a huge first index can't wrap round to a small sum.
    require(std::size_t(surface.firstPoint) + surface.points <= graph.points.size(), "lacks a point");
    require(std::size_t(surface.firstTriangle) + surface.triangles <= graph.triangles.size(), "lacks a triangle");
    bool hasOuterEdge = false;
    for (const auto& triangle : std::span(graph.triangles).subspan(surface.firstTriangle, surface.triangles)) {
        require(std::ranges::max(triangle.points) < surface.points, "lacks a point");
        // The mask takes the lower of the two bits of each edge: 0b000100 marks the second one as
        // outer. A surface without triangles leaves this false and is refused as well.
        hasOuterEdge |= (triangle.outerEdges & 0b010101) != 0;
    }
    require(hasOuterEdge, "has a surface without an edge");
}

void check(const GraphFile& graph) {
    checkGrid(graph.grid);
    require(!graph.polygons.empty() && graph.surfaces.size() == graph.polygons.size(), "has no ground");
    require(graph.polygons.size() <= mostPolygons && graph.corners.size() < GraphFile::none, "is too large");
    require(std::ranges::all_of(graph.points, isInWorld), "lies outside the world");
    // This loop has to be through before checkFit begins, which follows neighbours and corners of
    // other polygons without testing the indices.
    for (std::size_t i = 0; i < graph.polygons.size(); ++i)
        checkSurface(graph, graph.surfaces[i], checkPolygon(graph, graph.polygons[i]));
    for (const GraphFile::Polygon& polygon : graph.polygons) checkFit(graph, polygon);
}

}  // namespace

Bytes GraphFile::write() const {
    // Checked first, so a bad graph throws before any bytes are made.
    check(*this);
    std::string out(signature);
    append(out, &grid, 1);
    appendList(out, corners);
    appendList(out, polygons);
    appendList(out, surfaces);
    appendList(out, points);
    appendList(out, triangles);
    return compression::gzip(out);
}

GraphFile GraphFile::read(std::string_view file) {
    Bytes content = compression::gunzip(file);
    std::string_view rest = view(content);
    require(rest.starts_with(signature), "is none, or of another version");
    rest.remove_prefix(signature.size());
    GraphFile graph{take<Grid>(rest)};
    // The lists carry no names, so their order here must be the one in write().
    takeList(rest, graph.corners);
    takeList(rest, graph.polygons);
    takeList(rest, graph.surfaces);
    takeList(rest, graph.points);
    takeList(rest, graph.triangles);
    check(graph);
    return graph;
}

}  // namespace dorvo
