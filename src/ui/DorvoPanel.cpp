#include "ui/DorvoPanel.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoPanel);

}  // namespace dorvo
