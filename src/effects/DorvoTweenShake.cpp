#include "effects/DorvoTweenShake.h"

namespace dorvo {

DORVO_CLASS(DorvoTweenShake);

}  // namespace dorvo
