#pragma once
#include <unordered_set>

#include "media/magicphoto/Triangle.h"

namespace dorvo::delaunay {

/// Triangulates by the method of Bowyer and Watson. It starts from the two halves of a rectangle and takes nothing away
/// at the end: the triangles always cover the rectangle, and its corners are among their points.
class DelaunayTriangulator {
public:
    /// Sets the rectangle. Answers its four corners, and random points within up to `amount` in all.
    std::vector<SharedPoint> GeneratePoints(int amount, double maxX, double maxY);
    /// A point on the rectangle's border would make a flat triangle, and fails.
    Triangles BowyerWatson(const std::vector<SharedPoint>& points) const;

    /// Those whose circle has the point within.
    static Triangles FindBadTriangles(const Point& point, const Triangles& triangles);
    /// The edges that only one of them has.
    static std::vector<Edge> FindHoleBoundaries(const Triangles& bad);
    /// One that lies well around the rectangle.
    std::shared_ptr<const Triangle> GenerateSupraTriangle() const;

private:
    double MaxX = 0, MaxY = 0;
    Triangles border;
};

class Voronoi {
public:
    /// One edge between the circles' centres of every two neighbours.
    static std::unordered_set<Edge, Edge::Hash> GenerateEdgesFromDelaunay(const Triangles& triangles);
};

}  // namespace dorvo::delaunay
