#pragma once
#include "engine/log/Log.h"
#include "engine/ui/ScrollRect.h"

namespace dorvo {

/// A scroll view that knows two fingers.
class DorvoScrollRect : public ScrollRect {
public:
    static void describe(ClassOf<DorvoScrollRect>& it) { it.extends<ScrollRect>(); }
};

}  // namespace dorvo
