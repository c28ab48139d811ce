#pragma once
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Callback.h"
#include "engine/object/Value.h"

namespace dorvo {

class ResData;
class Texture2D;
class Transform;

/// What a load request says, and what came of it. A copy of the request copies all of this.
struct ResTempFields {
    /// Told with the loaded object and the request.
    using DataCallback = Callback<void(const Ref<Object>&, class ResTempData&)>;

    // What is wanted.
    std::string url;                // a file, a package entry, a built-in path or a web address
    std::string assetId, assetId2;  // the asset inside a package, or the built-in resource
    std::string scene;              // the resource scene that holds it; a request needs one
    std::string poolSign;
    std::int32_t type = 1;  // 1 a scene object, 2 a picture, 3 a material, 4 a sound, 5 a text, 6 any (`EngObjectEnum`)
    std::string dataStr;    // free for the caller, like `data`
    Value data;
    DataCallback dataCallback, dataCallback2;
    std::int32_t dataProxyId = 0;  // above 0: the scripts are told
    Ref<Transform> parent;         // of the object that is made
    Ref<Transform> transform;

    // How it is loaded.
    bool userResourcesLoad = false;  // from the built-in resources
    bool forceUserResouces = false;
    bool checkURLBool = true;  // a downloaded package may have it
    bool async = true;
    bool forceAsync = false;
    bool immLoad = false;         // at once, without a queue
    bool notInstantiate = false;  // the asset itself is wanted, no copy of it
    bool isCache = true;          // a download is kept
    bool noCache = false;         // a web address is asked anew
    std::string query;            // of a web address, while a loader has taken it off the url
    bool onlyDownload = false;
    std::string clientURL;  // where it is kept
    std::string crc;
    std::optional<std::string> Password;
    bool unziptoCache = false;
    bool isCompress = false;   // a compressed text
    bool isCompress2 = false;  // compressed bytes
    bool isCompress3 = false;  // a text that stays bytes
    bool isCompress4 = false;  // a text in cipher, with this key
    std::string compgress4_key;
    bool destroyOnChangeScene = true;
    float avoidTime = -1;
    std::string resAdds;  // tells the requesters of one resource apart

    // What kind of thing it is.
    std::int32_t imgSizeW = 0, imgSizeH = 0;
    std::string atlasBindCacheScene;
    bool isCommonAtlas = false;
    bool isFont = false;
    bool isSwf = false;
    bool haveMultRes = false;  // the package holds several

    // Sounds.
    std::string url2;  // the data of the lips
    float lip_minThresold = 0.008f;
    std::optional<std::string> lip_s;
    std::vector<Ref<Object>> targets;
    float volume = 1;
    bool soundLoop = true;
    bool soundOnly = false, sceneSound = false, isPeiyin = false, popSound = false;
    bool forcePlayFromStart = false;
    std::int32_t soundLevel = 0;
    float soundStep = 0;

    // What came of it.
    Ref<Object> target;  // the loader that serves it
    Ref<Object> asset;   // the package
    Ref<Texture2D> assetTexure;
    std::optional<std::string> assetText;
    Ref<Object> assetClip;
    Ref<Object> gameObj;  // the object for the caller
    Ref<Object> wwwloader, webRequest;
    bool haveResInPKG = false;  // found in a downloaded package
    bool loadFromAB = false;    // served from a package
    bool fileIsResult = false;  // all that is wanted is what lies at `clientURL`
    bool isHttp = false;        // it came from the web

protected:
    std::string atlas_;
    std::string fileType_;
};

/// The one record in which every load travels: from the caller to a loader, to the registry, and back with the results.
class ResTempData : public Object, public ResTempFields {
public:
    static void describe(ClassOf<ResTempData>& it);

    bool isAtlas() const { return !atlas_.empty(); }
    const std::string& atlas() const { return atlas_; }
    void setAtlas(const std::string& atlas);
    void addTarget(const Ref<Object>& object) { targets.push_back(object); }
    /// The ending of the url, when it is a known one.
    std::string getResType();
    // Everything but what belongs to one download and the camera.
    Ref<ResTempData> createCopyData() const;
    void clear();
    /// What the package's own request needs of an asset's: how it is loaded, but not what, or for whom.
    void copy(ResTempData& to) const;
    /// What the record of the resource keeps.
    void copy2(ResData& to) const;
    /// What the statistics of the atlases keep.
    void copy3(ResTempData& to) const;
    /// Forgets what a load has written into it.
    void clearResults();
    /// The name of its built-in resource.
    std::string getValue2() const;
    /// A downloaded package has its file.
    bool checkResHaveUpdate();
    /// The same file at the same place in the cache.
    bool equal(const Ref<ResTempData>& other) const {
        return other && other->url == url && other->clientURL == clientURL;
    }

    // The texts by which loaders and registry know a resource. The first look cleans up the paths for good, and a url
    // without a query loses its picture endings.
    std::string getURL();
    /// With the asset and the scene.
    std::string resId();
    /// With the scene alone.
    std::string resIdNoAsset() { return getURL() + "/|" + scene; }
    /// The same for every request of one package or file.
    std::string resIdNoScene();
    std::string resIdNoScene_low();
    std::string resIdNoScene2() { return resIdNoScene() + "/" + resAdds; }

    // Of one download.
    std::vector<std::string> urls;  // mirrors
    std::vector<std::uint32_t> crcs;
    std::uint32_t needLoadBytes = 0;
    bool isEXP = false;
    // For the scripts.
    Vector3 camPos{0};
    Quaternion camRot{1, 0, 0, 0};
    float fieldOfView = 0;

    static inline bool flag1 = true;  // `resIdNoScene_low` is in lower case

private:
    std::string getResId();
    void copyKind(ResTempData& to) const;
    bool cleaned_ = false;
};

}  // namespace dorvo
