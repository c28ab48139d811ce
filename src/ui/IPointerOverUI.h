#pragma once
#include "engine/object/Math.h"

namespace dorvo {

class Canvas;

/// Whether the interface lies at a point of the screen.
class IPointerOverUI {
public:
    /// Something of one canvas; false when that can't be touched.
    static bool IsPointerOverUIObjectS(const Canvas& canvas, Vector2 screenPoint);
    /// Anything, at the mouse.
    static bool IsPointerOverUIObjectA();
};

}  // namespace dorvo
