#pragma once
#include <functional>
#include <string>
#include <vector>

#include "engine/object/Object.h"
#include "resources/IResManage.h"
#include "resources/IlaterDispose.h"

namespace dorvo {

/// The registry's entry for one resource: who loads it, who waits for it, and which scenes hold it.
///
/// A resource comes in two steps, each with a master of its own: a loader brings the file or the package, and an asset
/// loader takes an asset out. Whenever a master ends, well or not, all who wait for its step are seen to.
class ResLoadBundle : public Object, public IlaterDispose {
public:
    static void describe(ClassOf<ResLoadBundle>& it);
    void releaseHeld() override;

    /// An asset was taken out.
    bool isCompleted() const;
    /// The file or package is there.
    bool isCompleted2() const;
    /// The package is open.
    bool isCompleted3() const;
    /// A master is bringing the file or package, or taking an asset out.
    bool isBeingLoaded() const;
    /// The request can be answered without a load.
    bool serves(const ResTempData& request, bool isAsset) const;
    Ref<Object> mainAssets() const;

    /// Answers the request's loader, starts it, or lets it wait. True when it waits.
    bool admit(const Ref<ResTempData>& request, bool isAsset);

    // What the loaders tell. One that has its result first answers itself. Those who wait come next, whatever that
    // answer does to this entry.
    using Answer = std::function<void()>;
    void loaderComplete2(const Ref<ResTempData>& request);
    void loaderComplete(const Ref<ResTempData>& request, const Answer& answer);
    void assetloaderComplete(const Ref<ResTempData>& request, const Ref<Object>& object, const Answer& answer);
    /// All who wait for the same hear of it. An entry that has nothing is released, but no loader ends with it.
    void loaderError(const Ref<ResTempData>& request, bool isAsset);
    /// It neither waits nor loads any more, and the next in line takes over. True when it was the master at work and
    /// nobody is left to do so.
    bool leave(const Ref<IResManage>& loader);
    /// The loader won't end with this entry.
    void spare(const Ref<IResManage>& loader);

    // Those who wait, in the order in which they came.
    std::vector<Ref<IResManage>> get_bindTarget_a() const;
    std::int32_t getBindTargetTotal() const { return static_cast<std::int32_t>(waiting_.size()); }
    void addBindTarget(const Ref<IResManage>& loader);
    void removeBindTarget(const Ref<IResManage>& loader);
    void removeBindTargetAt(std::int32_t index);
    /// Takes the first out; none when nobody waits.
    Ref<IResManage> getFirst();

    // The scenes.
    /// The request's scene holds it.
    void addResRef(const Ref<ResTempData>& request);
    /// Whether the scene knew it.
    bool removeResRef(const std::string& scene);
    /// The scene holds it, or did.
    bool isInScene(const std::string& scene) const;
    /// How many scenes hold it.
    std::int32_t getRefTotal() const;
    void clearResRef() override { refScene_ls.clear(); }

    // Its release. What doesn't come from a package goes together with all else of its scenes.
    bool Dispose(const std::string& scene, bool removeFromList) override;
    bool laterDispose(const std::string& scene) override;
    void checkAdd(std::int32_t frame) override;
    bool checkDispose(std::int32_t frame) override;
    bool disposeNow(std::int32_t frame) override;

    std::string log() const;

    Ref<ResData> assetData;  // none once it is released
    Ref<IResManage> masterLoad, masterAssetLoad;
    std::string scene;               // of the first request
    std::string resIdNoScene;        // as the first request gave it
    std::int32_t frame = 0;          // in which it was made
    std::int32_t startLoadTime = 0;  // the frame in which a load last began
    std::int32_t initLoadTime = 0;   // for the scripts
    std::int32_t dispose_total = 0;  // the frames of its countdown
    bool isDispose = false;

private:
    struct Waiter {
        Ref<IResManage> loader;
        std::int64_t load;
        bool isOpen() const { return load != 0 && loader->openLoad() == load; }
    };
    struct Hold {
        std::string scene;
        bool isHeld;
    };

    Ref<IResManage>& master(bool isAsset) { return isAsset ? masterAssetLoad : masterLoad; }
    bool isAtWork(bool isAsset) const;
    std::vector<Waiter> takeWaiting(bool isAsset);
    void answerAll(const std::vector<Waiter>& waiting, bool isAsset);
    void tell(const Answer& everybody);
    bool isFromPackage() const;
    bool checkDelTmp_sc() const;
    bool isForGood() const;
    void release(bool removeFromList);
    void end();

    std::vector<Waiter> waiting_;
    std::vector<Waiter> alone_;         // they load an asset of their own beside the master
    std::int64_t mastersLoad_[2] = {};  // the load with which each master is at work
    std::int32_t telling_ = 0;          // above 0 while it hands out results
    std::vector<Hold> refScene_ls;
    std::int32_t dispose_n = -1;  // the frames counted; -1 without a countdown
};

}  // namespace dorvo
