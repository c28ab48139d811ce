#pragma once
#include "resources/DorvoAssetLoader.h"

namespace dorvo {

/// A request, under the name by which the scripts make one for the `DorvoGameCache`.
class DorvoGameCacheData : public ResTempData {
public:
    static void describe(ClassOf<DorvoGameCacheData>& it);
};

/// The short way to loaded objects, and to give back all that a pop-up or a scene held.
class DorvoGameCache : public DorvoDyBehaviour {
public:
    static void describe(ClassOf<DorvoGameCache>& it);

    // Each sets the request's type and begins to load it. What is loaded already is answered before they return, so
    // give the request its callback rather than listen afterwards.
    static Ref<DorvoAssetLoader> createFromRes(const Ref<ResTempData>& request);
    static Ref<DorvoAssetLoader> createMaterial(const Ref<ResTempData>& request);
    static Ref<DorvoAssetLoader> createAudio(const Ref<ResTempData>& request);
    /// A copy of the built-in template `assetId`, at once and past the registry. None, with a line in the log, when
    /// that fails.
    static Ref<SceneObject> immediateCreateFromRes(const Ref<ResTempData>& request);

    /// Its resources, its containers' objects and its timers.
    static void removeByPopup(const std::string& popupName, bool immediate);
    /// The resources, app listeners and timers of the scene that is left, and all sounds.
    static void removeByScene(const std::string& previousScene, const std::string& currentScene, bool immediate);
    /// Only the resources.
    static void removeDomain(const std::string& scene);
    static void removeFromCache(const Ref<ResTempData>& request, bool immediate);

    static std::int32_t getTotalInScene(const std::string& scene);
    /// The names of templates end in "_p".
    static bool isTemplate(const std::string& name) { return name == "p" || name.ends_with("_p"); }
};

}  // namespace dorvo
