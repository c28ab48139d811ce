#pragma once
#include "engine/ui/controls/ScrollRect.h"

namespace dorvo {

/// A scroll view whose content may be put elsewhere under the finger, as when a list grows at its front.
class DorvoScrollRectLoop : public ScrollRect {
public:
    static void describe(ClassOf<DorvoScrollRectLoop>& it);

    /// The drag goes on from this position of the content, and the jump gives it no speed.
    void setContentStartPosition(float x, float y);
    void onDrag(PointerEventData& event) override;

private:
    std::optional<Vector2> newStart_;
};

}  // namespace dorvo
