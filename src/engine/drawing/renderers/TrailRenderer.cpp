/*
 * Records where the object has been and, at each late update, replaces the line's points with
 * those places, newest first.
 */
#include "engine/drawing/renderers/TrailRenderer.h"

#include <glm/geometric.hpp>

#include "engine/time/Clock.h"

namespace dorvo {

void TrailRenderer::clear() {
    marks_.clear();
    setPoints({});
}

void TrailRenderer::onLateUpdate() {
    double now = Clock::time();
    Vector3 here = transform().position();
    std::erase_if(marks_, [&](const Mark& mark) { return now - mark.made > time; });
    // Old marks go first, so a resting object whose marks ran out gets a new one here, and back()
    // below has something to return.
    if (marks_.empty() || glm::distance(marks_.back().place, here) > minVertexDistance) marks_.push_back({here, now});
    std::vector<Vector3> places;
    // Keeps the band attached to the object while it is still too near for a new mark.
    if (marks_.back().place != here) places.push_back(here);
    for (auto mark = marks_.rbegin(); mark != marks_.rend(); ++mark) places.push_back(mark->place);
    setPoints(places);
}

void TrailRenderer::describe(ClassOf<TrailRenderer>& it) {
    it.extends<LineRenderer>();
    it.field("time", &TrailRenderer::time);
    it.field("minVertexDistance", &TrailRenderer::minVertexDistance);
    it.operation("Clear", &TrailRenderer::clear);
}
DORVO_CLASS(TrailRenderer);

}  // namespace dorvo
