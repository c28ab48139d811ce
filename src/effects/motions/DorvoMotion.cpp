#include "effects/motions/DorvoMotion.h"

namespace dorvo {

DORVO_CLASS(DorvoMotion);

}  // namespace dorvo
