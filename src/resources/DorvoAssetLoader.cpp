#include "resources/DorvoAssetLoader.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(DorvoAssetLoader);

}  // namespace dorvo
