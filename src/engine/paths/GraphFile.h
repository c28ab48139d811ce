#pragma once
#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

/// The walkable ground of a scene as `make_graph` writes it: convex polygons on a grid of cells, each with triangles
/// that follow the ground more closely.
///
/// The file is gzipped: a signature, the grid, then each list as its length and its items, all little-endian.
struct GraphFile {
    static constexpr int mostCorners = 6;
    static constexpr std::uint16_t none = 0xffff;

    struct Grid {
        Vector3 lowest, highest;
        float cellWidth, cellHeight;
    };
    struct Polygon {
        std::array<std::uint16_t, mostCorners> corners;     // filled up with `none`
        std::array<std::uint16_t, mostCorners> neighbours;  // beyond the edge that begins at each corner, or `none`
    };
    /// The fine points of a polygon begin with its corners.
    struct Surface {
        std::uint32_t firstPoint, points, firstTriangle, triangles;
    };
    struct Triangle {
        std::array<std::uint8_t, 3> points;  // among those of its surface
        std::uint8_t outerEdges;             // two bits an edge
    };

    Grid grid;
    std::vector<std::array<std::uint16_t, 3>> corners;  // in cells
    std::vector<Polygon> polygons;
    std::vector<Surface> surfaces;  // one for each polygon
    std::vector<Vector3> points;
    std::vector<Triangle> triangles;

    Bytes write() const;
    /// Fails with a `FormatError` unless it is whole and everything in it refers to something that is there.
    static GraphFile read(std::string_view file);
};

}  // namespace dorvo
