#pragma once
#include "ui/widgets/PinchScrollRect.h"

namespace dorvo {

class DorvoScrollView;

/// A scroll view that tells its widget of pinches. In its first frames, while its content is still being made, it
/// neither glides nor pulls back nor reports.
class DorvoScrollRect : public PinchScrollRect {
public:
    static void describe(ClassOf<DorvoScrollRect>& it);
    static constexpr std::int64_t quietFrames = 10;

    void onStart() override;
    void onUpdate() override;
    void onLateUpdate() override;

    float zoomDeg = 0.05f;  // for the scripts
    Ref<DorvoScrollView> target;

private:
    std::int64_t firstFrame_ = 0;
    float lastSpan_ = 0;  // between the fingers, across plus down
};

}  // namespace dorvo
