#pragma once
#include "core/DorvoBehaviour.h"

namespace dorvo {

/// Sends a new event to a behaviour's own listeners, with that behaviour as its target.
inline void sendOwnEvent(DorvoBehaviour& sender, const std::string& name, const Value& data = {}) {
    if (!sender.haveEventListener(name)) return;
    Ref<DorvoEvent> event = create<DorvoEvent>(name, data);
    event->target = Ref<DorvoBehaviour>(&sender);
    sender.dispatchEvent(event);
}

}  // namespace dorvo
