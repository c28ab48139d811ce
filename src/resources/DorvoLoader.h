#pragma once
#include "engine/object/FirstUse.h"
#include "net/download/IDownloadClient.h"
#include "resources/loading/ResLoader.h"

namespace dorvo {

class AssetPackage;
class AssetRequest;
class BundleGroupLoader;
class Dictionary;
class DownloadHandle;
class LoadWorkers;
class SoundClip;
class WebRequest;
enum class LoadWay;

/// Loads one resource as a whole: a picture, a sound, a text, an asset package or an archive; from the app, a file, a
/// downloaded package or the web.
///
///     Ref<DorvoLoader> loader = create<DorvoLoader>();
///     loader->addEventListener(DorvoEventEnum::onCompleteEvent, {this, &Portrait::onLoaded});
///     loader->load(request);
///
/// Its events have it as their `target`. "onCompleteEvent" and "onErrorEvent" carry its own copy of the request, with
/// the results in it; one that only waited for another's load gets the error without. "onProgressEvent" carries the
/// share and its text. The registry disposes of it together with what it has loaded: look at `isDispose` before you use
/// one again.
class DorvoLoader : public ResLoader, public IDownloadClient {
public:
    static void describe(ClassOf<DorvoLoader>& it);

    void load(const Ref<ResTempData>& request) override;

    // The results, by the request's type.
    std::string getText();
    Ref<Texture2D> getTexture();
    Ref<SoundClip> getAudio();
    Ref<AssetPackage> getBundle() const;
    /// The package's main asset.
    Ref<SceneObject> getSceneObject() const override;
    /// A built-in resource.
    Ref<Object> getData() const { return data.object(); }
    /// What was fetched, as it came.
    Bytes getBytes() const;
    void clearCacheBytes() { cacheBytes_ = {}; }
    std::string getError() const { return error_; }
    bool isHttp() const { return resData() && resData()->isHttp; }
    /// A copy of the template in a package of the UI, at once. The package stays open for good.
    Ref<SceneObject> getSceneObjectFromBundle(const std::string& path);

    /// Stops, and forgets the results. One that waited for its load takes over.
    void unload() override;
    /// The same, but the scene keeps its hold on the unfinished resource.
    void unload2();
    /// Stops, but keeps its results and the scene's hold.
    void stopLoad() override;
    /// Lets go of the transfers.
    void clearLoader();
    /// Ends it, and removes its resource from the registry: at once, or after the countdown.
    void disposeAndDelCache(bool immediately);
    void disposeAndDelCacheFromImage(bool immediately) { disposeAndDelCache(immediately); }

    /// Whether a package of the UI stands in for a resource that is named without one.
    static bool checkLoadAB(const Ref<ResTempData>& request, const std::string& newURL, bool haveCachePkg);
    // Each takes a piece of a path, for the list of its name.
    static void addResLang(const std::string& piece);
    static void addKeepCacheRes(const std::string& piece);
    static void addNoLoaderRes(const std::string& piece);

    // For the registry, the queues and the workers.
    void startLoad(bool fromQueue) override;
    void loadBundleComplete(const Ref<ResLoadBundle>& entry) override;
    void loadBundleError(const Ref<ResLoadBundle>& entry) override;
    void laterLoad2() override;
    void setVerFile(const Ref<UpdateVerFile>& file) override { verFile_ = file; }
    void startDownload(const Ref<DownloadFile>& worker) override;
    void onLoadProgressByThread(const Ref<Object>& worker, const Value& message) override;
    void onLoadCompleteByThread(const Ref<Object>& worker, const Value& message) override;
    void onLoadErrorByThread(const Ref<Object>& worker, const Value& message) override;
    void onUpdate() override;
    void log2() const;

    /// After a minute without an end it disposes of itself and raises no event. Then it calls this.
    Callback<void()> onGiveUp;
    /// Called when a load is stopped before its answer for any other reason, such as the release of its resource.
    Callback<void()> onCancelled;
    Value data;                    // a built-in resource, a file's text, or what a worker answered
    bool fromAssetLoader = false;  // the asset loader takes the asset out itself
    Ref<BundleGroupLoader> bundleLoader;
    Value loadpriority, loadTarget;  // for the scripts

    static inline std::int32_t loadTimeout = 10;         // seconds of silence after which a web request fails
    static inline std::vector<std::string> resLang;      // what lies in the folder of the region
    static inline std::vector<std::string> keepCachels;  // what the scene of the UI holds, and so for good
    static inline std::vector<std::string> noLoaderls;   // what is never loaded, and never answered
    static inline bool load2_flag2 = true;               // a common atlas counts as coming from a package
    static inline bool load2_flag5 = true;               // what a downloaded package has counts as there
    static inline bool load_flag2 = false;               // workers download the files
    static inline bool delBefDown_flag = true;           // the old file goes before the download begins
    static inline bool load_flag3 = true;                // the bytes of a package entry go once it is open
    static inline std::string downfileType = "zip,amr,xml,json,pkg";  // nothing is taken out of these
    static inline std::vector<std::string> downfileType_a;
    static FirstUse<Dictionary> objFromAB_map;  // the templates of `getSceneObjectFromBundle`

private:
    using Step = void (DorvoLoader::*)();

    // Intake.
    bool accepts(ResTempData& request) const;
    void reset();
    bool resolve(const std::string& query);
    void locate();
    void noteAtlas();
    void enterRegistry();

    // The ways.
    void attempt(const std::function<void()>& step);
    void await(const Ref<PendingOperation>& operation, Step then);
    void go(LoadWay way, bool fromQueue);
    void loadBuiltIn();
    void requestFromWeb(bool isPicture);
    void fetch();
    void downloadToFile();
    void openPackage(bool fromQueue);
    bool announceEntry();
    void askGroupLoader();
    void leaveGroupLoader();
    void unzipToCache();
    void readText();

    // What has come.
    void onBuiltIn();
    void onWebAnswer();
    void onFetched();
    void onGroupEnd(DorvoEvent& event);
    void onDownloaded();
    void takeBuiltIn(const Ref<Object>& asset);
    void takePackage(const Ref<AssetPackage>& package);
    void onPackageAsset();
    void takePackageAsset(const Ref<Object>& asset);
    void takeShared(const ResData& record);
    bool takeAtOnce();
    void dispatchComplete();
    void registerAtlas();
    void dispatchError(const std::string& why);

    // Frames.
    void startFrame();
    void stopFrame();
    void onFrame(const Arguments&);
    void reportProgress(float share);
    void cancel(bool keepsHold);

    Ref<DownloadHandle> loader_;
    Ref<WebRequest> webRequest_;
    Ref<AssetRequest> assetRequest_;
    Ref<UpdateVerFile> verFile_;
    Ref<LoadWorkers> workers_;
    Value cacheBytes_;
    std::string error_;
    std::string c_assName;  // the asset that is taken out of the package
    std::int32_t frameId_ = 0;
    std::int32_t onFrame_n = 0;
    bool needWriteCache_ = false;  // what comes is written to the request's place
    bool wroteFile_ = false;       // and goes again when it is of no use
    bool unziptoCached_ = false;   // the archive is with the worker
    bool isDownloading_ = false;   // the group loader works on a file, not on a package
};

}  // namespace dorvo
