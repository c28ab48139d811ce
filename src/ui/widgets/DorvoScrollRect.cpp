#include "ui/widgets/DorvoScrollRect.h"

namespace dorvo {

DORVO_CLASS(DorvoScrollRect);

}  // namespace dorvo
