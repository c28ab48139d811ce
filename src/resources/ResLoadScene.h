#pragma once
#include "resources/ResLoadBundle.h"

namespace dorvo {

class ResLoadQueueItem;

/// The entries of the registry: one dictionary for all scenes, and what concerns one scene in it.
class ResLoadScene : public Object {
public:
    static void describe(ClassOf<ResLoadScene>& it);

    /// Registers the request of a loader, which is then answered, started, or waits.
    void loader(const Ref<ResTempData>& request, bool isAsset) { loader2(request, nullptr, isAsset); }
    /// The queue goes on when the loader has to wait.
    void loader2(const Ref<ResTempData>& request, const Ref<ResLoadQueueItem>& queue, bool isAsset);

    /// None for no request, and for a resource that isn't there.
    static Ref<ResLoadBundle> getResLoad(const Ref<ResTempData>& request);
    static Ref<ResLoadBundle> getResLoad(const std::string& id);
    static std::vector<Ref<ResLoadBundle>> getCache();
    static std::vector<Ref<ResLoadBundle>> getCacheByPoolSign(const std::string& sign);
    /// The entries that the scene holds, or did.
    static std::int32_t getTotalInScene(const std::string& scene);

    static void addResRef(const Ref<ResTempData>& request);
    static void recordStartTime(const Ref<ResTempData>& request);

    /// Releases the request's resource: at once whoever holds it, or later unless another scene does. False when it
    /// isn't there.
    static bool removeRes(const Ref<ResTempData>& request, bool immediately);
    /// Only takes it out of the dictionary.
    static void removeRes(const std::string& id);
    /// The same, unless another entry has taken its place.
    static void unlist(const ResLoadBundle& entry);
    /// The scene lets go of everything.
    static void removeByScene(const std::string& scene);
    /// This scene lets go of what it asked for first, of one type.
    void removeByType(std::int32_t type);
    /// Releases what no scene holds, without waiting for its countdown.
    static void removeNoUsed();

    std::vector<std::string> log() const;

    std::string scene;

private:
    Ref<ResLoadBundle> addEntry(const Ref<ResTempData>& request);
};

}  // namespace dorvo
