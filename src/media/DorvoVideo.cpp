#include "media/DorvoVideo.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoVideo);

}  // namespace dorvo
