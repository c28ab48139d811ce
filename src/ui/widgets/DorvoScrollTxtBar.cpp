/*
 * Makes the text's scroll bar known; it adds no behavior.
 */
#include "ui/widgets/DorvoScrollTxtBar.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoScrollTxtBar);

}  // namespace dorvo
