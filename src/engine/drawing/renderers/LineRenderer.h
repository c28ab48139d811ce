#pragma once
#include <map>

#include "engine/drawing/renderers/Renderer.h"

namespace dorvo {

/// A band through points, which turns its broad side to the camera.
class LineRenderer : public Renderer {
public:
    static void describe(ClassOf<LineRenderer>& it);

    const std::vector<Vector3>& points() const { return points_; }
    void setPoints(const std::vector<Vector3>& points) { points_ = points; }
    std::int32_t pointCount() const { return static_cast<std::int32_t>(points_.size()); }
    void setPointCount(std::int32_t count) { points_.resize(std::max(count, 0)); }
    Vector3& pointAt(std::int32_t index);

    float startWidth = 1, endWidth = 1;
    Color startColor, endColor;
    /// Whether its points are places in the world rather than on its object.
    bool inWorld = true;

    std::vector<Part> parts(const Camera& camera) override;

private:
    VertexList bandFor(const Camera& camera) const;

    std::vector<Vector3> points_;
    std::map<const Camera*, VertexList> bands_;  // each camera sees its own; they are only told apart by the key
};

}  // namespace dorvo
