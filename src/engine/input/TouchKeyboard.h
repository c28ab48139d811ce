#pragma once
#include "engine/object/Math.h"
#include "engine/object/Object.h"

namespace dorvo {

/// The keyboard that a phone shows on its screen while somebody writes. What is typed on it arrives like everything
/// else, as `Input::strokes`.
class TouchKeyboard : public Object {
public:
    static void describe(ClassOf<TouchKeyboard>& it);

    /// Only phones have one.
    static bool isSupported();
    static bool isVisible() { return visible_; }
    static void show();
    static void hide() { visible_ = false; }
    /// The part of the screen that it covers, in pixels from the bottom left; empty while it isn't there.
    static Rect area();

    /// Whether the phone leaves out its own line of text above the keys.
    static inline bool hidesInput = false;

private:
    static inline bool visible_ = false;
};

}  // namespace dorvo
