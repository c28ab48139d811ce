#include "media/GameVideoPlayer.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(GameVideoPlayer);

}  // namespace dorvo
