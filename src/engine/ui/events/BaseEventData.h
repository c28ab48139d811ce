#pragma once
#include "engine/object/Object.h"

namespace dorvo {

/// What the interface tells an object: of a finger or the mouse, and of the selected object.
enum class EventKind {
    // clang-format off
    enter, exit, down, up, click, prepareDrag, beginDrag, drag, endDrag, scroll,
    select, updateSelected, deselect, move, submit,
    // clang-format on
};

/// What happened, for its handlers. Code may also make such a record by hand.
class BaseEventData : public Object {
public:
    static void describe(ClassOf<BaseEventData>& it);

    /// Set by a handler that leaves nothing to do for others: keys that a text field took don't move the selection.
    bool used = false;
};

}  // namespace dorvo
