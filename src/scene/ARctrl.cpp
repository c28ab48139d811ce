#include "scene/ARctrl.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(ARctrl);

}  // namespace dorvo
