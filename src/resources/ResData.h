#pragma once
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/object/Value.h"

namespace dorvo {

class AssetPackage;
class AssetRequest;
class ResLoadBundle;
class ResLoadScene;
class ResTempData;
class SceneObject;
class Texture2D;

/// What the load of one resource has brought. It belongs to its entry in the registry, and ends all of it when that
/// entry is released.
class ResData : public Object {
public:
    static void describe(ClassOf<ResData>& it);
    void releaseHeld() override;

    // Which resource it is.
    const std::string& url() const { return url_; }
    void setUrl(const std::string& url);
    const std::string& assetId() const { return assetId_; }
    void setAssetId(const std::string& assetId);
    /// Without the query.
    std::string getURL() const { return url_.substr(0, url_.find('?')); }
    std::string resIdNoScene() const { return url_.empty() && assetId_.empty() ? "" : getURL() + "/"; }
    /// The request names the same resource.
    bool isFor(ResTempData& request) const;

    // Its package.
    const Ref<AssetPackage>& getAsset() const { return asset_; }
    /// None is refused, with a line in the log.
    void setAsset(const Ref<AssetPackage>& package);
    void loadABComplete(const Ref<AssetPackage>& package);
    // None, with a line in the log, when it has no package.
    Ref<Object> LoadAsset(const std::string& name, const ClassInfo& type);
    Ref<AssetRequest> LoadAssetAsync(const std::string& name, const ClassInfo& type);

    // The results.
    /// Takes what a loader has written into its request.
    void take(const ResTempData& loaded);
    /// The load has ended well, and nothing that it brought was destroyed since.
    bool isComplete() const;
    /// It has what the request wants, or a package to take that from. Where a file is wanted, it must lie at the
    /// request's place, and who wants it fresh wants the answer to his own query.
    bool serves(const ResTempData& request) const;
    /// Its results were made of the file in the way that this request would make them.
    bool hasFormOf(const ResTempData& request) const { return form_ == Form(request); }
    /// Leaves the results to those who have them: the next request loads anew, and the release ends none of them.
    void forgetResults();
    /// Keeps an asset for all who ask for this name. The first is `engObj` too.
    void share(const std::string& name, const Ref<Object>& object);
    /// The asset of the request's name and type; none when it wasn't shared. A request without a name takes any.
    Ref<Object> shared(const ResTempData& request) const;

    /// Ends all that it holds, and the loader that asked first.
    void unload(const Ref<ResLoadBundle>& entry);

    Ref<Object> target;  // the loader that asked first
    Ref<ResLoadScene> loadScene;
    std::string scene = "ui";
    std::string poolSign;
    std::string atlas;
    std::int32_t type = 0;
    bool async = false;
    bool loadFromAB = false;
    bool isHttp = false;
    std::string updateVerFile_id;        // the entry of a downloaded package from which it was read
    std::set<std::string> groupLoaders;  // the keys of those that worked for it

    bool finished = false;         // a loader has brought its result
    bool assetEnd = false;         // with a package
    bool loaderStep1_end = false;  // the package is open, the result may be still to come
    Ref<Object> engObj;            // the first asset that was shared
    Ref<Object> gameObj;
    Ref<Texture2D> assetTexure;
    std::optional<std::string> assetText;
    Ref<Object> assetClip;
    Ref<Object> wwwloader, webRequest;
    Value bytes;     // of a text that stays bytes, when no transfer has them
    Value unzipped;  // what an archive for the script cache held

    // For the scripts.
    Value data;
    Ref<SceneObject> sceneobject;  // destroyed with it
    float avoidTime = -1;
    bool destroyOnChangeScene = true;
    bool fromAssetLoader = false;
    bool unloadAB = true;
    bool isSwf = false;

    static inline bool enabled_targetDispose = true;  // a release ends the loader that asked first
    static inline bool flag1 = true;                  // a release drops the bytes that the package entry keeps

private:
    /// What a request makes of its file. One id may stand for several: "card" is a template and "card.png" a picture.
    struct Form {
        explicit Form(const ResTempData& request);
        bool operator==(const Form&) const = default;

        std::int32_t type;
        bool isInflated, staysBytes, isUnzipped;
        std::optional<std::string> cipherKey;
    };

    bool hasFileOf(const ResTempData& request) const;
    void unloadAssets();
    void dispose2();
    void disposeTarget();

    std::string url_, assetId_;
    Ref<AssetPackage> asset_;
    std::vector<std::pair<std::string, Ref<Object>>> shared_;  // by their names in lower case
    std::optional<Form> form_;                                 // none when no more than a file has come of it
    std::string savedAt_, savedCrc_;
    std::string query_;  // with which a web address was asked
    bool targetDispose_ = false;
};

}  // namespace dorvo
