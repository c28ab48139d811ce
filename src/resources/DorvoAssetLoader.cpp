/*
 * Loads one asset per request. load checks and copies the request, resolve finds where the asset
 * lies, and chooseWay answers from a known entry, goes to ResManager, or first brings the package
 * or file through an inner DorvoLoader. What is fetched passes through took to dispatchComplete,
 * and checkLaterLoader makes the copy, if one is wanted, and hands out the result. openLoad()
 * tells one load from the next and is 0 when none is open; steps that call other code compare it
 * before and after, because that code may end the load or begin another.
 */
#include "resources/DorvoAssetLoader.h"

#include "base/SEncrypt.h"
#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "core/DorvoEventEnum.h"
#include "engine/assets/AssetPackage.h"
#include "engine/assets/Resources.h"
#include "engine/assets/TextAsset.h"
#include "engine/drawing/Texture2D.h"
#include "engine/log/Secrets.h"
#include "engine/scene/World.h"
#include "engine/sound/SoundClip.h"
#include "resources/BundleLoadQueue.h"
#include "resources/DorvoLoader.h"
#include "resources/DorvoSceneEnum.h"
#include "resources/EngObjectEnum.h"
#include "resources/ResLoadScene.h"
#include "resources/ResManager.h"
#include "resources/loading/Decoding.h"
#include "resources/loading/LoadPaths.h"
#include "resources/queues/ResLoadQueue.h"
#include "script/DorvoCallLuaTool.h"
#include "services/DorvoLuaIO.h"
#include "services/DorvoLuaUtil.h"
#include "ui/DorvoComponent.h"
#include "ui/DorvoUITools.h"
#include "ui/atlases/GuiStatistics.h"
#include "update/VersionControl.h"

