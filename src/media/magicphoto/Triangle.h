#pragma once
#include <array>
#include <memory>
#include <vector>

#include "engine/object/Math.h"

/// Triangulation in a rectangle. Points and triangles count by identity, not by where they are.
namespace dorvo::delaunay {

class Triangle;

struct Point {
    double X = 0, Y = 0;
    std::vector<const Triangle*> AdjacentTriangles;  // they enter and leave by themselves
};
using SharedPoint = std::shared_ptr<Point>;
inline SharedPoint pointAt(double x, double y) { return std::make_shared<Point>(Point{x, y}); }

/// The same edge joins the same two points, either way round.
struct Edge {
    SharedPoint Point1, Point2;

    bool operator==(const Edge& other) const {
        return (Point1 == other.Point1 && Point2 == other.Point2) || (Point1 == other.Point2 && Point2 == other.Point1);
    }
    struct Hash {
        std::size_t operator()(const Edge& edge) const;
    };
};

class Triangle {
public:
    /// Points on one line fail with an `ArgumentError`.
    Triangle(const SharedPoint& p1, const SharedPoint& p2, const SharedPoint& p3);
    Triangle(const Triangle&) = delete;
    ~Triangle() { leaveVertices(); }

    // Whether its points count it among their triangles. They do from the start.
    void joinVertices() const;
    void leaveVertices() const;

    /// A point on the circle is outside, whichever three points of that circle the triangle has.
    bool IsPointInsideCircumcircle(const Point& point) const;
    static bool IsCounterClockwise(const Point& a, const Point& b, const Point& c);
    bool SharesEdgeWith(const Triangle& other) const;
    std::vector<const Triangle*> TrianglesWithSharedEdge() const;

    /// Whether a segment crosses it, or ends in or on it.
    bool IsLineTriangleIntersection(Vector2 sp, Vector2 sq) const;
    static bool PointInTriangle(Vector2 p, Vector2 a, Vector2 b, Vector2 c);
    /// Of the line through `a` and `b`. What is on it is on both sides.
    static bool SameSide(Vector2 p1, Vector2 p2, Vector2 a, Vector2 b);
    /// Segments that only touch don't cross.
    static bool IsCrossLine(Vector2 a, Vector2 b, Vector2 c, Vector2 d);

    Vector2 corner(int index) const { return {Vertices[index]->X, Vertices[index]->Y}; }

    const std::array<SharedPoint, 3> Vertices;  // counter-clockwise
    SharedPoint Circumcenter;
    double RadiusSquared;
};
using Triangles = std::vector<std::shared_ptr<const Triangle>>;

}  // namespace dorvo::delaunay
