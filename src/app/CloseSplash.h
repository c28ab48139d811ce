#pragma once
#include "engine/scene/Component.h"
#include "sdk/SDKEventManager.h"

namespace dorvo {

/// Has the phone take its splash screen away when the scene stands.
class CloseSplash : public Component {
public:
    static void describe(ClassOf<CloseSplash>& it) { it.extends<Component>(); }
    void onStart() override { Tolvane::SDKEventManager::CloseSplash(); }
};

}  // namespace dorvo
