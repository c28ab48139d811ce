#pragma once
#include "engine/ui/controls/ScrollRect.h"

namespace dorvo {

/// Base of the scroll views that can be pinched: they hold still under two fingers, and go on without a jump under the
/// one that stays.
class PinchScrollRect : public ScrollRect {
public:
    static void describe(ClassOf<PinchScrollRect>& it);

    void onBeginDrag(PointerEventData& event) override;
    void onDrag(PointerEventData& event) override;

private:
    bool wasPinched_ = false;
};

}  // namespace dorvo
