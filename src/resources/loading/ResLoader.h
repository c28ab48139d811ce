#pragma once
#include "core/DorvoDyComponent.h"
#include "resources/IDorvoLoader.h"
#include "resources/IResManage.h"
#include "resources/ResTempData.h"

namespace dorvo {

class AssetSource;
class PendingOperation;
class Task;

/// What the two loaders share. A loader serves one request at a time, and answers it once: with "onCompleteEvent" or
/// "onErrorEvent", perhaps before `load` returns. The next `load`, `unload` and `Dispose` end the request in silence,
/// also from inside any of its events.
class ResLoader : public DorvoDyComponent, public IResManage, public IDorvoLoader {
public:
    static void describe(ClassOf<ResLoader>& it);
    ResLoader();
    ~ResLoader() override;

    /// A request that names nothing, or has no scene, is only logged.
    virtual void load(const Ref<ResTempData>& request) = 0;
    void startLoad(bool fromQueue) override = 0;
    void Dispose() override { DorvoDyComponent::Dispose(); }

    // Of its request; empty without one.
    const Ref<ResTempData>& resData() const override { return DorvoDyComponent::resData(); }
    std::string url() const { return resData() ? resData()->url : ""; }
    std::string assetId() const { return resData() ? resData()->assetId : ""; }
    std::string resId() const override { return resData() ? resData()->resId() : ""; }

    /// Something is under way in the background.
    bool isLoading() const override { return canUpdate_; }
    bool isAssetLoader() const override { return isAssetLoader_; }
    void setAssetLoader(bool is) { isAssetLoader_ = is; }
    std::int64_t openLoad() const override { return openLoad_; }
    bool checkCanDispose(const Ref<ResData>& record) override;
    /// It owes an answer, and the registry knows the resource.
    bool checkEnabledLoad() const { return openLoad_ != 0 && entry(); }

    std::string newURL;       // where the request's url leads
    std::int32_t compid = 0;  // tells the requesters of one resource apart
    bool fromImage = false;   // for an image widget: a plain loader works on the caller's own record
    bool isLoadComplete = false;
    bool child_Dispose_b = false;  // disposed, or just being so

protected:
    void onEnd() override;

    /// From here on it owes the answer to this request.
    void begin(const Ref<ResTempData>& request);
    /// The request's paths are settled: from here on its url may lose its ending.
    void settle() { key_ = resData()->resIdNoScene(); }
    /// It owes no answer any more.
    void close();
    /// Raises the event that ends the request.
    void answer(const char* event, const Value& data);
    /// The registry's entry for the open request; none before it is registered and after its release.
    Ref<ResLoadBundle> entry() const;
    /// Answers at once when the request is for an atlas that needs no load.
    bool answersAtlas();

    /// Goes on with `then` in the frame in which the operation is done.
    void await(const Ref<PendingOperation>& operation, const Callback<void()>& then, bool skipPause);
    void stoploadTask();

    /// Where the request's built-in resource is: in the app, or in the package that stands in for that.
    Ref<AssetSource> builtInSource() const;
    /// The class of asset that the request wants.
    const ClassInfo& wantedClass() const;

    bool canUpdate_ = false;

private:
    Ref<Task> loadTask_;
    std::string key_;  // an image's record may have changed when its load is cancelled
    std::int64_t openLoad_ = 0;
    bool isAssetLoader_ = false;
};

}  // namespace dorvo
