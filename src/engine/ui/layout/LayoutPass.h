#pragma once
#include "engine/object/Object.h"

namespace dorvo {

class LayoutController;
class Transform;

/// Lays out again what the change of a size, a text or the tree may have moved: once a frame, before it is drawn, or at
/// once. It costs nothing where there are no layouts, and next to nothing where nothing has changed.
class LayoutPass {
public:
    /// An object has changed its size or what it wants to be, has come or gone.
    static void mark(Transform& transform);
    static void run();
    /// Also what nobody has marked, from an object down.
    static void runNow(Transform& transform) { mark(transform), run(); }

private:
    friend class LayoutController;
    static void add(LayoutController& controller);
    static void remove(LayoutController& controller);
    static void unmark();
    static std::vector<Ref<LayoutController>> takeMarked();
};

}  // namespace dorvo
