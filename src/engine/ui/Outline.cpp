/*
 * Adds four copies of the graphic, one for each sign combination of the shadow's distance.
 */
#include "engine/ui/Outline.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void Outline::modifyMesh(VertexList& mesh) {
    Vector2 to = distance();
    addCopies(mesh, {to, {to.x, -to.y}, {-to.x, to.y}, -to});
}

void Outline::describe(ClassOf<Outline>& it) { it.extends<Shadow>(); }
DORVO_CLASS(Outline);

}  // namespace dorvo
