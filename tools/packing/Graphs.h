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

/// What stands in the way or carries.
struct Solids {
    std::vector<Shape> shapes;
    std::vector<Facet> triangles;  // of meshes
};

/// Those in the text of a scene or a template: its colliders that are switched on, and neither triggers nor character
/// controllers nor part of a role that walks. Nothing of it runs. Of the resources only those are read that may bring
/// a collider: what objects are `from`, and the meshes of mesh colliders.
Solids solidsOf(std::string_view scene);

/// The ground on and between solids. Fails when there is none.
GraphFile graph(const Solids& solids, const Walker& walker = {});

}  // namespace dorvo::packing
