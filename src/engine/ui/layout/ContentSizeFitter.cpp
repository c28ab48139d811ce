/*
 * Sizes an object's own rectangle, one axis at a time, to the minimum or preferred size that the
 * layout items on the same object report. Setting a fit changes no size at once: it marks the
 * transform, and the layout pass calls layOut later.
 */
#include "engine/ui/layout/ContentSizeFitter.h"

#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/layout/LayoutItem.h"
#include "engine/ui/layout/LayoutPass.h"

namespace dorvo {

void ContentSizeFitter::setFit(int axis, Fit fit) {
    fits_[axis] = fit;
    LayoutPass::mark(transform());
}

void ContentSizeFitter::layOut(int axis) {
    // An unconstrained axis keeps the size it has, so width and height can be fitted
    // independently.
    if (fits_[axis] == Fit::unconstrained) return;
    WantedSize wanted = LayoutItem::sizeOf(sceneObject(), axis);
    static_cast<RectTransform&>(transform())
        .setSize(axis, fits_[axis] == Fit::minimum ? wanted.minimum : wanted.preferred);
}

void ContentSizeFitter::describe(ClassOf<ContentSizeFitter>& it) {
    it.extends<LayoutController>();
    it.needs<RectTransform>();
    it.field(
        "horizontalFit", +[](ContentSizeFitter& self) { return self.fit(0); },
        +[](ContentSizeFitter& self, Fit fit) { self.setFit(0, fit); });
    it.field(
        "verticalFit", +[](ContentSizeFitter& self) { return self.fit(1); },
        +[](ContentSizeFitter& self, Fit fit) { self.setFit(1, fit); });
}
DORVO_CLASS(ContentSizeFitter);

}  // namespace dorvo
