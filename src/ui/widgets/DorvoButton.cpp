#include "ui/widgets/DorvoButton.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoButton);

}  // namespace dorvo
