#include "media/magicphoto/DelaunayTriangulationWarp.h"

#include <algorithm>
#include <cmath>

namespace dorvo::Tolvane {
namespace {

/// In pixels: how far points keep from the border and from each other. Nobody sees that much.
constexpr double room = 1 / 16.0;

double nudged(double place, double side) { return std::fmin(std::fmax(place, room), side - room); }

}  // namespace

void DelaunayTriangulationWarp::Setup(double w, double h) {
    Clear();
    width_ = w, height_ = h;
    delaunayTriangulator.GeneratePoints(0, w, h);
}

void DelaunayTriangulationWarp::Add(float x, float y) {
    delaunay::SharedPoint point = delaunay::pointAt(nudged(x, width_), nudged(y, height_));
    auto repeats = [&](const delaunay::SharedPoint& other) {
        return std::abs(other->X - point->X) < room && std::abs(other->Y - point->Y) < room;
    };
    if (std::ranges::none_of(points, repeats)) points.push_back(point);
}

void DelaunayTriangulationWarp::GenerateTriangle() {
    triangleList = points.empty() ? defaultTriangleList : delaunayTriangulator.BowyerWatson(points);
}

}  // namespace dorvo::Tolvane
