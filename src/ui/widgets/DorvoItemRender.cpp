/*
 * Makes the item class known; its description stands in the header.
 */
#include "ui/widgets/DorvoItemRender.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoItemRender);

}  // namespace dorvo
