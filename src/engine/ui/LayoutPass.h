#pragma once
#include "engine/object/Object.h"

namespace dorvo {

class LayoutController;
class RectTransform;
class Transform;

/// Lays out again what the change of a size, a text or the tree may have moved: once a frame, before it is drawn, or at
/// once.
class LayoutPass {
public:
    /// A rectangle, or what one wants to be, has changed its size.
    static void mark() { marked_ = true; }
    static void run();
    /// Everything from a rectangle down, without waiting for the frame.
    static void runNow(RectTransform& rect);

private:
    friend class LayoutController;
    static void add(const Ref<LayoutController>& controller);
    static void remove(const Ref<LayoutController>& controller);
    static void layOut(const Transform* below);

    inline static bool marked_ = false;
};

}  // namespace dorvo
