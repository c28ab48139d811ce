#pragma once
#include "engine/log/Log.h"
#include "resources/DorvoAssetLoader.h"

namespace dorvo {

/// The scripts' way to loaded objects.
class DorvoGameCache : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<DorvoGameCache>& it) { it.extends<DorvoDyBehaviour>(); }

    /// Begins to load a request as a scene object.
    static Ref<DorvoAssetLoader> createFromRes(const Ref<ResTempData>& request) {
        log::notBuiltYet("DorvoGameCache::createFromRes");
        return nullptr;
    }
};

}  // namespace dorvo
