#pragma once
#include <recastnavigation/DetourNavMeshQuery.h>

#include <array>
#include <optional>
#include <vector>

#include "engine/object/Math.h"
#include "engine/paths/Crowd.h"

class dtPathCorridor;

namespace dorvo {

struct GraphFile;

/// A graph that is ready to be searched and walked on. It falls into islands, between which there is no way.
class Ground {
public:
    explicit Ground(const GraphFile& file);

    struct Place {
        dtPolyRef polygon = 0;
        Vector3 point{0};
    };
    /// None when there is no ground within a few steps.
    std::optional<Place> placeAt(Vector3 point) const;
    /// Whether nothing stands in the straight way between two points.
    using IsClear = bool (*)(Vector3 from, Vector3 to);
    /// Where one gets onto it: the nearest place within a few steps that isn't behind a wall.
    std::optional<Place> entryFrom(Vector3 point, IsClear isClear) const;
    /// The nearest to a point among all that can be reached from a place.
    Place nearestReachable(const Place& from, Vector3 point) const;
    Vector3 nearestOn(dtPolyRef polygon, Vector3 point) const;
    /// The polygons that lead from one place to another of its island, the first one's own first.
    std::vector<dtPolyRef> search(const Place& from, const Place& to) const;

    Crowd& crowd() { return crowd_; }
    /// In a longer one the crowd might lose count of the polygons that it crosses.
    float longestStride() const { return longestStride_; }
    struct Corners {
        std::array<Vector3, 4> points;
        std::array<dtPolyRef, 4> polygons;  // that is entered at each; 0 at the end
        int count;
    };
    /// Where a corridor bends next, or ends, as the crowd sees it. None at its end.
    Corners cornersAhead(dtPathCorridor& corridor);

private:
    int polygonCount() const { return static_cast<int>(islands_.size()); }
    void findIslands(const GraphFile& file);
    int islandOf(dtPolyRef polygon) const { return islands_[mesh_.decodePolyIdPoly(polygon)]; }

    dtNavMesh mesh_;
    dtNavMeshQuery query_;
    dtQueryFilter filter_;
    std::vector<int> islands_;  // for each polygon
    float longestStride_;
    Crowd crowd_{mesh_};
};

}  // namespace dorvo
