#pragma once
#include <string_view>
#include <vector>

#include "engine/paths/GraphFile.h"
#include "engine/physics/Shape.h"

namespace dorvo::packing {

/// Who is to walk on a graph.
struct Walker {
    float radius = 0.5f, height = 2;
    float climb = 0.4f;  // the highest step
    float slope = 45;    // the steepest ground, in degrees
};

/// What stands in the way or carries, in the text of a scene or a template: its colliders that are switched on and
/// neither triggers nor character controllers. Nothing of it runs, and no asset is read.
std::vector<Shape> solidsOf(std::string_view scene);

/// The ground on and between solids. Fails when there is none.
GraphFile graph(const std::vector<Shape>& solids, const Walker& walker = {});

}  // namespace dorvo::packing
