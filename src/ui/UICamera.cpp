#include "ui/UICamera.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(UICamera);

}  // namespace dorvo
