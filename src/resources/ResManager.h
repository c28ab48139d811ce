#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/object/FirstUse.h"
#include "resources/ResData.h"

namespace dorvo {

class Dictionary;
class IResManage;
class IlaterDispose;
class ResLoadQueueItem;

/// The registry, which owns every loaded resource. All requests for one resource share one load and one copy, whatever
/// their scene; loaders only borrow it. It goes when no scene holds it any more, and the loaders that brought it end.
/// Main thread only.
class ResManager : public Object {
public:
    static void describe(ClassOf<ResManager>& it);

    /// Once: registers the framework's own scenes.
    static void init();

    // Scenes. Results are delivered only for those that are registered.
    /// It stays for good, whatever the flag says.
    static void registerScene(const std::string& scene, bool noDel = true);
    static void unRegsterScene(const std::string& scene);
    static bool sceneIsShow(const std::string& scene);

    /// The package that stands in for the built-in resources.
    static void setResoucesAB(const Ref<AssetPackage>& package);
    /// A downloaded package has the request's file.
    static bool checkResHaveUpdate(const Ref<ResTempData>& request);

    // Each answers none for a resource that isn't there.
    static Ref<ResLoadBundle> getResLoad(const Ref<ResTempData>& request);
    static Ref<ResLoadBundle> getResLoad(const std::string& id);
    static Ref<ResData> getRes(const Ref<ResTempData>& request);
    static Ref<AssetPackage> getBundle(const Ref<ResTempData>& request);
    /// The request can be answered without a load: with its asset, or with its file or package.
    static bool checkLoadComplete(const Ref<ResTempData>& request, bool isAsset);

    // For loaders. A request names its loader in `target`.
    /// The loader is answered, told to start, or waits for the one that loads.
    static void loader(const Ref<ResTempData>& request, bool isAsset);
    /// The package is open.
    static bool loaderComplete2(const Ref<ResTempData>& request);
    // The request holds its results, and `answer` tells the loader's own listeners, which hear before all who wait.
    static bool loaderComplete(const Ref<ResTempData>& request, const std::function<void()>& answer);
    static bool assetloaderComplete(const Ref<ResTempData>& request, const Ref<Object>& object,
                                    const std::function<void()>& answer);
    static void loaderError(const Ref<ResTempData>& request, bool isAsset);
    /// The loader stops. The next takes over, or else the scene lets go of the unfinished resource.
    static void loaderUnload(const Ref<ResTempData>& request, const Ref<IResManage>& loader);
    static void loaderUnload(const Ref<ResLoadBundle>& entry, const std::string& scene, const Ref<IResManage>& loader);
    /// The loader stops and the next takes over; the scene keeps its hold.
    static void loaderStartNextUnload(const Ref<ResTempData>& request, const Ref<IResManage>& loader, bool = false);
    static bool assetloaderUnload(const Ref<ResTempData>& request);

    // Letting go: at once or after a countdown, as `laterDisposeResBool` says.
    static void removeByScene(const std::string& scene);
    static void removeByType(std::int32_t type);
    /// The url may have its query or not.
    static void removeFromCache(const Ref<ResTempData>& request, bool immediately);

    // What counts down.
    static void addResAssets(const Ref<IlaterDispose>& item);
    static void removeResAssets(const Ref<IlaterDispose>& item);
    /// Once a frame.
    static void resUpdate();
    /// Releases all that may go without waiting.
    static void disposeNow();

    static std::vector<std::string> log();

    static Ref<AssetPackage> resoucesab;
    static FirstUse<Dictionary> resouce_lists;  // the full names in that package, by their short ones
    static inline bool laterDisposeResBool = false;
    static inline bool loaderUnload_enabled = true;  // off while a whole scene goes: nobody takes over then
    static std::vector<Ref<IlaterDispose>> resAssets;
    static std::vector<std::string> tmp_scs;  // the scenes whose built-in resources must stay in this frame
};

}  // namespace dorvo
