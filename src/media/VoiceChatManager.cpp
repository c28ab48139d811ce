/*
 * Registers the component's class; its code is in the header.
 */
#include "media/VoiceChatManager.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

DORVO_CLASS(VoiceChatManager);

}  // namespace dorvo
