#include "ui/DorvoTouchUI.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoTouchUI);

}  // namespace dorvo