namespace dorvo {
namespace {

// "ui/icons/coin" gives "coin". Without a slash rfind returns npos, npos + 1 wraps to 0, and the
// whole string comes back.
std::string lastPart(const std::string& path) { return path.substr(path.rfind('/') + 1); }

// Decides in several places whether the result is a copy or the asset itself, so delivery,
// getValue2 and the queue must all ask here.
bool wantsCopy(const ResTempData& request) {
    return request.type == EngObjectEnum::Sceneobject_t && !request.notInstantiate;
}

}  // namespace

// Intake --------------------------------------------------------------------------------------------------------------

void DorvoAssetLoader::load(const Ref<ResTempData>& given) {
    setAssetLoader(true);
    if (!DorvoCore::inited || !accepts(*given)) return;
    // resolve rewrites the url, the assetId and the flags, so the load works on a copy and not on
    // the caller's request.
    const Ref<ResTempData> request = given->createCopyData();
    data = nullptr;
    unload();
    if (child_Dispose_b || openLoad() != 0) return;  // who took over its last load has ended it, or given it another
    begin(request);
    const bool isPackage = resolve();
    const std::string address = request->url;  // the first id takes a picture's ending off it
    settle();
    if (isPackage || !answersAtlas()) chooseWay(address);
}

// The first test that applies refuses the request; all but the missing value leave a line in the
// log. load asks before it clears data and unloads, so a refused request leaves the earlier load
// and its result in place.
bool DorvoAssetLoader::accepts(ResTempData& request) const {
    if (child_Dispose_b)
        LogError("dorvoassetloader is dispose", secrets::address(request.url));
    else if (request.scene.empty())
        LogError("scene is null,", request.resId());
    else if (request.getValue2().empty())
        return false;
    else if (paths::lacksName(request.url, true) || paths::lacksName(request.url, false))
        DorvoDebug::loadLog("path2 is error", secrets::address(request.url));
    else if (!ResManager::sceneIsShow(request.scene))
        LogWarning("complete not in scene22222,", request.resId(), request.scene);
    else
        return true;
    return false;
}

/// Says whether the url leads to a package, other than one of the UI that stands in.
bool DorvoAssetLoader::resolve() {
    ResTempData& request = *resData();
    paths::applyLanguage(request);
    if (StringUtils::isBundle(request.url)) request.loadFromAB = true;
    const bool isInPackage = locate();
    if (isInPackage) request.assetId = lastPart(request.assetId);
    paths::applyKeepList(request);
    if (request.isAtlas()) noteAtlas();

    // Read before newURL may become the address of a UI package below, so that a package which
    // only stands in still returns false.
    const bool isPackage = StringUtils::isBundle(newURL);
    // loadNoAsync makes every load run at once, loadABNoAsync only those from packages.
    if (DorvoLuaIO::loadNoAsync || (DorvoLuaIO::loadABNoAsync && isPackage)) request.async = false;
    if (DorvoLoader::checkLoadAB(resData(), newURL, isInPackage) && !isPackage) {
        request.userResourcesLoad = request.forceUserResouces;
        newURL = paths::toUiPackage(request);
    }
    // Neither a package nor a web address is read from the built-in resources, so this overrides
    // what the request or the lines above have set.
    if (isPackage || StringUtils::isHTTP(newURL)) request.userResourcesLoad = false;
    return isPackage;
}

/// Finds `newURL`, and says whether it lies in a downloaded package.
bool DorvoAssetLoader::locate() {
    ResTempData& request = *resData();
    newURL = request.url;
    // Outside a release, and for web addresses, newURL stays the url as given and VersionControl
    // isn't asked.
    if (!ToolUtils::isRelease() || StringUtils::isHTTP(request.url)) return false;
    // With no url the assetId serves as the path. "ui/icons/coin" becomes the url first, and only
    // then is the assetId cut to "coin"; the other order would lose the folders.
    if (request.url.empty()) {
        request.url = request.assetId;
        request.assetId = lastPart(request.assetId);
        DorvoDebug::loadLog("asset loader change1", secrets::address(request.url), request.assetId);
    }
    bool isInPackage = false;
    newURL = VersionControl::checkNewUIFile(request.url, this, isInPackage);
    return isInPackage;
}

void DorvoAssetLoader::noteAtlas() {
    const ResTempData& request = *resData();
    if (request.scene == DorvoSceneEnum::scene50 || request.isCommonAtlas)
        GuiStatistics::addCommonAtlas(request.atlas());
    else
        GuiStatistics::addAtlasByScene(request.atlas(), request.scene);
}

// Takes the first way that fits. A known entry that serves the request answers at once, unless
// haveMultRes is set. Requests for built-in resources, those without an address and those whose
// package is open go to ResManager. The rest need their package or file first.
void DorvoAssetLoader::chooseWay(const std::string& address) {
    const Ref<ResTempData> request = resData();
    if (Ref<ResLoadBundle> known = entry(); known && known->serves(*request, true) && !request->haveMultRes) {
        DorvoDebug::loadLog("asset loader aready load end", resId());
        return loadBundleComplete(known);
    }
    DorvoDebug::loadLog("in asset , startLoad", resId(), request->userResourcesLoad, request->type, request->async,
                        request->loadFromAB);
    const bool isOpen = package() && ResManager::checkLoadComplete(request, false);
    if (request->userResourcesLoad || address.empty() || isOpen)
        ResManager::loader(request, true);
    else
        startLoader2(address);
}

// The package or file -------------------------------------------------------------------------------------------------

void DorvoAssetLoader::startLoader2(const std::string& address) {
    const Ref<ResTempData> whole = create<ResTempData>();
    resData()->copy(*whole);
    whole->url = address;
    // The local Ref outlives loader3_, which a callback may drop or replace while load runs; the
    // test after load compares the two to see whether this inner loader still counts.
    const Ref<DorvoLoader> loader = loader3_ = create<DorvoLoader>();
    loader->fromAssetLoader = true;
    loader->fromImage = fromImage;
    // The hooks and listeners are in place before load, since the inner loader may answer before
    // load returns.
    loader->onGiveUp = {this, &DorvoAssetLoader::fail};
    loader->onCancelled = {this, &DorvoAssetLoader::unload};
    loader->addEventListener(DorvoEventEnum::onCompleteEvent, {this, &DorvoAssetLoader::onLoad3Complete});
    loader->addEventListener(DorvoEventEnum::onErrorEvent, {this, &DorvoAssetLoader::onLoad3Error});
    loader->load(whole);
    if (loader3_ == loader && loader->openLoad() == 0 && !loader->isLoadComplete) unload();  // it is never to be loaded
}

// loader3_ is emptied and the hooks are cleared before Dispose, so that the end of the inner
// loader doesn't come back here as a failure or an unload.
void DorvoAssetLoader::dropLoader3() {
    const Ref<DorvoLoader> loader = std::exchange(loader3_, nullptr);
    if (!loader) return;
    loader->onCancelled = loader->onGiveUp = nullptr;
    loader->Dispose();
}

void DorvoAssetLoader::onLoad3Complete(DorvoEvent&) {
    DorvoDebug::loadLog("assetloader, loader load onLoad3Complete", resId());
    // Out of a package the asset has still to be taken, so the request goes on to ResManager. A
    // plain file is the asset already.
    if (loader3_->getBundle())
        ResManager::loader(resData(), true);
    else
        took(fileAsAsset());
}

Ref<Object> DorvoAssetLoader::fileAsAsset() {
    // Built-in data comes first; without it the request's type picks the form. A type that isn't
    // listed gives null, which took turns into a failure.
    if (Ref<Object> builtIn = loader3_->getData()) return builtIn;
    switch (resData()->type) {
        case EngObjectEnum::Texture2D_t: return loader3_->getTexture();
        case EngObjectEnum::AudioClip_t: return loader3_->getAudio();
        case EngObjectEnum::TextAsset_t: {
            const std::string text = loader3_->getText();
            Bytes content = resData()->isCompress3 ? loader3_->getBytes() : Bytes(text.begin(), text.end());
            return create<TextAsset>(std::move(content), StringUtils::getNameByURL(newURL));
        }
        default: return nullptr;
    }
}

// The inner loader's package goes before the one in the registry's entry. There may be no inner
// loader at all, when chooseWay found the package open.
Ref<AssetPackage> DorvoAssetLoader::package() const {
    if (loader3_ && loader3_->getBundle()) return loader3_->getBundle();
    const Ref<ResLoadBundle> known = entry();
    return known && known->assetData ? known->assetData->getAsset() : nullptr;
}

// The asset -----------------------------------------------------------------------------------------------------------

/// A load whose resource was released meanwhile ends in silence.
bool DorvoAssetLoader::mayGoOn() {
    // Steps that a queue or a finished request sets off ask here first, because the load may have
    // ended while they waited. On false they must return without touching the asset.
    if (checkEnabledLoad()) return true;
    if (openLoad() != 0) unload();
    return false;
}

// Built-in resources, and requests without a url, are taken right here. From a package only a
// background load begins now; one that blocks joins the queue, which calls __load22 when its turn
// comes.
void DorvoAssetLoader::startLoad(bool) {
    if (!mayGoOn()) return;
    const Ref<ResTempData> request = resData();
    ResLoadScene::recordStartTime(request);
    if (request->userResourcesLoad)
        take(builtInSource(), builtInName(), request->async);
    else if (request->url.empty())
        take(Resources::source(), builtInName(), request->async);
    else if (request->async)
        takeFromPackage(true);
    else
        BundleLoadQueue::addGameLoader2(this);
}

void DorvoAssetLoader::__load22() {
    if (mayGoOn()) takeFromPackage(false);
}

void DorvoAssetLoader::__load23() {
    if (mayGoOn()) take(Resources::source(), builtInName(), false);
}

void DorvoAssetLoader::__load233() {
    if (mayGoOn()) take(ResManager::resoucesab, builtInName(), false);
}

std::string DorvoAssetLoader::builtInName() const {
    return resData()->userResourcesLoad ? resData()->getValue2() : resData()->assetId;
}

// Settles the name to load. A background load must bring an assetId. A load made at once may lack
// one and then gets the first asset of its type, while a template goes through templateNamed in
// either case.
void DorvoAssetLoader::takeFromPackage(bool later) {
    const Ref<AssetPackage> source = package();
    const ResTempData& request = *resData();
    if (!source) {
        DorvoDebug::loadLog("DorvoAssetLoader-4 is null", resId());
        fail();
    } else if (request.assetId.empty() && later) {
        LogWarning("assetid is none", resId());
        fail();
    } else if (request.type == EngObjectEnum::Sceneobject_t) {
        take(source, decoding::templateNamed(*source, request.assetId), later);
    } else {
        take(source, request.assetId.empty() ? decoding::firstAsset(*source, request.type) : request.assetId, later);
    }
}

// When later is false, the asset has passed through took before this returns. Otherwise
// assetRequest_ holds the running request until onAsset collects it. A missing source or an empty
// name counts as an asset that wasn't found.
void DorvoAssetLoader::take(const Ref<AssetSource>& source, const std::string& name, bool later) {
    if (!source || name.empty()) return took(nullptr);
    if (!later) return took(source->load(name, wantedClass()));
    canUpdate_ = true;
    assetRequest_ = source->loadLater(name, wantedClass());
    await(assetRequest_, {this, &DorvoAssetLoader::onAsset}, true);
}

void DorvoAssetLoader::onAsset() {
    if (mayGoOn()) took(assetRequest_->asset());
}

void DorvoAssetLoader::took(const Ref<Object>& asset) {
    if (asset) return dispatchComplete(asset, false);
    DorvoDebug::LogWarning2("asset res not find", resId());
    fail();
}

// The asset goes on as shared, which keeps dispatchComplete from reporting to the registry what
// came out of it.
void DorvoAssetLoader::loadBundleComplete(const Ref<ResLoadBundle>& loaded) {
    if (openLoad() == 0 || !checkCanDispose(loaded->assetData)) return;
    if (Ref<Object> shared = loaded->assetData->shared(*resData())) dispatchComplete(shared, true);
}

// Unlike fail, this doesn't call loaderError: the news comes from the registry's own entry.
void DorvoAssetLoader::loadBundleError(const Ref<ResLoadBundle>&) {
    if (openLoad() == 0) return;
    trace("------loadBundleError---");
    stopWork();
    answer(DorvoEventEnum::onErrorEvent, {});
}

// The answer ----------------------------------------------------------------------------------------------------------

void DorvoAssetLoader::dispatchComplete(const Ref<Object>& asset, bool isShared) {
    const Ref<ResTempData> request = resData();
    // The scene may have closed while the asset was loading. Then the loader ends here, before the
    // asset is stored or a copy is made.
    if (!ResManager::sceneIsShow(request->scene)) {
        DorvoDebug::loadLog("complete not in scene,", resId(), request->scene);
        return disposeAndDelCache();
    }
    DorvoDebug::loadLog("DorvoAssetLoader , dispatchComplete", resId());
    stoploadTask();
    canUpdate_ = false;
    isLoadComplete = true;
    asset_ = asset;
    ResLoadScene::addResRef(request);

    const std::int64_t load = openLoad();
    // It captures the locals by reference, so assetloaderComplete has to call it before returning
    // and must not keep it. Other loaders may be answered in between, hence the test that the same
    // load is still open.
    const auto deliver = [&] {
        if (openLoad() != load) return;
        // Copying a template blocks, so a request that is neither async nor immLoad waits for its
        // turn in the queue, which calls laterLoad. The others are delivered on the spot.
        if (wantsCopy(*request) && !request->async && !request->immLoad)
            BundleLoadQueue::addGameLoader(this);
        else
            checkLaterLoader();
    };
    if (!isShared && !request->notInstantiate) return void(ResManager::assetloaderComplete(request, asset, deliver));
    if (Ref<ResLoadBundle> known = entry()) known->leave(this);  // the next in line may do anything to this loader
    deliver();
}

// The queue passes null, and then the asset_ that dispatchComplete stored is used.
void DorvoAssetLoader::laterLoad(const Ref<Object>& asset) {
    if (!mayGoOn()) return;
    if (asset) asset_ = asset;
    checkLaterLoader();
}

void DorvoAssetLoader::checkLaterLoader() {
    const Ref<ResTempData> request = resData();
    const std::int64_t load = openLoad();
    const Ref<Object> result = wantsCopy(*request) ? instantiate() : asset_;
    if (openLoad() != load) {  // a hook of the copy has ended the load: nobody would ever hear of it
        // Only instantiate can change the load between the two readings, so what is destroyed here
        // is a fresh copy and never the shared asset.
        if (Ref<SceneObject> copy = as<SceneObject>(result)) copy->destroy();
        return;
    }
    if (!result) return fail();
    // The result is stored before stopWork clears asset_, so getValue has something to return
    // throughout.
    data = result;
    stopWork();
    // Closed before the callback runs: an unload from there returns at its first test, and a load
    // from there starts afresh.
    close();
    DorvoDebug::loadLog("dorvoAssetLoader load end ,", true, resId());
    World::guard("load callback", this, [&] {
        if (request->dataCallback)
            request->dataCallback(result, *request);
        else if (request->dataProxyId > 0)
            DorvoCallLuaTool::callLua("LuaDataProxy.callFunc_dataCallback", request->dataProxyId, result, request);
    });
    // Another request here means that the callback has begun a new load, whose listeners must not
    // get this result.
    if (resData() == request) answer(DorvoEventEnum::onCompleteEvent, result);
}

Ref<Object> DorvoAssetLoader::instantiate() {
    const Ref<ResTempData> request = resData();
    const Ref<SceneObject> original = as<SceneObject>(asset_);
    Ref<SceneObject> copy;
    if (original)
        World::guard("copy", this, [&] { copy = original->copy(); });
    else
        DorvoDebug::loadLog("dorvoassetloader getvalue is null again again again2", resId());
    // Null also covers an asset that isn't a scene object; checkLaterLoader makes a failure of it.
    if (!copy) return nullptr;
    if (request->parent) DorvoUITools::addChild(copy, request->parent, true);
    // The request is noted on the root's DorvoComponent, or else on its DorvoBehaviour. A copy
    // with neither is still handed out.
    DorvoBehaviour* root = copy->get<DorvoComponent>();
    if (!root) root = copy->get<DorvoBehaviour>();
    if (root) root->resData = request;
    return copy;
}

void DorvoAssetLoader::fail() {
    const std::int64_t load = openLoad();
    if (load == 0) return;
    // Has to be read before stopWork, which drops loader3_ and would make this true every time.
    const bool wasInRegistry = !loader3_ || loader3_->isLoadComplete;  // else the inner loader has told it
    stopWork();
    if (Ref<ResLoadBundle> failed = entry(); failed && wasInRegistry) failed->loaderError(resData(), true);
    // loaderError may lead back to this loader, so the event goes out only if the same load is
    // still open.
    if (openLoad() == load) answer(DorvoEventEnum::onErrorEvent, {});
}

// The result ----------------------------------------------------------------------------------------------------------

Ref<Object> DorvoAssetLoader::getValue2() const {
    // Until delivery asset_ is the answer. Afterwards data is the asset itself if no copy was
    // wanted; otherwise the original is looked up in the registry, and null comes back when its
    // record is gone.
    if (asset_ || !resData()) return asset_;
    if (!wantsCopy(*resData())) return data;
    const Ref<ResData> record = ResManager::getRes(resData());
    return record ? record->shared(*resData()) : nullptr;
}

// Empty unless both the object and the request's type say text. getDecryptText goes by the object
// alone.
std::string DorvoAssetLoader::getText() {
    const Ref<TextAsset> text = as<TextAsset>(getValue());
    if (!text || !resData() || resData()->type != EngObjectEnum::TextAsset_t) return "";
    return resData()->isCompress ? DorvoLuaUtil::Decompress(text->text()) : text->text();
}

std::string DorvoAssetLoader::getDecryptText() {
    const Ref<TextAsset> text = as<TextAsset>(getValue());
    return text ? SEncrypt::ByteDecrypt(std::string(view(text->bytes()))) : "";
}

// Both speak of a background request only. stopWork drops it on delivery, so after a finished load
// they give false and 0 again.
bool DorvoAssetLoader::isDone() const { return assetRequest_ && assetRequest_->isDone(); }
float DorvoAssetLoader::getprogress() const { return assetRequest_ ? assetRequest_->progress() : 0; }

// Its end -------------------------------------------------------------------------------------------------------------

void DorvoAssetLoader::stopWork() {
    // Ends the work but leaves data and the open load as they are; callers close the load or
    // compare it themselves. unload has left the queue and closed before it comes here, and the
    // test spares it a second search.
    if (openLoad() != 0) BundleLoadQueue::removeLoader(this);
    stoploadTask();
    canUpdate_ = isLoadComplete = false;
    assetRequest_ = nullptr;
    asset_ = nullptr;
    dropLoader3();
}

void DorvoAssetLoader::unload() {
    if (openLoad() == 0) return;
    // The entry and the scene are read while the load is open. The registry is told last, because
    // it may let another loader take over, and by then this one holds no work.
    const Ref<ResLoadBundle> left = entry();
    const std::string scene = resData()->scene;
    ResLoadQueue::loaderUnload(resData());
    BundleLoadQueue::removeLoader(this);
    close();
    stopWork();
    ResManager::loaderUnload(left, scene, this);
}

void DorvoAssetLoader::disposeAndDelCache() {
    // Needs the request, so it comes before Dispose.
    ResManager::removeFromCache(resData(), false);
    Dispose();
}

void DorvoAssetLoader::describe(ClassOf<DorvoAssetLoader>& it) {
    it.extends<ResLoader>();
    it.constructor();
    it.operation("__load233", &DorvoAssetLoader::__load233);
    it.operation("getText", &DorvoAssetLoader::getText);
    it.operation("getDecryptText", &DorvoAssetLoader::getDecryptText);
    it.operation("disposeAndDelCache", &DorvoAssetLoader::disposeAndDelCache);
    it.property("data", &DorvoAssetLoader::data);
    it.holds(&DorvoAssetLoader::loader3_, &DorvoAssetLoader::assetRequest_, &DorvoAssetLoader::asset_);
}
DORVO_CLASS(DorvoAssetLoader);

}  // namespace dorvo
