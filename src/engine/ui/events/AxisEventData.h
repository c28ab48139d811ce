#pragma once
#include "engine/object/Math.h"
#include "engine/ui/events/BaseEventData.h"

namespace dorvo {

/// The player moves on from the selected object, by the arrow keys.
class AxisEventData : public BaseEventData {
public:
    static void describe(ClassOf<AxisEventData>& it);

    /// One step to the right is (1, 0), one up (0, 1).
    Vector2 vector{0};
};

}  // namespace dorvo
