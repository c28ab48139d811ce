#pragma once

namespace dorvo {

class RectTransform;

/// Lays out again what has changed its size: once a frame, before it is drawn, or at once.
class LayoutPass {
public:
    /// The rectangle, or what it wants to be, has changed.
    static void mark(RectTransform& rect);
    static void run();
    /// Everything below a rectangle, without waiting for the frame.
    static void runNow(RectTransform& rect);
};

}  // namespace dorvo
