/*
 * Builds the triangles of a triangulation and answers questions about circles, shared edges and
 * crossing segments. The constructor turns the corners counter-clockwise, which the sign of the
 * circumcircle test depends on, and enters the triangle in its points' lists. Neighbours are found
 * through those lists alone. Construction and the circle test use doubles, the segment tests the
 * floats of `Vector2`.
 */
#include "media/magicphoto/Triangle.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "engine/object/Error.h"

namespace dorvo::delaunay {
namespace {

double squared(double x, double y) { return x * x + y * y; }
float cross(Vector2 u, Vector2 v) { return u.x * v.y - u.y * v.x; }

}  // namespace

std::size_t Edge::Hash::operator()(const Edge& edge) const {
    // Numbers beyond the 32-bit range are clamped, since casting them would be undefined. XOR
    // ignores order, so both directions of an edge hash alike, as equality requires.
    auto whole = [](double number) { return std::uint32_t(std::int32_t(std::fmin(std::fmax(number, -2e9), 2e9))); };
    return whole(edge.Point1->X) ^ whole(edge.Point1->Y) ^ whole(edge.Point2->X) ^ whole(edge.Point2->Y);
}

Triangle::Triangle(const SharedPoint& p1, const SharedPoint& p2, const SharedPoint& p3)
    : Vertices(IsCounterClockwise(*p1, *p2, *p3) ? std::array{p1, p2, p3} : std::array{p1, p3, p2}) {
    const Point& a = *Vertices[0];
    // Measured from the first corner: for (0, 0), (4, 0), (0, 2), `div` is 16 and the centre (2,
    // 1), with a squared radius of 5.
    double bx = Vertices[1]->X - a.X, by = Vertices[1]->Y - a.Y, cx = Vertices[2]->X - a.X, cy = Vertices[2]->Y - a.Y;
    double div = 2 * (bx * cy - cx * by);
    // Thrown before the points list the triangle, because no destructor would run to take it out
    // again.
    if (div == 0) throw ArgumentError("a triangle's points can't lie on one line");
    double x = (squared(bx, by) * cy - squared(cx, cy) * by) / div;
    double y = (squared(cx, cy) * bx - squared(bx, by) * cx) / div;
    Circumcenter = pointAt(a.X + x, a.Y + y);
    RadiusSquared = squared(x, y);
    joinVertices();
}

void Triangle::joinVertices() const {
    // Joining twice must not list it twice.
    leaveVertices();
    for (const SharedPoint& vertex : Vertices) vertex->AdjacentTriangles.push_back(this);
}

void Triangle::leaveVertices() const {
    for (const SharedPoint& vertex : Vertices) std::erase(vertex->AdjacentTriangles, this);
}

// Measured from a rounded centre, a point on the circle would be inside for some of its triangles and not for others,
// and the hole that they leave would fall apart. The determinant's error has a known bound.
bool Triangle::IsPointInsideCircumcircle(const Point& point) const {
    double determinant = 0, magnitude = 0;
    for (int i = 0; i < 3; ++i) {
        const Point &a = *Vertices[i], &b = *Vertices[(i + 1) % 3], &c = *Vertices[(i + 2) % 3];
        double lift = squared(a.X - point.X, a.Y - point.Y);
        double one = (b.X - point.X) * (c.Y - point.Y), other = (c.X - point.X) * (b.Y - point.Y);
        determinant += lift * (one - other);
        magnitude += lift * (std::abs(one) + std::abs(other));
    }
    // With corners (0, 0), (4, 0), (0, 4), the point (1, 1) gives a determinant of 96, and (4, 4),
    // on the circle, gives 0.
    return determinant > magnitude * 2e-15;
}

bool Triangle::IsCounterClockwise(const Point& a, const Point& b, const Point& c) {
    return (b.X - a.X) * (c.Y - a.Y) - (c.X - a.X) * (b.Y - a.Y) > 0;
}

bool Triangle::SharesEdgeWith(const Triangle& other) const {
    auto shared = [&](const SharedPoint& vertex) { return std::ranges::count(other.Vertices, vertex) > 0; };
    // A triangle shares three points with itself, so it is never its own neighbour.
    return std::ranges::count_if(Vertices, shared) == 2;
}

std::vector<const Triangle*> Triangle::TrianglesWithSharedEdge() const {
    std::vector<const Triangle*> neighbours;
    // A neighbour turns up at both ends of the shared edge, hence the search for duplicates.
    for (const SharedPoint& vertex : Vertices)
        for (const Triangle* other : vertex->AdjacentTriangles)
            if (SharesEdgeWith(*other) && std::ranges::count(neighbours, other) == 0) neighbours.push_back(other);
    return neighbours;
}

bool Triangle::IsLineTriangleIntersection(Vector2 sp, Vector2 sq) const {
    Vector2 a = corner(0), b = corner(1), c = corner(2);
    // The ends are tested too because a segment wholly inside crosses no edge.
    return PointInTriangle(sp, a, b, c) || PointInTriangle(sq, a, b, c) || IsCrossLine(sp, sq, a, b) ||
           IsCrossLine(sp, sq, a, c) || IsCrossLine(sp, sq, b, c);
}

bool Triangle::PointInTriangle(Vector2 p, Vector2 a, Vector2 b, Vector2 c) {
    return SameSide(p, a, b, c) && SameSide(p, b, a, c) && SameSide(p, c, a, b);
}

bool Triangle::SameSide(Vector2 p1, Vector2 p2, Vector2 a, Vector2 b) {
    return cross(b - a, p1 - a) * cross(b - a, p2 - a) >= 0;
}

bool Triangle::IsCrossLine(Vector2 a, Vector2 b, Vector2 c, Vector2 d) {
    return !SameSide(c, d, a, b) && !SameSide(a, b, c, d);
}

}  // namespace dorvo::delaunay
