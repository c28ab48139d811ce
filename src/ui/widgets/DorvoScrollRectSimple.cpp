/*
 * Describes the simple scroll view to the object system as a plain `ScrollRect`.
 */
#include "ui/widgets/DorvoScrollRectSimple.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

void DorvoScrollRectSimple::describe(ClassOf<DorvoScrollRectSimple>& it) { it.extends<ScrollRect>(); }
DORVO_CLASS(DorvoScrollRectSimple);

}  // namespace dorvo
