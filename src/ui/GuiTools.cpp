#include "ui/GuiTools.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(GuiTools);

}  // namespace dorvo
