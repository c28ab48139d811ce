#pragma once

namespace dorvo {

/// A list that may move its content while a finger drags it, as a chat does when its lines change. A scroll view
/// measures from the beginning of a drag, so the widget under the finger then begins that drag anew.
class DragRebasing {
public:
    virtual ~DragRebasing() = default;

    bool bNeedEndDrag = false;  // set by the list, cleared by the next move of the drag
};

}  // namespace dorvo
