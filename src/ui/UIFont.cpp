/*
 * Registers the font component's base class and its one field.
 */
#include "ui/UIFont.h"

namespace dorvo {

void UIFont::describe(ClassOf<UIFont>& it) {
    it.extends<DorvoBehaviour>();
    it.field("font", &UIFont::font);
}
DORVO_CLASS(UIFont);

}  // namespace dorvo
