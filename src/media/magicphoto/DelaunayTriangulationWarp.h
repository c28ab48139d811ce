#pragma once
#include "media/magicphoto/DelaunayTriangulator.h"

namespace dorvo::Tolvane {

/// The triangles between the points that a player has tapped on a photo and the photo's corners. It takes any points.
class DelaunayTriangulationWarp {
public:
    /// Begins anew, for a photo of this size.
    void Setup(double w, double h);
    void Clear() { triangleList.clear(), points.clear(); }
    /// A point on the border or beyond is moved just inside, and one that is there already is passed over.
    void Add(float x, float y);
    /// Triangulates all points anew. Without points there are no triangles.
    void GenerateTriangle();
    const delaunay::Triangles& GetTriangleList() const { return triangleList; }

private:
    static inline const delaunay::Triangles defaultTriangleList;

    delaunay::DelaunayTriangulator delaunayTriangulator;
    std::vector<delaunay::SharedPoint> points;
    delaunay::Triangles triangleList;
    double width_ = 0, height_ = 0;
};

}  // namespace dorvo::Tolvane
