/*
 * Keeps what was loaded for one resource, decides whether it can answer a further request, and
 * releases it. A finished load comes in through take, or through loadABComplete when it is only a
 * package. After that, serves checks a new request against the stored results, while share and
 * shared pass on assets that were already taken out. The finished flag governs reuse: unload
 * clears it first, then releases packages, transfers and the loader, and only then drops the
 * references that those steps read.
 */
#include "resources/ResData.h"

#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "core/DorvoDebug.h"
#include "engine/assets/AssetPackage.h"
#include "engine/drawing/Texture2D.h"
#include "engine/files/Files.h"
#include "engine/net/DownloadHandle.h"
#include "engine/net/WebRequest.h"
#include "engine/object/Text.h"
#include "resources/DorvoLoader.h"
#include "resources/EngObjectEnum.h"
#include "resources/ResLoadScene.h"
#include "resources/ResManager.h"
#include "resources/loading/BundleGroupLoaderTask.h"
#include "script/ClassUtils.h"
#include "ui/atlases/DorvoThemeManager.h"
#include "update/UpdateVerControl.h"
#include "update/UpdateVerFile.h"

namespace dorvo {
namespace {

// Tells a reference whose object has been destroyed from one that was never set: the first still
// has a pointer but tests false, the second has none and is not lost.
template <class T>
bool isLost(const Ref<T>& held) {
    return held.object() && !held;
}

const ClassInfo& classNamed(const std::optional<std::string>& name) {
    return name ? ClassRegistry::require(*name) : classOf<Object>();
}

}  // namespace

void ResData::setUrl(const std::string& url) { url_ = StringUtils::remove2Line(url); }
void ResData::setAssetId(const std::string& assetId) { assetId_ = StringUtils::remove2Line(assetId); }

bool ResData::isFor(ResTempData& request) const {
    // Case doesn't count. A record without a url is known by its asset id and a slash, so "Hero"
    // matches a request whose id is "hero/".
    return text::toLower(request.resIdNoScene()) == text::toLower(url_.empty() ? assetId_ + "/" : resIdNoScene());
}

// Its package ---------------------------------------------------------------------------------------------------------

void ResData::setAsset(const Ref<AssetPackage>& package) {
    // An empty package is only logged, and the former one stays. Unlike loadABComplete, this
    // doesn't mark the record as finished.
    if (package)
        asset_ = package;
    else
        DorvoDebug::LogError("ResData asset have value", resIdNoScene());
}

void ResData::loadABComplete(const Ref<AssetPackage>& package) {
    // take relies on this: it passes an empty reference whenever the loaded asset is no package.
    if (!package) return;
    asset_ = package;
    assetEnd = finished = true;
}

Ref<Object> ResData::LoadAsset(const std::string& name, const ClassInfo& type) {
    if (asset_) return asset_->load(name, type);
    DorvoDebug::LogError("asset not find2", resIdNoScene());
    return nullptr;
}

Ref<AssetRequest> ResData::LoadAssetAsync(const std::string& name, const ClassInfo& type) {
    if (asset_) return asset_->loadLater(name, type);
    DorvoDebug::LogError("asset not find1", resIdNoScene());
    return nullptr;
}

// The results ---------------------------------------------------------------------------------------------------------

ResData::Form::Form(const ResTempData& request)
    : type(request.type),
      isInflated(request.isCompress),
      staysBytes(request.isCompress3),
      isUnzipped(request.unziptoCache) {
    // The key is noted only where it is used, so a key left on another request doesn't enter the
    // form.
    if (request.isCompress4) cipherKey = request.compgress4_key;
}

void ResData::take(const ResTempData& loaded) {
    finished = true;
    query_ = loaded.query;
    // When the file itself is the result, only its place and checksum are noted. Results in memory
    // from an earlier load stay as they were.
    if (loaded.fileIsResult) {
        savedAt_ = loaded.clientURL;
        savedCrc_ = loaded.crc;
        return;
    }
    form_.emplace(loaded);
    unloadAB = !loaded.haveMultRes;
    isHttp = loaded.isHttp;
    // Emptied first because loadABComplete ignores an empty package, and the one of an earlier
    // load would otherwise stay.
    asset_ = nullptr;
    loadABComplete(as<AssetPackage>(loaded.asset));
    gameObj = loaded.gameObj;
    assetTexure = loaded.assetTexure;
    assetText = loaded.assetText;
    assetClip = loaded.assetClip;
    wwwloader = loaded.wwwloader;
    webRequest = loaded.webRequest;
    // A request's data is kept only when it is the outcome of unpacking.
    unzipped = loaded.unziptoCache ? loaded.data : Value();
}

// The package and the place of the saved file stay, but with finished off serves refuses them
// until a load completes again.
void ResData::forgetResults() {
    finished = false;
    form_.reset();
    gameObj = assetClip = wwwloader = webRequest = nullptr;
    assetTexure = nullptr;
    assetText.reset();
    bytes = unzipped = nullptr;
}

// A finished record whose package, texture or sound has since been destroyed counts as incomplete,
// so serves won't hand out a dead object. One that never had such a result passes.
bool ResData::isComplete() const { return finished && !isLost(asset_) && !isLost(assetTexure) && !isLost(assetClip); }

bool ResData::serves(const ResTempData& request) const {
    // The query matters only under noCache: after a load with "v=1", a noCache request with "v=2"
    // is refused, while one without noCache goes on to the next check.
    if (!isComplete() || (request.noCache && request.query != query_)) return false;
    // A request for a file is judged by the file alone. Otherwise an open package serves whatever
    // the form, and other results must have been loaded in the form that is asked for.
    return request.fileIsResult ? hasFileOf(request) : asset_ || hasFormOf(request);
}

/// An archive may have been unpacked into a folder.
bool ResData::hasFileOf(const ResTempData& request) const {
    // A request without a checksum accepts whatever was saved at its place; one with a checksum
    // needs the same.
    if (savedAt_ != request.clientURL || (!request.crc.empty() && request.crc != savedCrc_)) return false;
    // The disk is asked each time, since the file may have gone since the load. An empty folder
    // counts as nothing there.
    return Files::isFolder(savedAt_) ? !Files::list(savedAt_).empty() : Files::isFile(savedAt_);
}

void ResData::share(const std::string& name, const Ref<Object>& object) {
    // The first shared object stays the main one until unload.
    if (!engObj) engObj = object;
    std::pair<std::string, Ref<Object>> named(text::toLower(name), object);
    // Destroyed entries go, and so does an equal pair, so sharing the same object again moves it
    // to the end instead of doubling it. Two different objects named "Icon" both stay under
    // "icon", and shared tells them apart by class.
    std::erase_if(shared_, [&](const auto& earlier) { return !earlier.second || earlier == named; });
    shared_.push_back(std::move(named));
}

Ref<Object> ResData::shared(const ResTempData& request) const {
    const ClassInfo& wanted = ClassUtils::getEngObjType(request.type);
    auto fits = [&](const Ref<Object>& object) { return object && object->classInfo().isA(wanted); };
    // Without an asset id the main object is preferred. If its class doesn't fit, the first object
    // in the list of the wanted class is taken, whatever its name.
    if (request.assetId.empty() && fits(engObj)) return engObj;
    const std::string wantedName = text::toLower(request.assetId);
    for (const auto& [name, object] : shared_)
        if ((wantedName.empty() || name == wantedName) && fits(object)) return object;
    return nullptr;
}

// Its release ---------------------------------------------------------------------------------------------------------

void ResData::unload(const Ref<ResLoadBundle>& entry) {
    DorvoDebug::loadLog("Dispose res,", resIdNoScene(), asset_ != nullptr, target != nullptr, assetTexure != nullptr,
                        assetClip != nullptr, engObj != nullptr, entry ? entry->frame : 0,
                        entry ? entry->dispose_total : 0, targetDispose_, enabled_targetDispose,
                        ResManager::laterDisposeResBool, async, loadFromAB);
    // From here on serves refuses this record, even if one of the releases below leads back to it.
    finished = false;
    // Who asked again before all had heard of this one has taken over its atlas and its package.
    const Ref<ResLoadBundle> next = entry ? ResLoadScene::getResLoad(entry->resIdNoScene) : nullptr;
    // Both are filed under the same id, so removing them now would take them from the newer entry.
    const bool isTakenOver = next && next != entry;
    if (!atlas.empty() && !isTakenOver) DorvoThemeManager::removeAtlas(atlas);
    unloadAssets();
    // Has to run before groupLoaders is emptied below, because it reads that to see whether the
    // package is its own to unload.
    dispose2();
    if (async) groupLoaders.insert(resIdNoScene());
    // The keys are taken out of the record before the calls. When another entry has taken over
    // they are dropped without removing the loaders.
    for (const std::string& key : std::exchange(groupLoaders, {}))
        if (!isTakenOver) BundleGroupLoaderTask::removeLoader(key, !loadFromAB);
    disposeTarget();
    if (sceneobject) sceneobject->destroy();

    // Comes after the releases above, which still read these fields.
    forgetResults();
    target = engObj = nullptr;
    sceneobject = nullptr;
    data = nullptr;
    shared_.clear();
    // The downloaded file's entry is disposed of only when flag1 is on and the record names one.
    if (!flag1 || updateVerFile_id.empty()) return;
    if (Ref<UpdateVerFile> file = UpdateVerControl::getFile(updateVerFile_id)) file->Dispose();
}

void ResData::unloadAssets() {
    // A texture from the web is destroyed outright. Another one is released only if the record's
    // type isn't Texture2D_t or it belongs to an atlas; a plain picture is left alone here.
    if (assetTexure && isHttp)
        assetTexure->destroy();
    else if (assetTexure && (type != EngObjectEnum::Texture2D_t || !atlas.empty()))
        AssetSource::release(assetTexure);
    if (assetClip) AssetSource::release(assetClip);
}

/// A package that was opened in the background belongs to its group loader.
void ResData::dispose2() {
    if (asset_ && !async && groupLoaders.empty()) asset_->unload(!ToolUtils::isEditor());
    if (Ref<DownloadHandle> download = as<DownloadHandle>(wwwloader)) download->dispose();
    if (Ref<WebRequest> request = as<WebRequest>(webRequest)) request->dispose();
    // The reference is dropped even where the package stays open with its group loader.
    asset_ = nullptr;
}

void ResData::disposeTarget() {
    Ref<IResManage> loader = as<IResManage>(target);
    // Nothing happens when the target is no loader, was disposed of already, or has gone on to
    // another resource, whose load would end with this one.
    if (!loader || targetDispose_ || !enabled_targetDispose || !loader->checkCanDispose(this)) return;
    // Set before the call, because Dispose may lead back here and must not run twice for one
    // record.
    targetDispose_ = true;
    if (Ref<DorvoLoader> plain = as<DorvoLoader>(target); plain && ToolUtils::isPC()) plain->log2();
    loader->Dispose();
}

void ResData::releaseHeld() {
    Object::releaseHeld();
    // The list isn't among the fields given to `holds` in describe, so its references have to be
    // let go by hand.
    shared_.clear();
}

void ResData::describe(ClassOf<ResData>& it) {
    it.extends<Object>();
    it.constructor();
    it.operation("setAsset", &ResData::setAsset);
    it.operation("loadABComplete", &ResData::loadABComplete);
    it.operation("getAsset", &ResData::getAsset);
    // The class name may be left out in scripts; classNamed then asks for Object.
    it.operation(
        "LoadAsset", +[](ResData& self, std::string name, std::optional<std::string> className) {
            return self.LoadAsset(name, classNamed(className));
        });
    it.operation(
        "LoadAssetAsync", +[](ResData& self, std::string name, std::optional<std::string> className) {
            return self.LoadAssetAsync(name, classNamed(className));
        });
    it.operation("logs", &ResData::resIdNoScene);
    it.operation(
        "disposeResData", +[](ResData& self, Ref<ResLoadBundle> entry) {
            // The answer is true in every case and says nothing about what was released.
            self.unload(entry);
            return true;
        });
    it.operation("disposeAB", +[](ResData&) {});  // the package goes with the record
    it.property("url", &ResData::url, &ResData::setUrl);
    it.property("assetId", &ResData::assetId, &ResData::setAssetId);
    // Assigning goes through setAsset, so a script can't clear the package this way: an empty
    // value is logged and ignored.
    it.property("asset", &ResData::getAsset, &ResData::setAsset);
    it.property("resIdNoScene", &ResData::resIdNoScene);
    it.property("loadFromAB", &ResData::loadFromAB);
    it.property("avoidTime", &ResData::avoidTime);
    it.property("fromAssetLoader", &ResData::fromAssetLoader);
    it.property("unloadAB", &ResData::unloadAB);
    it.property("async", &ResData::async);
    it.property("target", &ResData::target);
    it.property("data", &ResData::data);
    it.property("gameObj", &ResData::gameObj);
    it.property("assetEnd", &ResData::assetEnd);
    it.property("loaderStep1_end", &ResData::loaderStep1_end);
    it.property("updateVerFile_id", &ResData::updateVerFile_id);
    it.property("assetTexure", &ResData::assetTexure);
    it.property("wwwloader", &ResData::wwwloader);
    it.property("webRequest", &ResData::webRequest);
    it.property("assetText", &ResData::assetText);
    it.property("assetClip", &ResData::assetClip);
    it.property("isHttp", &ResData::isHttp);
    it.property("engObj", &ResData::engObj);
    it.property("sceneobject", &ResData::sceneobject);
    it.property("destroyOnChangeScene", &ResData::destroyOnChangeScene);
    it.property("scene", &ResData::scene);
    it.property("atlas", &ResData::atlas);
    it.property("type", &ResData::type);
    it.property("isSwf", &ResData::isSwf);
    it.property("loadScene", &ResData::loadScene);
    it.property("poolSign", &ResData::poolSign);
    it.variable("enabled_targetDispose", &ResData::enabled_targetDispose);
    it.variable("flag1", &ResData::flag1);
    it.holds(&ResData::asset_, &ResData::unzipped);
}
DORVO_CLASS(ResData);

}  // namespace dorvo
