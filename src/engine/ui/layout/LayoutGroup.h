#pragma once
#include <vector>

#include "engine/scene/RectTransform.h"
#include "engine/text/TextGenerator.h"
#include "engine/ui/layout/LayoutController.h"
#include "engine/ui/layout/LayoutItem.h"

namespace dorvo {

/// Places the active children of its object.
class LayoutGroup : public LayoutController, public LayoutItem {
public:
    static void describe(ClassOf<LayoutGroup>& it);

    struct Padding {
        float left = 0, right = 0, top = 0, bottom = 0;
        bool operator==(const Padding&) const = default;
    };
    const Padding& padding() const { return padding_; }
    void setPadding(const Padding& padding) { change(padding_, padding); }
    /// Where the children stand in the room that they leave.
    TextAnchor childAlignment() const { return alignment_; }
    void setChildAlignment(TextAnchor alignment) { change(alignment_, alignment); }

protected:
    template <class T>
    void change(T& place, const T& value) {
        if (place == value) return;
        place = value;
        noteChange();
    }
    void noteChange();

    std::vector<Ref<RectTransform>> children() const;
    /// Without its padding.
    float room(int axis) const;
    float paddingOf(int axis) const;
    /// From 0, all that is left over comes behind, to 1, it comes before.
    float alignment(int axis) const;
    /// `place` counts from the left or the top, padding included.
    static void put(RectTransform& child, int axis, float place, float size);
    float firstPlace(int axis) const { return axis == 0 ? padding_.left : padding_.top; }

private:
    Padding padding_;
    TextAnchor alignment_ = TextAnchor::upperLeft;
};

}  // namespace dorvo
