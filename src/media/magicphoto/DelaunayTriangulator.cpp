/*
 * Builds a mesh by adding points one at a time to a rectangle that is split along its diagonal.
 * GeneratePoints has to come before BowyerWatson, since it makes the two halves that a run starts
 * from. For each point, the triangles it disturbs are taken out, and new ones fan out from it to
 * the rim of the hole.
 */
#include "media/magicphoto/DelaunayTriangulator.h"

#include <algorithm>
#include <iterator>

#include "engine/time/Clock.h"

namespace dorvo::delaunay {

std::vector<SharedPoint> DelaunayTriangulator::GeneratePoints(int amount, double maxX, double maxY) {
    MaxX = maxX, MaxY = maxY;
    std::vector<SharedPoint> points{pointAt(0, 0), pointAt(0, MaxY), pointAt(MaxX, MaxY), pointAt(MaxX, 0)};
    border = {std::make_shared<Triangle>(points[0], points[1], points[2]),
              std::make_shared<Triangle>(points[0], points[2], points[3])};
    auto within = [] { return Random::whole(1, 1 << 30) / double(1 << 30); };
    while (int(points.size()) < amount) {
        // x has a statement of its own because C++ leaves the order of a call's arguments open;
        // this way x takes the earlier random number.
        double x = within() * MaxX;
        points.push_back(pointAt(x, within() * MaxY));
    }
    return points;
}

Triangles DelaunayTriangulator::BowyerWatson(const std::vector<SharedPoint>& points) const {
    Triangles all = border;
    // The halves outlive a run, and an earlier one may have made them leave their vertices, so
    // they join again first.
    for (const auto& half : border) half->joinVertices();
    for (const SharedPoint& point : points) {
        Triangles bad = FindBadTriangles(*point, all);
        for (const auto& triangle : bad) triangle->leaveVertices(), std::erase(all, triangle);
        // The first point inside the rectangle is within the circle of both halves, so both go and
        // four triangles take their place.
        for (const Edge& edge : FindHoleBoundaries(bad))
            all.push_back(std::make_shared<Triangle>(point, edge.Point1, edge.Point2));
    }
    return all;
}

Triangles DelaunayTriangulator::FindBadTriangles(const Point& point, const Triangles& triangles) {
    Triangles bad;
    std::ranges::copy_if(triangles, std::back_inserter(bad),
                         [&](const auto& triangle) { return triangle->IsPointInsideCircumcircle(point); });
    return bad;
}

std::vector<Edge> DelaunayTriangulator::FindHoleBoundaries(const Triangles& bad) {
    std::vector<Edge> edges, boundary;
    for (const auto& triangle : bad)
        for (int i = 0; i < 3; ++i) edges.push_back({triangle->Vertices[i], triangle->Vertices[(i + 1) % 3]});
    // The two halves list six edges; their common diagonal counts twice and drops out, which
    // leaves four.
    std::ranges::copy_if(edges, std::back_inserter(boundary),
                         [&](const Edge& edge) { return std::ranges::count(edges, edge) == 1; });
    return boundary;
}

std::shared_ptr<const Triangle> DelaunayTriangulator::GenerateSupraTriangle() const {
    constexpr double margin = 500;
    return std::make_shared<Triangle>(pointAt(0.5 * MaxX, -2 * MaxX - margin),
                                      pointAt(-2 * MaxY - margin, 2 * MaxY + margin),
                                      pointAt(2 * MaxX + MaxY + margin, 2 * MaxY + margin));
}

std::unordered_set<Edge, Edge::Hash> Voronoi::GenerateEdgesFromDelaunay(const Triangles& triangles) {
    std::unordered_set<Edge, Edge::Hash> edges;
    for (const auto& triangle : triangles)
        for (const Triangle* neighbour : triangle->TrianglesWithSharedEdge())
            edges.insert({triangle->Circumcenter, neighbour->Circumcenter});
    return edges;
}

}  // namespace dorvo::delaunay
