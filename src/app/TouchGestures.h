#pragma once
#include <cstddef>
#include <cstdint>

#include "engine/object/Math.h"

namespace dorvo {

/// Turns touches into app events: "touchMoveEvent" when a single finger slides, and "twoTouchMoveEvent" in every frame
/// with two fingers. Each report tells the way since the last one.
class TouchGestures {
public:
    /// Once a frame. Without `slidesWanted` a single finger isn't reported, and two only with their positions.
    void update(bool slidesWanted);

private:
    struct Slide {
        std::int32_t direction = 0;  // a `DorvoInputManager::Dir`; 0 when the finger rests
        Vector2 way{0};
    };
    void startWays();
    void oneFingerTouchUpdate(bool slidesWanted);
    void twoFingerTouchUpdate(bool slidesWanted);
    Slide checkTwoTouchMoveDorvoEvent(std::int32_t index, bool slidesWanted);
    Slide takeSlide(std::int32_t index);

    Vector2 starts_[2]{};  // where each finger's way began
    std::size_t fingers_ = 0;
};

}  // namespace dorvo
