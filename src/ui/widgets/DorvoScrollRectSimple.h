#pragma once
#include "engine/ui/controls/ScrollRect.h"
#include "ui/widgets/QuietAtFirst.h"

namespace dorvo {

/// A scroll view that keeps quiet in its first frames, as a `DorvoScrollRect` does, and knows no pinch.
class DorvoScrollRectSimple : public QuietAtFirst<ScrollRect> {
public:
    static void describe(ClassOf<DorvoScrollRectSimple>& it);

    void onCreated() override { beginQuietFrames(); }
};

}  // namespace dorvo
