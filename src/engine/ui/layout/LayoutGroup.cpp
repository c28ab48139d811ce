/*
 * Provides what layout groups share: the list of children that take part, the room inside the
 * padding, the alignment as a fraction, and the placing of a child along one axis. Subclasses put
 * these together in their layOut. A changed padding or alignment marks the transform for the
 * layout pass.
 */
#include "engine/ui/layout/LayoutGroup.h"

#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/layout/LayoutElement.h"
#include "engine/ui/layout/LayoutPass.h"

namespace dorvo {

void LayoutGroup::noteChange() { LayoutPass::mark(transform()); }

std::vector<Ref<RectTransform>> LayoutGroup::children() const {
    std::vector<Ref<RectTransform>> children;
    const Transform& transform = this->transform();
    for (int i = 0; i < transform.childCount(); ++i) {
        auto child = as<RectTransform>(transform.child(i));
        // Children that are skipped here take up neither a cell nor spacing in the groups.
        if (!child || !child->sceneObject().isActive() || child->sceneObject().isDying()) continue;
        auto* element = child->sceneObject().get<LayoutElement>();
        // An ignored child takes part again while its LayoutElement is not running.
        if (!element || !element->isRunning() || !element->isIgnored()) children.push_back(child);
    }
    return children;
}

float LayoutGroup::paddingOf(int axis) const {
    return axis == 0 ? padding_.left + padding_.right : padding_.top + padding_.bottom;
}
float LayoutGroup::room(int axis) const {
    Rect rect = static_cast<RectTransform&>(transform()).rect();
    // This falls below 0 when the padding is larger than the rectangle.
    return (axis == 0 ? rect.width : rect.height) - paddingOf(axis);
}
float LayoutGroup::alignment(int axis) const {
    int anchor = static_cast<int>(alignment_);
    // Relies on the anchors being numbered in rows of three from the upper left: 5 gives 5 % 3 =
    // 2, so 1 across, and 5 / 3 = 1, so 0.5 down.
    return (axis == 0 ? anchor % 3 : anchor / 3) / 2.0f;
}

void LayoutGroup::put(RectTransform& child, int axis, float place, float size) {
    child.setInset(axis == 0 ? RectTransform::Edge::left : RectTransform::Edge::top, place, size);
}

template <float LayoutGroup::Padding::* side>
void describePadding(ClassOf<LayoutGroup>& it, const char* name) {
    it.field(
        name, +[](LayoutGroup& self) { return self.padding().*side; },
        +[](LayoutGroup& self, float size) {
            // One side is changed in a copy and handed to setPadding, so that the comparison and
            // the marking there still take place.
            LayoutGroup::Padding padding = self.padding();
            padding.*side = finite(size, "padding");
            self.setPadding(padding);
        });
}

void LayoutGroup::describe(ClassOf<LayoutGroup>& it) {
    it.extends<LayoutController>();
    it.needs<RectTransform>();
    describePadding<&Padding::left>(it, "paddingLeft");
    describePadding<&Padding::right>(it, "paddingRight");
    describePadding<&Padding::top>(it, "paddingTop");
    describePadding<&Padding::bottom>(it, "paddingBottom");
    it.field("childAlignment", &LayoutGroup::childAlignment, &LayoutGroup::setChildAlignment);
}
DORVO_CLASS(LayoutGroup);

}  // namespace dorvo
