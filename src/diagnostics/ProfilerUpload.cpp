#include "diagnostics/ProfilerUpload.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(ProfilerUpload);

}  // namespace dorvo
