#include "resources/ResLoadScene.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(ResLoadScene);

}  // namespace dorvo
