#pragma once
#include <cstdint>

namespace dorvo {

class ScrollRect;

/// Lets a list come to rest on one of some evenly spaced pages. After a drag it waits until the list has slowed down,
/// and from then until the next drag it pulls it to the nearest page.
class PageSnapping {
public:
    bool applies() const { return enabled && pageNum > 1; }
    void beginDrag();
    void endDrag();
    /// No pages, and nothing under way.
    void reset();
    /// Once a frame. True in the one in which the list has as good as arrived at `targetIndex`.
    bool step(ScrollRect& view, int axis);

    bool enabled = false;
    std::int32_t pageNum = 0;
    float smooting = 10;        // how hard it pulls
    float distanceEnd = 0.05f;  // near enough, as a share of the whole way
    float targetPos = 0;        // a normalized position
    std::int32_t targetIndex = 0;

private:
    void waitForRest(const ScrollRect& view, int axis);
    void chooseTarget(float position, int axis);

    enum class State { idle, dragged, settling, snapping };
    State state_ = State::idle;
    bool owesArrival_ = false;
    float lastLocation = 0;  // of the content; 0 until it has been seen
    double keepScrollTime = 0;
};

}  // namespace dorvo
