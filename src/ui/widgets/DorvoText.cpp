#include "ui/widgets/DorvoText.h"

namespace dorvo {

DORVO_CLASS(DorvoText);

}  // namespace dorvo
