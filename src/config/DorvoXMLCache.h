#pragma once
#include <vector>

#include "engine/scene/SceneObject.h"

namespace dorvo {

/// Components that hold configuration files, and go together.
class DorvoXMLCache : public Component {
public:
    static void describe(ClassOf<DorvoXMLCache>& it) {
        it.extends<Component>();
        it.variable("caches", &DorvoXMLCache::caches);
    }
    void onCreated() override { caches.emplace_back(this); }
    /// Destroys the scene object of every one.
    static void dispose2() {
        for (const Ref<DorvoXMLCache>& cache : std::exchange(caches, {}))
            if (cache) cache->sceneObject().destroy();
    }

    static inline std::vector<Ref<DorvoXMLCache>> caches;
};

}  // namespace dorvo
