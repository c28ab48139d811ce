#pragma once
#include "engine/object/Finite.h"
#include "engine/ui/layout/LayoutGroup.h"

namespace dorvo {

/// Places its children one behind the other.
///
/// It sizes them by what they ask for, unless `childControlWidth` and `childControlHeight` are off. What is left over
/// goes to those that are flexible; with `expands` all of them are.
class LineLayoutGroup : public LayoutGroup {
public:
    static void describe(ClassOf<LineLayoutGroup>& it);

    float spacing() const { return spacing_; }
    void setSpacing(float spacing) { change(spacing_, finite(spacing, "spacing")); }
    /// Axis 0 is the width.
    bool sizesChildren(int axis) const { return sizes_[axis]; }
    void setSizesChildren(int axis, bool sizes) { change(sizes_[axis], sizes); }
    bool expands(int axis) const { return expands_[axis]; }
    void setExpands(int axis, bool expands) { change(expands_[axis], expands); }

    WantedSize wantedSize(int axis) const override;
    void layOut(int axis) override;

protected:
    explicit LineLayoutGroup(int along) : along_(along) {}

private:
    WantedSize wantedBy(const RectTransform& child, int axis) const;
    void layOutAlong(const std::vector<Ref<RectTransform>>& children);
    void layOutAcross(const std::vector<Ref<RectTransform>>& children);

    int along_;
    float spacing_ = 0;
    bool sizes_[2] = {true, true}, expands_[2] = {false, false};
};

/// From left to right.
class HorizontalLayoutGroup : public LineLayoutGroup {
public:
    HorizontalLayoutGroup() : LineLayoutGroup(0) {}
    static void describe(ClassOf<HorizontalLayoutGroup>& it);
};

/// From top to bottom.
class VerticalLayoutGroup : public LineLayoutGroup {
public:
    VerticalLayoutGroup() : LineLayoutGroup(1) {}
    static void describe(ClassOf<VerticalLayoutGroup>& it);
};

}  // namespace dorvo
