/*
 * Lines up children along one axis and fits each of them into the room on the other. wantedBy says
 * what a single child wants, and wantedSize combines these for the group's own parent and for
 * layOutAlong. layOut is called for one axis at a time and chooses between layOutAlong, which
 * shares out the length, and layOutAcross, which treats each child by itself.
 */
#include "engine/ui/layout/LineLayoutGroup.h"

#include <algorithm>

#include "engine/object/ClassOf.h"
#include "engine/scene/SceneObject.h"

namespace dorvo {

WantedSize LineLayoutGroup::wantedBy(const RectTransform& child, int axis) const {
    WantedSize wanted{0, 0, 0};
    if (sizes_[axis])
        wanted = LayoutItem::sizeOf(child.sceneObject(), axis);
    else
        wanted.minimum = wanted.preferred = axis == 0 ? child.rect().width : child.rect().height;
    // Expanding gives a share of at least 1; a child that asks for a larger one keeps it.
    if (expands_[axis]) wanted.flexible = std::max(wanted.flexible, 1.0f);
    return wanted;
}

WantedSize LineLayoutGroup::wantedSize(int axis) const {
    WantedSize all{0, 0, 0};
    std::vector<Ref<RectTransform>> children = this->children();
    for (const Ref<RectTransform>& child : children) {
        WantedSize one = wantedBy(*child, axis);
        // Along the line the children's sizes add up; across it the largest decides.
        if (axis == along_) {
            all.minimum += one.minimum, all.preferred += one.preferred, all.flexible += one.flexible;
        } else {
            all.minimum = std::max(all.minimum, one.minimum), all.preferred = std::max(all.preferred, one.preferred);
            all.flexible = std::max(all.flexible, one.flexible);
        }
    }
    float more = paddingOf(axis);
    // The check for no children matters: the size is unsigned, and 0 - 1 would wrap to a huge
    // number.
    if (axis == along_ && !children.empty()) more += spacing_ * (children.size() - 1);
    all.minimum += more, all.preferred += more;
    return all;
}

void LineLayoutGroup::layOut(int axis) { axis == along_ ? layOutAlong(children()) : layOutAcross(children()); }

void LineLayoutGroup::layOutAlong(const std::vector<Ref<RectTransform>>& children) {
    int axis = along_;
    WantedSize all = wantedSize(axis);
    // The padding is added back because the sums from wantedSize already contain it, along with
    // the spacing.
    float length = room(axis) + paddingOf(axis), left = length - all.preferred;
    // Too little room takes from each what it can spare; more than enough goes to the flexible ones.
    float spare = all.preferred - all.minimum;
    // The part of the spare size that each child keeps. With minimum 100, preferred 300 and length
    // 200 it is 100 / 200 = 0.5. Below the minimum it is 0, and the children run over the end.
    float kept = left >= 0 ? 1 : spare > 0 ? std::clamp((length - all.minimum) / spare, 0.0f, 1.0f) : 0;
    // With 90 left over and flexible sizes of 1 and 2 a share is 30, so the children gain 30 and
    // 60.
    float share = left > 0 && all.flexible > 0 ? left / all.flexible : 0;
    float place = firstPlace(axis);
    // Only when no child takes the leftover does the line move as a whole.
    if (left > 0 && all.flexible <= 0) place += left * alignment(axis);
    for (const Ref<RectTransform>& child : children) {
        WantedSize one = wantedBy(*child, axis);
        float slot = one.minimum + (one.preferred - one.minimum) * kept + one.flexible * share;
        float size = sizes_[axis] ? slot : one.preferred;
        // A child that is not sized by the group keeps its size and is aligned within its slot:
        // 100 in a slot of 150, centred, starts 25 in. The next child follows the slot, not the
        // size.
        put(*child, axis, place + (slot - size) * alignment(axis), size);
        place += slot + spacing_;
    }
}

void LineLayoutGroup::layOutAcross(const std::vector<Ref<RectTransform>>& children) {
    int axis = 1 - along_;
    float room = this->room(axis);
    for (const Ref<RectTransform>& child : children) {
        WantedSize one = wantedBy(*child, axis);
        float size = one.preferred;
        // A flexible child fills the room, another gets at most the room, and neither goes below
        // its minimum, even if it then sticks out.
        if (sizes_[axis]) size = std::max(one.minimum, one.flexible > 0 ? room : std::min(room, one.preferred));
        put(*child, axis, firstPlace(axis) + (room - size) * alignment(axis), size);
    }
}

void LineLayoutGroup::describe(ClassOf<LineLayoutGroup>& it) {
    it.extends<LayoutGroup>();
    using G = LineLayoutGroup;
    it.field("spacing", &G::spacing, &G::setSpacing);
    it.field(
        "childControlWidth", +[](G& self) { return self.sizesChildren(0); },
        +[](G& self, bool sizes) { self.setSizesChildren(0, sizes); });
    it.field(
        "childControlHeight", +[](G& self) { return self.sizesChildren(1); },
        +[](G& self, bool sizes) { self.setSizesChildren(1, sizes); });
    it.field(
        "childForceExpandWidth", +[](G& self) { return self.expands(0); },
        +[](G& self, bool expands) { self.setExpands(0, expands); });
    it.field(
        "childForceExpandHeight", +[](G& self) { return self.expands(1); },
        +[](G& self, bool expands) { self.setExpands(1, expands); });
}
void HorizontalLayoutGroup::describe(ClassOf<HorizontalLayoutGroup>& it) { it.extends<LineLayoutGroup>(); }
void VerticalLayoutGroup::describe(ClassOf<VerticalLayoutGroup>& it) { it.extends<LineLayoutGroup>(); }
DORVO_CLASS(LineLayoutGroup);
DORVO_CLASS(HorizontalLayoutGroup);
DORVO_CLASS(VerticalLayoutGroup);

}  // namespace dorvo
