/*
 * Stores a graphic's own alpha after it has passed finite, and offers it by one pair of methods
 * both as a field and as two operations.
 */
#include "engine/ui/CanvasRenderer.h"

#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"

namespace dorvo {

void CanvasRenderer::setAlpha(float alpha) { alpha_ = finite(alpha, "alpha"); }

void CanvasRenderer::describe(ClassOf<CanvasRenderer>& it) {
    it.extends<Component>();
    it.single();
    it.field("alpha", &CanvasRenderer::alpha, &CanvasRenderer::setAlpha);
    it.operation("GetAlpha", &CanvasRenderer::alpha);
    it.operation("SetAlpha", &CanvasRenderer::setAlpha);
}
DORVO_CLASS(CanvasRenderer);

}  // namespace dorvo
