/*
 * Lets the voice chat component be created and described, and reports each construction to the log
 * as not built yet.
 */
#pragma once
#include "engine/log/Log.h"
#include "engine/scene/Component.h"

namespace dorvo {

/// Voice chat rooms.
class VoiceChatManager : public Component {
public:
    VoiceChatManager() { log::notBuiltYet("VoiceChatManager"); }
    static void describe(ClassOf<VoiceChatManager>& it) { it.extends<Component>(); }
};

}  // namespace dorvo
