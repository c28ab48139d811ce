/*
 * Keeps track of whether the on-screen keyboard is shown and tells scripts about it.
 */
#include "engine/input/TouchKeyboard.h"

#include "engine/drawing/Screen.h"
#include "engine/object/ClassOf.h"
#include "engine/platform/Platform.h"

namespace dorvo {

bool TouchKeyboard::isSupported() { return Platform::isPhone(); }
// On anything but a phone this stays false, so area() is empty there too.
void TouchKeyboard::show() { visible_ = isSupported(); }

Rect TouchKeyboard::area() {
    if (!visible_) return {};
    // On a screen of 1000 by 2000 pixels this is the lowest 800 rows.
    return {0, 0, static_cast<float>(Screen::width()), static_cast<float>(Screen::height()) * 0.4f};
}

void TouchKeyboard::describe(ClassOf<TouchKeyboard>& it) {
    it.extends<Object>();
    it.abstract();
    it.staticProperty("isSupported", &TouchKeyboard::isSupported);
    it.staticProperty("visible", &TouchKeyboard::isVisible);
    it.staticProperty("area", &TouchKeyboard::area);
    it.variable("hideInput", &TouchKeyboard::hidesInput);
}
DORVO_CLASS(TouchKeyboard);

}  // namespace dorvo
