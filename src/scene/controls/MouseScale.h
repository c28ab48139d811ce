#pragma once
#include "scene/controls/MouseBase.h"
#include "scene/controls/Pinch.h"

namespace dorvo {

/// Sends the app event "zoomBigEvent" for each step in which two fingers spread, and "zoomSmallEvent" for each in which
/// they close: from its start at most 50 steps up and 40 down.
class MouseScale : public MouseBase {
public:
    static void describe(ClassOf<MouseScale>& it);
    void onUpdate() override;

    float moveSpeed = 1;  // 1 after a step up, -1 after one down

private:
    Pinch pinch_;
    std::int32_t steps_ = 0;
};

}  // namespace dorvo
