#pragma once
#include "engine/ui/controls/ScrollRect.h"

namespace dorvo {

/// A scroll view that keeps quiet in its first frames, as a `DorvoScrollRect` does, and knows no pinch.
class DorvoScrollRectSimple : public ScrollRect {
public:
    static void describe(ClassOf<DorvoScrollRectSimple>& it);

    void onCreated() override;
    void onLateUpdate() override;

private:
    std::int64_t firstFrame_ = 0;
};

}  // namespace dorvo
