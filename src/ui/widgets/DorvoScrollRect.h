#pragma once
#include "ui/widgets/PinchScrollRect.h"
#include "ui/widgets/QuietAtFirst.h"

namespace dorvo {

class DorvoScrollView;

/// A scroll view that tells its widget of pinches, and keeps quiet in the frames after its start.
class DorvoScrollRect : public QuietAtFirst<PinchScrollRect> {
public:
    static void describe(ClassOf<DorvoScrollRect>& it);

    void onStart() override { beginQuietFrames(); }
    void onUpdate() override;

    float zoomDeg = 0.05f;  // for the scripts
    Ref<DorvoScrollView> target;

private:
    float lastSpan_ = 0;  // between the fingers, across plus down
};

}  // namespace dorvo
