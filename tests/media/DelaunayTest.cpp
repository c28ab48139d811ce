/*
 * Checks the triangulation behind the photo warp, both with random taps and with small cases whose
 * result is known. The random test feeds each photo's points to a fresh warp, lets it build the
 * triangles and passes them to one soundness check, which looks at orientation, area, count and
 * circumscribed circles. The other tests pin down repeated points, flat triangles and segments
 * that only touch.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "engine/object/Error.h"
#include "media/magicphoto/DelaunayTriangulationWarp.h"

namespace dorvo::delaunay {
namespace {

// Half the cross product of two sides, so the sign tells the direction: (0,0), (1,0), (0,1) gives
// 0.5, and swapping the last two gives -0.5.
double areaOf(const Triangle& triangle) {
    const Point &a = *triangle.Vertices[0], &b = *triangle.Vertices[1], &c = *triangle.Vertices[2];
    return ((b.X - a.X) * (c.Y - a.Y) - (c.X - a.X) * (b.Y - a.Y)) / 2;
}

/// The triangles cover the photo once, and no circle has a point within.
::testing::AssertionResult isSound(const Triangles& triangles, double width, double height) {
    // Points are told apart by address, so triangles must share their vertices for the count below
    // to come out.
    std::unordered_set<const Point*> points;
    double area = 0;
    for (const auto& triangle : triangles) {
        if (areaOf(*triangle) <= 0) return ::testing::AssertionFailure() << "a triangle is flat or clockwise";
        area += areaOf(*triangle);
        for (const SharedPoint& vertex : triangle->Vertices) points.insert(vertex.get());
    }
    // This also catches an empty list, whose area is 0 while a photo has at least 1, before the
    // unsigned subtraction below could wrap.
    if (std::abs(area - width * height) > 1e-4) return ::testing::AssertionFailure() << "they cover " << area;
    // With n points of which only the four corners lie on the outline, a full triangulation has 2n
    // - 6 triangles: one inner point makes n = 5 and 4 triangles. A point left on a side would
    // make one fewer.
    if (triangles.size() != 2 * points.size() - 6) return ::testing::AssertionFailure() << "they don't fit together";
    // A triangle's own vertices lie exactly on its circle, and grid points often share one, so
    // only a point deeper inside than the tolerance counts.
    for (const auto& triangle : triangles)
        for (const Point* point : points)
            if (std::hypot(point->X - triangle->Circumcenter->X, point->Y - triangle->Circumcenter->Y) <
                std::sqrt(triangle->RadiusSquared) - 1e-4)
                return ::testing::AssertionFailure() << "a point lies within a circle";
    return ::testing::AssertionSuccess();
}

TEST(DelaunayTest, AnyTapsMakeSoundTriangles) {
    static std::mt19937 chance(1);  // goes on when the test is repeated
    auto between = [](float low, float high) { return std::uniform_real_distribution(low, high)(chance); };
    for (int round = 0; round < 50; ++round) {
        float width = std::floor(between(1, 2000)), height = round % 3 ? std::floor(between(1, 2000)) : width;
        Tolvane::DelaunayTriangulationWarp warp;
        warp.Setup(width, height);
        for (int taps = int(between(1, 40)); taps > 0; --taps) {
            // The fractions reach a tenth beyond each side, so some taps fall outside the photo.
            Vector2 part(between(-0.1f, 1.1f), between(-0.1f, 1.1f));
            // Anywhere; on a grid with its repeats, borders and shared circles; on the diagonal; on a circle; in a
            // heap.
            Vector2 kinds[] = {part,
                               {std::round(part.x * 6) / 6, std::round(part.y * 6) / 6},
                               Vector2(part.x),
                               Vector2(std::cos(part.x * 7), std::sin(part.x * 7)) * 0.5f + 0.5f,
                               0.5f + part * 0.001f};
            // The round picks the kind by its remainder of 5 and a square photo by its remainder
            // of 3, so within 15 rounds each kind meets a square one.
            warp.Add(kinds[round % 5].x * width, kinds[round % 5].y * height);
        }
        warp.GenerateTriangle();
        ASSERT_TRUE(isSound(warp.GetTriangleList(), width, height)) << round;
    }
}

TEST(DelaunayTest, OnePointIsJoinedToTheFourCorners) {
    Tolvane::DelaunayTriangulationWarp warp;
    warp.Setup(100, 50);
    warp.GenerateTriangle();
    EXPECT_TRUE(warp.GetTriangleList().empty());
    // The second pass adds the same point again. A duplicate, or triangles left from the first
    // pass, would change the counts.
    for (int again = 0; again < 2; ++again) {
        warp.Add(30, 20);
        warp.GenerateTriangle();
        ASSERT_EQ(warp.GetTriangleList().size(), 4u);
        EXPECT_EQ(warp.GetTriangleList()[0]->TrianglesWithSharedEdge().size(), 2u);
        EXPECT_EQ(Voronoi::GenerateEdgesFromDelaunay(warp.GetTriangleList()).size(), 4u);
    }
    // Three points on one line have no circle through them, so the constructor has to refuse them.
    EXPECT_THROW(Triangle(pointAt(0, 0), pointAt(1, 1), pointAt(2, 2)), ArgumentError);
}

TEST(DelaunayTest, ASegmentMeetsATriangleWhenItCrossesItOrEndsOnIt) {
    Triangle triangle(pointAt(0, 0), pointAt(0, 10), pointAt(10, 0));
    struct Case {
        Vector2 from, to;
        bool meets;
    };
    // The long side is x + y = 10, so (5,5) lies on it and (6,6) is outside. A segment of no
    // length counts when it lies inside, while one that merely brushes the corner (10,0) does not.
    for (auto [from, to, meets] : {Case{{1, 1}, {2, 2}, true}, Case{{-5, 2}, {20, 2}, true}, Case{{5, 5}, {9, 9}, true},
                                   Case{{2, 2}, {2, 2}, true}, Case{{6, 6}, {9, 9}, false},
                                   Case{{11, 0}, {20, 0}, false}, Case{{10, -5}, {10, 5}, false}})
        EXPECT_EQ(triangle.IsLineTriangleIntersection(from, to), meets) << from.x << ", " << from.y;
}

}  // namespace
}  // namespace dorvo::delaunay
