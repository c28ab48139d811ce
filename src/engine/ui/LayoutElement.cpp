/*
 * Lets an object state its own sizes for the layout, or be ignored by it. A change is stored first
 * and then marks a layout pass; the described fields reach the sizes by axis, 0 for widths and 1
 * for heights.
 */
#include "engine/ui/LayoutElement.h"

#include "engine/object/ClassOf.h"
#include "engine/ui/LayoutPass.h"

namespace dorvo {

// Takes the member to write by reference, so storing and marking stay together. It marks even when
// the size is the same.
void LayoutElement::set(float& place, float size) {
    place = size;
    LayoutPass::mark();
}
void LayoutElement::setIgnored(bool ignored) {
    ignored_ = ignored;
    LayoutPass::mark();
}

void LayoutElement::describe(ClassOf<LayoutElement>& it) {
    it.extends<Component>();
    it.field("ignoreLayout", &LayoutElement::isIgnored, &LayoutElement::setIgnored);
    using E = LayoutElement;
    // The methods take an axis and a field has none, so each lambda fixes it; width and height
    // must use the same one for reading and writing.
    it.field("minWidth", +[](E& self) { return self.minimumSize(0); }, +[](E& self, float to) { self.setMinimumSize(0, to); });
    it.field("minHeight", +[](E& self) { return self.minimumSize(1); }, +[](E& self, float to) { self.setMinimumSize(1, to); });
    it.field("preferredWidth", +[](E& self) { return self.preferredSize(0); },
             +[](E& self, float to) { self.setPreferredSize(0, to); });
    it.field("preferredHeight", +[](E& self) { return self.preferredSize(1); },
             +[](E& self, float to) { self.setPreferredSize(1, to); });
    it.field("flexibleWidth", +[](E& self) { return self.flexibleSize(0); },
             +[](E& self, float to) { self.setFlexibleSize(0, to); });
    it.field("flexibleHeight", +[](E& self) { return self.flexibleSize(1); },
             +[](E& self, float to) { self.setFlexibleSize(1, to); });
}

}  // namespace dorvo
