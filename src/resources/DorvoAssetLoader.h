#pragma once
#include "resources/loading/ResLoader.h"

namespace dorvo {

class AssetPackage;
class AssetRequest;
class DorvoLoader;

/// Loads one named asset, out of a package or the built-in resources. Of a template the caller gets a live copy, below
/// the request's parent. The request's scene must be registered, or nothing happens.
///
/// The result goes to the request's callback, or else to the scripts by its proxy id, and then out as the `data` of
/// "onCompleteEvent". What is missing or damaged, or doesn't come within a minute, raises "onErrorEvent" and calls no
/// callback. Both events have the loader as their `target`.
class DorvoAssetLoader : public ResLoader {
public:
    static void describe(ClassOf<DorvoAssetLoader>& it);

    void load(const Ref<ResTempData>& request) override;

    /// The result; while it is still on its way, the asset itself.
    Ref<Object> getValue() const { return asset_ ? asset_ : data; }
    /// The asset itself, never a copy.
    Ref<Object> getValue2() const;
    std::string getText();
    std::string getDecryptText();
    // Of the asset that loads in the background.
    bool haveValue() const { return assetRequest_ != nullptr; }
    bool isDone() const;
    float getprogress() const;

    /// Stops. The result stays.
    void unload() override;
    void stopLoad() override { unload(); }
    /// Ends it, and the request's scene lets go of the resource.
    void disposeAndDelCache();

    // For the registry and the queues.
    void startLoad(bool fromQueue) override;
    void loadBundleComplete(const Ref<ResLoadBundle>& entry) override;
    void loadBundleError(const Ref<ResLoadBundle>& entry) override;
    void laterLoad(const Ref<Object>& asset) override;
    /// Takes the asset at once: out of the package, the app, or the package that stands in for the app.
    void __load22() override;
    void __load23() override;
    void __load233();

    Ref<Object> data;  // the result

private:
    bool accepts(ResTempData& request) const;
    bool resolve();
    bool locate();
    void noteAtlas();
    void chooseWay(const std::string& address);
    void startLoader2(const std::string& address);
    void dropLoader3();
    void onLoad3Complete(DorvoEvent&);
    void onLoad3Error(DorvoEvent&) { fail(); }
    Ref<Object> fileAsAsset();

    bool mayGoOn();
    Ref<AssetPackage> package() const;
    std::string builtInName() const;
    void take(const Ref<AssetSource>& source, const std::string& name, bool later);
    void takeFromPackage(bool later);
    void onAsset();
    void took(const Ref<Object>& asset);
    void dispatchComplete(const Ref<Object>& asset, bool isShared);
    void checkLaterLoader();
    Ref<Object> instantiate();
    void fail();
    void stopWork();

    Ref<DorvoLoader> loader3_;  // brings the package or the file
    Ref<AssetRequest> assetRequest_;
    Ref<Object> asset_;  // until it is delivered
};

}  // namespace dorvo
