/*
 * Holds the sizes that an object should report to layouts, and whether they should pass it over.
 * Each setter stores its value and marks the transform, so that the layouts around it are worked
 * out again. The fields in describe go through the same setters and so mark it too.
 */
#include "engine/ui/layout/LayoutElement.h"

#include "engine/object/ClassOf.h"
#include "engine/object/Finite.h"
#include "engine/ui/layout/LayoutPass.h"

namespace dorvo {

void LayoutElement::set(float& place, float size) {
    // A size below 0 withdraws this element's say: LayoutItem::sizeOf then hears components of
    // lower priority for that part.
    place = finite(size, "a wanted size");
    LayoutPass::mark(transform());
}
void LayoutElement::setIgnored(bool ignored) {
    ignored_ = ignored;
    LayoutPass::mark(transform());
}

// Sizes and the ignored flag count only while the element is running, so switching it on or off
// can move things although no value has changed.
void LayoutElement::onEnabled() { LayoutPass::mark(transform()); }
void LayoutElement::onDisabled() { LayoutPass::mark(transform()); }

void LayoutElement::describe(ClassOf<LayoutElement>& it) {
    it.extends<Component>();
    it.field("ignoreLayout", &LayoutElement::isIgnored, &LayoutElement::setIgnored);
    using E = LayoutElement;
    it.field(
        "minWidth", +[](E& self) { return self.wantedSize(0).minimum; },
        +[](E& self, float to) { self.setMinimumSize(0, to); });
    it.field(
        "minHeight", +[](E& self) { return self.wantedSize(1).minimum; },
        +[](E& self, float to) { self.setMinimumSize(1, to); });
    it.field(
        "preferredWidth", +[](E& self) { return self.wantedSize(0).preferred; },
        +[](E& self, float to) { self.setPreferredSize(0, to); });
    it.field(
        "preferredHeight", +[](E& self) { return self.wantedSize(1).preferred; },
        +[](E& self, float to) { self.setPreferredSize(1, to); });
    it.field(
        "flexibleWidth", +[](E& self) { return self.wantedSize(0).flexible; },
        +[](E& self, float to) { self.setFlexibleSize(0, to); });
    it.field(
        "flexibleHeight", +[](E& self) { return self.wantedSize(1).flexible; },
        +[](E& self, float to) { self.setFlexibleSize(1, to); });
}
DORVO_CLASS(LayoutElement);

}  // namespace dorvo
