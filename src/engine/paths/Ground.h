#pragma once
#include <recastnavigation/DetourNavMeshQuery.h>

#include <optional>
#include <vector>

#include "engine/object/Math.h"

namespace dorvo {

struct GraphFile;

/// A graph that is ready to be searched. It falls into islands, between which there is no way.
class Ground {
public:
    explicit Ground(const GraphFile& file);

    struct Place {
        dtPolyRef polygon = 0;
        Vector3 point{0};
    };
    /// None when there is no ground within a few steps.
    std::optional<Place> placeAt(Vector3 point) const;
    /// The nearest to a point among all that can be reached from a place.
    Place nearestReachable(const Place& from, Vector3 point) const;
    /// Where the way between two places of one island bends, both ends included.
    std::vector<Place> corners(const Place& from, const Place& to) const;
    /// Whether a straight line on the ground leads there.
    bool sees(const Place& from, const Place& to) const;
    /// The place above or below a point that is a short, straight way off.
    Place moved(const Place& from, Vector3 point) const;

private:
    int polygonCount() const { return static_cast<int>(islands_.size()); }
    std::vector<dtPolyRef> search(const Place& from, const Place& to) const;
    float heightOf(dtPolyRef polygon, Vector3 point) const;
    void findIslands(const GraphFile& file);
    int islandOf(dtPolyRef polygon) const { return islands_[mesh_.decodePolyIdPoly(polygon)]; }

    dtNavMesh mesh_;
    dtNavMeshQuery query_;
    dtQueryFilter filter_;
    std::vector<int> islands_;  // for each polygon
};

}  // namespace dorvo
