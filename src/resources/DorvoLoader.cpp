/*
 * Takes a resource request from its address to a usable result: it settles where the resource is
 * read from, shares loads through the registry, runs the chosen way and tells listeners the
 * outcome. load() prepares the request, startLoad() picks the way, and a way either finishes at
 * once or waits for an operation, the group loader or a worker, whose answer comes back to a
 * method here. A load of its own ends in dispatchComplete() or dispatchError();
 * loadBundleComplete() serves a request from what another loader brought. The steps share the
 * request record, newURL and the handles. Code that calls out compares openLoad() afterwards,
 * because a listener may have ended or replaced the load.
 */
#include "resources/DorvoLoader.h"

#include <algorithm>
#include <cmath>

#include "base/DorvoIO.h"
#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/DorvoCore.h"
#include "config/DorvoEngConfig.h"
#include "config/DorvoServices.h"
#include "config/DorvoVer.h"
#include "core/DorvoEventEnum.h"
#include "core/DorvoTimeUtils.h"
#include "core/TimeManager.h"
#include "engine/assets/AssetPackage.h"
#include "engine/assets/Resources.h"
#include "engine/assets/TextAsset.h"
#include "engine/drawing/Texture2D.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/log/Secrets.h"
#include "engine/net/DownloadHandle.h"
#include "engine/net/WebRequest.h"
#include "engine/object/Text.h"
#include "engine/platform/Platform.h"
#include "engine/sound/SoundClip.h"
#include "net/download/DownloadFile.h"
#include "resources/BundleLoadQueue.h"
#include "resources/EngObjectEnum.h"
#include "resources/ResLoadScene.h"
#include "resources/ResManager.h"
#include "resources/loading/BundleGroupLoaderTask.h"
#include "resources/loading/Decoding.h"
#include "resources/loading/LoadPaths.h"
#include "resources/loading/LoadWorkers.h"
#include "resources/loading/progressEvent.h"
#include "resources/queues/ResLoadQueue.h"
#include "services/DorvoLuaIO.h"
#include "services/DorvoLuaUtil.h"
#include "ui/atlases/DorvoThemeManager.h"
#include "ui/atlases/GuiStatistics.h"
#include "update/UpdateVerFile.h"
#include "update/VersionControl.h"
#include "update/unpacking/UnZipThread.h"

namespace dorvo {
namespace {

using Type = EngObjectEnum;
// Turned into a number of frames in onFrame(), so a game running below its target rate waits
// longer than this by the clock. The error text there speaks of a minute and has to change along
// with it.
constexpr std::int32_t secondsToGiveUp = 60;
// Shared by a load of its own and by one served from the registry, so that both fail with the same
// words.
constexpr const char* lacksAsset = "the package has no such asset";

// Blanks and repeats are dropped, so a script may add the same piece on each start without the
// list growing.
void addPiece(std::vector<std::string>& list, const std::string& piece) {
    if (!piece.empty() && std::ranges::count(list, piece) == 0) list.push_back(piece);
}

// The text list is split while the split one is still empty, and the result is kept. A later
// change of downfileType therefore has no effect until downfileType_a is emptied or set too.
bool isOnlyDownloaded(const std::string& type) {
    if (DorvoLoader::downfileType_a.empty()) DorvoLoader::downfileType_a = text::split(DorvoLoader::downfileType, ",");
    return std::ranges::count(DorvoLoader::downfileType_a, type) > 0;
}

/// Puts an asset where the request's type is looked for. False when it is of another kind.
bool store(ResTempData& request, const Ref<Object>& asset) {
    // For a picture, a sound or an object the field is overwritten even if the kind doesn't fit,
    // so a failed try leaves null there. A text is written on a match alone, and one that was
    // there before still counts. An empty text is a result as well, since the presence of a value
    // is what is asked.
    switch (request.type) {
        case Type::Texture2D_t: return (request.assetTexure = as<Texture2D>(asset)) != nullptr;
        case Type::AudioClip_t: return (request.assetClip = as<SoundClip>(asset)) != nullptr;
        case Type::TextAsset_t:
            if (Ref<TextAsset> text = as<TextAsset>(asset)) request.assetText = text->text();
            return request.assetText.has_value();
        default: return (request.gameObj = asset) != nullptr;
    }
}

// Has to look at the same field per type as store() fills; a new type needs a case in both or in
// neither.
bool hasResult(const ResTempData& request) {
    switch (request.type) {
        case Type::Texture2D_t: return request.assetTexure != nullptr;
        case Type::AudioClip_t: return request.assetClip != nullptr;
        case Type::TextAsset_t: return request.assetText.has_value();
        default: return request.gameObj != nullptr;
    }
}

/// A request that names no type of its own takes whatever a package has.
const ClassInfo& classInPackage(const ResTempData& request, const ClassInfo& wanted) {
    // The default branch of store() accepts an object of whatever class, so the widest class does
    // no harm for such a request.
    return request.type == Type::Sceneobject_t ? classOf<Object>() : wanted;
}

}  // namespace

// Originals found by getSceneObjectFromBundle(), under their versioned key. Constant
// initialisation and creation at first use keep it independent of the order in which static
// objects are set up.
constinit FirstUse<Dictionary> DorvoLoader::objFromAB_map{+[] { return create<Dictionary>(); }};

void DorvoLoader::addResLang(const std::string& piece) { addPiece(resLang, piece); }
void DorvoLoader::addKeepCacheRes(const std::string& piece) { addPiece(keepCachels, piece); }
void DorvoLoader::addNoLoaderRes(const std::string& piece) { addPiece(noLoaderls, piece); }

// Intake --------------------------------------------------------------------------------------------------------------

void DorvoLoader::load(const Ref<ResTempData>& given) {
    // A refusal sends no event, so a listener hears nothing of it. It also comes before reset(),
    // which leaves a load that is under way untouched.
    if (!DorvoCore::inited || !accepts(*given)) return;
    // The copy keeps the edits made below, such as the url cut at its query, out of the caller's
    // record. With fromImage the caller's own record is worked on, and the caller sees those
    // edits.
    const Ref<ResTempData> request = fromImage ? given : given->createCopyData();
    reset();
    if (child_Dispose_b || openLoad() != 0) return;  // who took over its last load has ended it, or given it another
    begin(request);
    paths::applyLanguage(*request);
    request->url = StringUtils::remove2Line(request->url);
    request->clientURL = StringUtils::remove2Line(request->clientURL);
    // begin() has already opened the load, so the early ways out from here on have to close it
    // again.
    if (paths::isNeverLoaded(request->url)) {
        DorvoDebug::loadLog("not load ", request->resId());
        return close();
    }
    paths::applyKeepList(*request);

    // "ui/a.png?v=3" becomes the url "ui/a.png" and the query "?v=3". Without a question mark
    // find() gives npos, which min() turns into the length: the query is then empty and erase()
    // removes nothing.
    const std::size_t mark = std::min(request->url.find('?'), request->url.size());
    const std::string query = request->url.substr(mark);
    request->url.erase(mark);
    // The record keeps the query of a web address alone. The local copy still goes to resolve(),
    // which appends it if the located address turns out to be a web one.
    request->query = StringUtils::isHTTP(request->url) ? query : "";
    if (request->url.empty()) {
        LogError("url is null");
        return close();
    }
    const bool isPackage = resolve(query);
    // answersAtlas() is asked only when the address is no package; if it says yes, the registry
    // isn't entered at all.
    if (isPackage || !answersAtlas()) enterRegistry();
}

// The checks run in order and the first to fail gives the single log line. A scene is demanded
// because dispatchComplete() later drops a result whose scene isn't registered.
bool DorvoLoader::accepts(ResTempData& request) const {
    if (child_Dispose_b)
        LogWarning("loader is dispose", secrets::address(request.url));
    else if (paths::lacksName(request.url, true))
        DorvoDebug::loadLog("path is error1", secrets::address(request.url));
    else if (paths::lacksName(request.url, false))
        DorvoDebug::loadLog("path is error2", secrets::address(request.url));
    else if (request.scene.empty())
        LogError("scene is null,", request.resId());
    else if (request.getValue2().empty())
        DorvoDebug::loadLog("path is error222", secrets::address(request.url));
    else
        return true;
    return false;
}

// unload() ends the previous load first. The entry in verFile_ has to go as well, or openPackage()
// would read the new address through the entry of the old one.
void DorvoLoader::reset() {
    unload();
    verFile_ = nullptr;
    error_.clear();
    needWriteCache_ = wroteFile_ = unziptoCached_ = false;
}

/// Finds `newURL`, and says whether that is a package, other than one of the UI that stands in. No id of the request is
/// asked for before its end, for that takes a picture's ending off the url.
bool DorvoLoader::resolve(const std::string& query) {
    ResTempData& request = *resData();
    if (StringUtils::isBundle(request.url)) request.loadFromAB = true;
    locate();
    if (request.isAtlas()) noteAtlas();
    // Both are judged on the located address, before a UI package may take its place further down.
    const bool isPackage = StringUtils::isBundle(newURL), isWeb = StringUtils::isHTTP(newURL);
    // loadNoAsync makes each load synchronous, loadABNoAsync just those of packages. This has to
    // precede checkLoadAB(), which may turn async on again for a web address.
    if (DorvoLuaIO::loadNoAsync || (DorvoLuaIO::loadABNoAsync && isPackage)) request.async = false;

    const bool isInUiPackage = checkLoadAB(resData(), newURL, request.haveResInPKG);
    // This line and the next don't meet: checkLoadAB() says yes only to an address that is neither
    // a package nor a web address nor confirmed by exitFile2(). Where a UI package stands in, the
    // built-in way survives only if the request forces it.
    if (isInUiPackage) request.userResourcesLoad = request.forceUserResouces;
    if (isPackage || isWeb || DorvoIO::exitFile2(newURL)) request.userResourcesLoad = false;
    // A query is put back as it was. With none, a noCache request gets a bare "?", so "a.png"
    // turns into "a.png?", while the same request without noCache stays "a.png".
    if (isWeb) newURL += query.empty() && request.noCache ? "?" : query;
    newURL = isInUiPackage ? paths::toUiPackage(request) : StringUtils::remove2Line(newURL);
    // Needs the final newURL, so it can't move above the line that may swap in the UI package.
    request.fileIsResult = paths::isFileTheResult(request, newURL);
    settle();
    return isPackage;
}

/// What an update has brought comes before what the app has.
void DorvoLoader::locate() {
    ResTempData& request = *resData();
    // The request's own url is the fallback, which stands for web addresses, for requests that
    // don't want the check and, outside a release, for built-in ones.
    newURL = request.url;
    request.haveResInPKG = false;
    if (StringUtils::isHTTP(request.url) || !request.checkURLBool) return;
    if (!ToolUtils::isRelease() && request.userResourcesLoad) return;
    // A yes from checkExternalFile() ends the search, and checkNewUIFile() isn't asked. The latter
    // is given this loader too; getSceneObjectFromBundle() puts verFile_ aside around the same
    // call so that a running load keeps its entry.
    if (!VersionControl::checkExternalFile(request.url, newURL))
        newURL = VersionControl::checkNewUIFile(request.url, this, request.haveResInPKG);
}

void DorvoLoader::noteAtlas() {
    const ResTempData& request = *resData();
    // In a release the part from "/res/ui/" on is put in lower case and the folder before it is
    // left alone: "/Data/res/ui/Main/Icon" becomes "/Data/res/ui/main/icon". An address that
    // begins with "/res/ui/" has no folder in front and stays as it is.
    const std::size_t ui = newURL.find("/res/ui/");
    if (ToolUtils::isRelease() && StringUtils::isBundle(newURL) && ui > 0 && ui != newURL.npos)
        newURL = newURL.substr(0, ui) + text::toLower(newURL.substr(ui));
    if (request.isCommonAtlas) GuiStatistics::addCommonAtlas(request.atlas());
    GuiStatistics::addAtlasByScene(request.atlas(), request.atlasBindCacheScene);
    if (ToolUtils::isRelease() && request.haveResInPKG) GuiStatistics::addCacheAtlas(request.atlas());
}

// Answers whether a UI package is to stand in for the address, and marks the record on the way:
// async and loadFromAB may change even if the answer is no. Outside a release and on the Windows
// player it answers no with the record untouched.
bool DorvoLoader::checkLoadAB(const Ref<ResTempData>& request, const std::string& newURL, bool haveCachePkg) {
    if (!ToolUtils::isRelease() || Platform::isWindowsPlayer()) return false;
    if (request->isCommonAtlas && load2_flag2) request->loadFromAB = true;
    if (StringUtils::isHTTP(newURL)) {
        request->async = request->loadFromAB = true;
        return false;
    }
    const bool isMedia = request->type == Type::Texture2D_t || request->type == Type::AudioClip_t;
    // What is already found at the address is read from there, so no package stands in. With
    // load2_flag5 the caller's haveCachePkg has the same effect. A picture or a sound is still
    // marked as loadFromAB.
    if (DorvoIO::exitFile2(newURL) || (load2_flag5 && haveCachePkg)) {
        if (isMedia) request->loadFromAB = true;
        return false;
    }
    if (StringUtils::isBundle(newURL) || request->url.find(".zip") != std::string::npos) return false;
    // getSceneObjectFromBundle() draws the same line with isLeftUnpacked() and reads such
    // resources through Resources.
    if (request->userResourcesLoad && paths::isLeftUnpacked(request->url)) return false;
    // An atlas or a scene object gets yes without the mark being set here, a plain picture or a
    // sound gets yes with the mark, and a text gets no.
    if (request->isAtlas() || request->type == Type::Sceneobject_t) return true;
    if (isMedia) request->loadFromAB = true;
    return isMedia;
}

// A finished entry that serves the request is answered from at once. A noCache request for a web
// address instead gives up an entry that has finished and has it loaded anew; one still being
// loaded is left in place, and the request is handed to the registry beside it.
void DorvoLoader::enterRegistry() {
    const Ref<ResTempData> request = resData();
    const Ref<ResLoadBundle> known = entry();
    if (known && request->noCache && StringUtils::isHTTP(newURL)) {
        if (!known->isBeingLoaded()) {
            known->spare(this);
            ResLoadScene::removeRes(request, true);
        }
    } else if (known && known->serves(*request, false)) {
        DorvoDebug::loadLog("load already end,", secrets::address(newURL));
        return loadBundleComplete(known);
    }
    DorvoDebug::loadLog(request->resId(), request->haveMultRes, request->async, request->userResourcesLoad,
                        DorvoTimeUtils::frameCount(), request->loadFromAB);
    ResManager::loader(request, false);
}

// The ways ------------------------------------------------------------------------------------------------------------

void DorvoLoader::startLoad(bool fromQueue) {
    if (!checkEnabledLoad()) return;
    ResLoadScene::recordStartTime(resData());
    // Chosen from the record and newURL as they are now, so whatever changes them has to run
    // earlier.
    const LoadWay way = paths::wayOf(*resData(), newURL);
    const bool isWeb = StringUtils::isHTTP(newURL);
    if (isWeb) resData()->isHttp = true;
    // A plain web address gets no copy, whereas a local file in a release does, as does a request
    // for built-in resources or one whose result is the file. Without a clientURL there is no
    // place to write to, and the wish is dropped.
    const bool keepsCopy =
        resData()->userResourcesLoad || (!isWeb && ToolUtils::isRelease()) || resData()->fileIsResult;
    needWriteCache_ = keepsCopy && !resData()->clientURL.empty();
    if (!fromQueue)
        DorvoDebug::loadLog(paths::tagOf(way, newURL), resId(), secrets::address(newURL), resData()->clientURL);
    attempt([&] { go(way, fromQueue); });
}

/// Whatever goes wrong in a step is the error of its load.
void DorvoLoader::attempt(const std::function<void()>& step) {
    // The number is taken before the step, since the step may close this load or open another. An
    // exception that arrives after that isn't the new load's error and is just logged; 0 means no
    // load was open to begin with.
    const std::int64_t load = openLoad();
    try {
        step();
    } catch (const std::exception& error) {
        if (load != 0 && openLoad() == load)
            dispatchError(error.what());
        else
            DorvoDebug::LogException(error);
    }
}

void DorvoLoader::await(const Ref<PendingOperation>& operation, Step then) {
    // The frames give the wait its time limit. The callback below holds a strong reference, so the
    // loader outlives the wait, and it stops the frames before the next step runs. If that step
    // waits again, startFrame() counts from zero.
    startFrame();
    ResLoader::await(
        operation,
        [self = Ref<DorvoLoader>(this), then] {
            self->stopFrame();
            if (self->checkEnabledLoad())
                self->attempt([&] { (self.get()->*then)(); });
            else
                self->unload();
        },
        false);
}

void DorvoLoader::go(LoadWay way, bool fromQueue) {
    // The reading and copying ways work on the calling thread and complete before they return. The
    // others may return with a wait begun, and their answer arrives later.
    const std::string& place = resData()->clientURL;
    switch (way) {
        case LoadWay::builtIn: return loadBuiltIn();
        // A picture's address can be asked for as another type; then the plain bytes are requested
        // instead of a texture.
        case LoadWay::webPicture: return requestFromWeb(resData()->type == Type::Texture2D_t);
        case LoadWay::webText: return requestFromWeb(false);
        case LoadWay::fetch: return fetch();
        case LoadWay::webToFile:
        case LoadWay::webByWorker: return downloadToFile();
        case LoadWay::package: return openPackage(fromQueue);
        case LoadWay::readText: return readText();
        case LoadWay::readArchive: cacheBytes_ = Files::read(Folders::fileToLoad(newURL)); return dispatchComplete();
        case LoadWay::copyFile: Files::copy(Folders::fileToLoad(newURL), place); return dispatchComplete();
        case LoadWay::unzipToFolder:
            // The unzipping answers through queues, and these are pumped by onUpdate(), which runs
            // off the frame listener. Without the frames no answer would be noticed.
            startFrame();
            workers_ = create<LoadWorkers>(this);
            UnZipThread::unzip(Folders::fileToLoad(newURL), place, workers_->progressQueue, workers_->completeQueue,
                               workers_->errorQueue);
    }
}

void DorvoLoader::loadBuiltIn() {
    // Only a userResourcesLoad request can be served synchronously here. One that goes to
    // Resources waits for its operation even if async is off.
    const Ref<AssetSource> source = resData()->userResourcesLoad ? builtInSource() : Resources::source();
    if (!source) throw Error("no package stands in for the built-in resources");
    if (resData()->userResourcesLoad && !resData()->async)
        return takeBuiltIn(source->load(resData()->getValue2(), wantedClass()));
    DorvoDebug::loadLog("load _load22222", secrets::address(url()));
    // Kept as a member because onBuiltIn() reads the asset from it, and because dispatchComplete()
    // takes its presence as the sign of an object loaded by itself.
    assetRequest_ = source->loadLater(resData()->getValue2(), wantedClass());
    await(assetRequest_, &DorvoLoader::onBuiltIn);
}

void DorvoLoader::requestFromWeb(bool isPicture) {
    if (ToolUtils::isPC()) DorvoDebug::loadLog(isPicture ? ">>>_load_img," : ">>>_load_txt,", resId());
    webRequest_ = isPicture ? WebRequest::getTexture(newURL) : WebRequest::get(newURL);
    // The record gets the handle too: getBytes() looks there, and clearLoader() empties only the
    // member.
    resData()->webRequest = webRequest_;
    // Two limits run side by side: this one within the request, set before send(), and the frame
    // count of onFrame(), which disposes of the loader and calls onGiveUp.
    webRequest_->setTimeout(loadTimeout);
    webRequest_->send();
    await(webRequest_, &DorvoLoader::onWebAnswer);
}

void DorvoLoader::fetch() {
    if (ToolUtils::isPC()) DorvoDebug::loadLog(">>>www,", resId());
    resData()->isHttp = true;  // what is made of it belongs to no source, and is destroyed at its release
    resData()->wwwloader = loader_ = DownloadHandle::start(newURL);
    await(loader_, &DorvoLoader::onFetched);
}

void DorvoLoader::readText() {
    // The bytes are decoded before they are moved away. With isCompress3 they are kept as well, so
    // getBytes() can still give out the raw content.
    Bytes bytes = Files::read(Folders::fileToLoad(newURL));
    data = resData()->assetText = decoding::textOf(bytes, *resData());
    if (resData()->isCompress3) cacheBytes_ = std::move(bytes);
    dispatchComplete();
}

void DorvoLoader::downloadToFile() {
    // With delBefDown_flag an old file at the target goes first, so what lies there afterwards
    // can't be a leftover of an earlier download.
    if (delBefDown_flag && Files::isFile(resData()->clientURL)) DorvoIO::DeleteFile(resData()->clientURL);
    if (load_flag2) {
        workers_ = create<LoadWorkers>(this);
        // A reference of its own keeps the object alive through queueUp(), should the call lead
        // back to stopFrame(), which empties workers_.
        return Ref<LoadWorkers>(workers_)->queueUp();
    }
    // Tells askGroupLoader() which call to make and onGroupEnd() how to read the answer.
    // openPackage() clears it before it uses the same group loader to open a package.
    isDownloading_ = true;
    askGroupLoader();
}

void DorvoLoader::startDownload(const Ref<DownloadFile>& worker) {
    // The worker's turn may come after the load was stopped. The frame count begins just below, so
    // time spent in the queue doesn't use up the limit.
    if (!workers_ || openLoad() == 0) return;
    startFrame();
    DorvoDebug::loadLog("load11:", secrets::address(newURL), "client:", resData()->clientURL, resData()->scene);
    workers_->download(worker, newURL, resData()->clientURL, resData()->crc);
}

void DorvoLoader::openPackage(bool fromQueue) {
    const Ref<ResTempData> request = resData();
    // With an entry in verFile_ the package is read through that entry, and newURL is neither
    // translated nor looked for on disk. Otherwise the missing file is reported here on a PC,
    // before a loader is asked to open it.
    if (verFile_) {
        if (!announceEntry()) return;
    } else {
        newURL = DorvoServices::getPhoneUrl(newURL);
        if (ToolUtils::isPC() && !Files::isFile(Folders::plainPath(newURL)))
            throw Error(ToolUtils::isRelease() ? "file not find2" : "file not find");
    }
    if (request->async && !DorvoLuaIO::loadNoAsync) {
        startFrame();
        isDownloading_ = false;
        // One way for an asynchronous request, two for a synchronous one: it is opened on the spot
        // if it comes from the queue or has immLoad set, and otherwise takes a place in
        // BundleLoadQueue, from which cancel() removes it.
        askGroupLoader();
    } else if (fromQueue || request->immLoad) {
        takePackage(decoding::openPackage(newURL, verFile_, request));
    } else {
        BundleLoadQueue::addLoader(this);
    }
}

/// False when a listener has ended the load.
bool DorvoLoader::announceEntry() {
    // An entry that starts at 0 counts as one without bytes. The throw becomes the error of the
    // load through attempt().
    if (verFile_->start == 0) throw Error("LoadFromMemory byte is null");
    if (Ref<ResData> record = entry()->assetData) record->updateVerFile_id = verFile_->fullPath;
    const std::int64_t load = openLoad();
    dispatchEvent(DorvoEventEnum::loadChangeEvent1);
    return openLoad() == load;
}

void DorvoLoader::askGroupLoader() {
    // onGroupEnd() may call this again for the same request, so the old listeners go before new
    // ones are added.
    leaveGroupLoader();
    const Ref<BundleGroupLoader> group = bundleLoader = BundleGroupLoaderTask::newLoader(resData());
    if (Ref<ResData> record = entry()->assetData) record->groupLoaders.insert(resData()->resIdNoScene());
    // The listeners are in place before the loading is asked for, so an answer given during that
    // call isn't missed.
    for (const char* event : {DorvoEventEnum::onCompleteEvent, DorvoEventEnum::onErrorEvent})
        group->addEventListener(event, {this, &DorvoLoader::onGroupEnd});
    if (isDownloading_)
        group->LoadFromWWW(newURL, resData()->clientURL, resData()->isCompress2);
    else if (verFile_)
        group->LoadFromMemoryAsync(newURL, verFile_);
    else
        group->LoadFromFileAsync(newURL);
}

void DorvoLoader::leaveGroupLoader() {
    // Takes off the listeners only. bundleLoader stays set, because onGroupEnd() leaves first and
    // then reads the error or the package from it.
    if (!bundleLoader) return;
    for (const char* event : {DorvoEventEnum::onCompleteEvent, DorvoEventEnum::onErrorEvent})
        bundleLoader->removeEventListener(event, {this, &DorvoLoader::onGroupEnd});
}

/// The worker's answer completes the load.
void DorvoLoader::unzipToCache() {
    // Set first, for the worker's answer runs dispatchComplete() once more, and without the flag
    // that would lead back here instead of on to the listeners.
    unziptoCached_ = true;
    // Has to come before the cache is cleared and the handle disposed of, as getBytes() may draw
    // on either. If the archive was written to the request's place, it is read back from there.
    Bytes archive = wroteFile_ ? Files::read(resData()->clientURL) : getBytes();
    clearCacheBytes();
    if (loader_) std::exchange(loader_, nullptr)->dispose();
    DorvoDebug::loadLog("load79:", secrets::address(newURL), resData()->clientURL, resData()->scene);
    startFrame();
    workers_ = create<LoadWorkers>(this);
    auto unzip = DorvoCore::useNewLuaLoader() ? &UnZipThread::unzipToCacheNew : &UnZipThread::unzipToCache;
    unzip(*resData(), std::move(archive), workers_->progressQueue, workers_->completeQueue, workers_->errorQueue);
}

// What has come -------------------------------------------------------------------------------------------------------

void DorvoLoader::onBuiltIn() { takeBuiltIn(assetRequest_->asset()); }

void DorvoLoader::takeBuiltIn(const Ref<Object>& asset) {
    ResTempData& request = *resData();
    // Both the synchronous and the asynchronous way arrive here. A null asset or one of the wrong
    // kind fails before anything else is touched, and attempt() turns the throw into the load's
    // error.
    if (!store(request, asset)) throw Error("asset res not find");
    data = asset;
    if (request.type == Type::Sceneobject_t && request.isAtlas()) request.assetText = "this atlas loaded";
    if (Ref<TextAsset> text = as<TextAsset>(asset)) {
        // dispatchComplete() goes on to unzipToCache(), whose getBytes() finds the archive in
        // cacheBytes_.
        if (request.unziptoCache)
            cacheBytes_ = text->bytes();
        else if (request.async && needWriteCache_)
            DorvoIO::CreateFile(request.clientURL, text->text(), false, false);
        if (!request.async && request.isCompress) request.assetText = DorvoLuaUtil::Decompress(text->text());
    } else if (request.async && needWriteCache_) {
        // A copy can be written from a text alone. For another asset the missing copy is only
        // logged, and the load still completes.
        LogWarning("writecache is error", secrets::address(request.url));
    }
    dispatchComplete();
}

void DorvoLoader::onWebAnswer() {
    ResTempData& request = *resData();
    // Comes before the fields are filled, so whatever it throws ends the step with no result
    // stored.
    decoding::checkAnswer(*webRequest_, request.crc);
    if (request.type == Type::Texture2D_t) request.assetTexure = webRequest_->texture();
    if (request.type == Type::TextAsset_t) request.assetText = decoding::textOf(webRequest_->bytes(), request);
    dispatchComplete();
}

void DorvoLoader::onFetched() {
    ResTempData& request = *resData();
    if (!loader_->error().empty()) throw Error(loader_->error());
    if (StringUtils::isHTTP(newURL)) decoding::checkBody(loader_->bytes(), newURL, request.crc);
    // The archive stays in the handle, and unzipToCache() fetches it through getBytes(). Nothing
    // is written here, so wroteFile_ stays false and no file is read back.
    if (request.unziptoCache) return dispatchComplete();
    // If the address and the target are the same file, writing would overwrite the very file that
    // was read.
    if (needWriteCache_ && Folders::plainPath(newURL) != request.clientURL) {
        Files::write(request.clientURL, loader_->bytes());
        // Should a later step fail, for instance because the sound can't be made, dispatchError()
        // deletes this copy. dispatchComplete() clears the mark, and the file then stays.
        wroteFile_ = true;
        DorvoDebug::loadLog("write cache,", request.clientURL);
    }

    if (request.type == Type::Sceneobject_t) request.assetText = request.url;
    if (StringUtils::isBundle(newURL)) return takePackage(loader_->assetBundle());
    if (request.type == Type::Texture2D_t) {
        // The handle is read first and disposed of after, so these two lines can't be exchanged.
        request.assetTexure = decoding::textureOf(*loader_, request);
        loader_->dispose();
    } else if (request.type == Type::AudioClip_t) {
        if (!store(request, loader_->audioClip())) throw FormatError("it is no sound");
    } else if (request.type == Type::TextAsset_t && !request.isCompress3) {
        // A text with isCompress3 is passed over by the condition above; getText() decodes it from
        // the bytes when asked.
        request.assetText = decoding::textOf(loader_->bytes(), request);
    }
    dispatchComplete();
}

void DorvoLoader::onGroupEnd(DorvoEvent& event) {
    if (!checkEnabledLoad()) return unload();
    // The event names the address and, for a download, the target. Both have to match, since the
    // same address may be fetched to another place; a package that is merely opened has no target
    // to compare.
    const bool isOwn = event.data2.text() == newURL && (!isDownloading_ || event.data3.text() == resData()->clientURL);
    attempt([&] {
        if (!isOwn) return askGroupLoader();  // it was still at work for an earlier loader, and is free now
        // Off the list before the answer is used: what follows may ask a group loader again or
        // complete the load.
        leaveGroupLoader();
        if (event.name == DorvoEventEnum::onErrorEvent) throw Error(bundleLoader->error());
        if (isDownloading_)
            onDownloaded();
        else
            takePackage(bundleLoader->bundle());
    });
}

/// The file lies at the request's place. A picture, a sound or a text is read from there.
void DorvoLoader::onDownloaded() {
    // Reached from the group loader and from a worker alike, and lets go of both.
    stopFrame();
    // From here on a failure deletes the file. needWriteCache_ goes off because the copy is
    // already where it belongs.
    wroteFile_ = true;
    needWriteCache_ = false;
    if (resData()->fileIsResult || resData()->unziptoCache) return dispatchComplete();
    // Has to be read before newURL becomes the local place, since the way follows from the ending
    // of the downloaded address, and the place may end differently.
    const LoadWay way = paths::wayOfFile(StringUtils::getTypeByURL(newURL));
    newURL = resData()->clientURL;
    go(way, false);
}

void DorvoLoader::onLoadCompleteByThread(const Ref<Object>&, const Value& message) {
    // stopFrame() has emptied workers_ if the load was ended meanwhile, and a late message is then
    // dropped.
    if (!workers_) return;
    attempt([&] {
        if (workers_->isDownloading()) {
            // Comes before onDownloaded(), whose stopFrame() stops the workers and lets go of
            // them.
            workers_->finishDownload();
            if (resData()->fileIsResult) resData()->data = data = message;  // the text, if the file is one
            return onDownloaded();
        }
        resData()->data = data = message;
        dispatchComplete();
    });
}

void DorvoLoader::onLoadErrorByThread(const Ref<Object>&, const Value& message) {
    if (!workers_) return;
    const std::string why = message.toText();
    // A download that reports "Aborted" sends no error event from here. An unzipping error is
    // passed on whatever its words are.
    if (!workers_->isDownloading() || why.find("Aborted") == why.npos) dispatchError(why);
}

void DorvoLoader::takePackage(const Ref<AssetPackage>& package) {
    const Ref<ResTempData> request = resData();
    // With flag1 a missing package is an error. Without it the load completes, and getBundle()
    // gives null.
    if (!package && BundleGroupLoader::flag1) throw Error("ab2 not find asset");
    request->asset = package;
    if (!package || isOnlyDownloaded(StringUtils::getTypeByURL(newURL))) return dispatchComplete();
    ResManager::loaderComplete2(request);
    // An owner with fromAssetLoader set gets the open package and no asset taken from it, unless
    // the request is for an atlas.
    if (fromAssetLoader && !request->isAtlas()) return dispatchComplete();
    // The main asset is tried first, and only if it is of another kind is the package searched by
    // name.
    if (store(*request, package->mainAsset())) return dispatchComplete();

    c_assName = decoding::firstAsset(*package, request->type);
    if (c_assName.empty()) {
        // A package with nothing of the wanted type still completes, with a warning. An asset that
        // was named but doesn't fit is an error instead, in takePackageAsset().
        LogWarning("ab1 not find asset", resId());
        dispatchComplete();
    } else if (request->async && request->type != Type::Texture2D_t) {
        // Pictures are left out of the later way: they are loaded at once by laterLoad2(), even
        // for an asynchronous request.
        assetRequest_ = package->loadLater(c_assName, classInPackage(*request, wantedClass()));
        await(assetRequest_, &DorvoLoader::onPackageAsset);
    } else {
        laterLoad2();
    }
}

// Relies on c_assName as takePackage() left it, and does nothing if the load may not go on or the
// package is gone.
void DorvoLoader::laterLoad2() {
    if (!checkEnabledLoad() || !getBundle()) return;
    attempt([&] { takePackageAsset(getBundle()->load(c_assName, classInPackage(*resData(), wantedClass()))); });
}

void DorvoLoader::onPackageAsset() { takePackageAsset(assetRequest_->asset()); }

void DorvoLoader::takePackageAsset(const Ref<Object>& asset) {
    if (!store(*resData(), asset)) throw Error(lacksAsset);
    dispatchComplete();
}

/// What another loader has brought.
void DorvoLoader::takeShared(const ResData& record) {
    ResTempData& request = *resData();
    // The handles and the package are taken over in each case. The finished forms follow only if
    // the record has the one this request wants; otherwise takeAtOnce() makes it from the package.
    request.isHttp = record.isHttp;
    request.asset = record.getAsset();
    request.wwwloader = record.wwwloader;
    request.webRequest = record.webRequest;
    if (!record.hasFormOf(request)) return;
    request.assetTexure = record.assetTexure;
    request.assetText = record.assetText;
    request.assetClip = record.assetClip;
    request.gameObj = record.gameObj;
    cacheBytes_ = record.bytes;
    if (request.unziptoCache)
        request.data = data = record.unzipped;
    else if (!request.asset)
        data = record.shared(request);
}

/// The package was opened for somebody who wanted something else of it. False when it lacks what this one wants.
bool DorvoLoader::takeAtOnce() {
    // Synchronous whatever the request's async says, as the package is already open. True also
    // means that nothing was to be done: no package, a result already there, or an owner that
    // takes the assets itself.
    const Ref<AssetPackage> package = getBundle();
    ResTempData& request = *resData();
    if (!package || hasResult(request) || (fromAssetLoader && !request.isAtlas())) return true;
    if (store(request, package->mainAsset())) return true;
    const std::string name = decoding::firstAsset(*package, request.type);
    // As in takePackage(), a package without a name to offer isn't a failure; an asset that was
    // named but can't be stored is.
    return name.empty() || store(request, package->load(name, classInPackage(request, wantedClass())));
}

// The answer ----------------------------------------------------------------------------------------------------------

void DorvoLoader::dispatchComplete() {
    stopFrame();
    // Held here because a listener further down may close the load, while the record is still
    // needed.
    const Ref<ResTempData> request = resData();
    // An archive takes a detour through the worker. The answer returns here with unziptoCached_
    // set and goes on.
    if (request->unziptoCache && !unziptoCached_) return unzipToCache();
    if (!ResManager::sceneIsShow(request->scene)) {
        DorvoDebug::loadLog("complete not in scene,", resId(), request->scene);
        // No event follows, so a script's author would wait for it in vain.
        if (ToolUtils::isEditor())
            log::warning(secrets::address(request->url) + " is dropped: its scene '" + request->scene +
                         "' isn't registered (DorvoLuaIO.registerScene)");
        return disposeAndDelCache(false);
    }
    // From now on clearLoader() leaves the handles undisposed, and with wroteFile_ cleared the
    // written file is no longer deleted on an error.
    isLoadComplete = true;
    wroteFile_ = false;
    const std::int64_t load = openLoad();
    // Done before the answer, so a listener already finds the atlas with the theme manager.
    registerAtlas();
    // takeShared() hands these bytes to loaders that are served from the registry later. A request
    // whose result is the file itself has none to share.
    if (Ref<ResData> record = request->fileIsResult ? nullptr : ResManager::getRes(request))
        record->bytes = cacheBytes_;
    // Run by the registry at a moment of its choosing. If the load was closed or replaced by then,
    // nobody is told.
    const auto tell = [&] {
        if (openLoad() == load) answer(DorvoEventEnum::onCompleteEvent, request);
    };
    const auto complete = [&] { ResManager::loaderComplete(request, tell); };
    // An object loaded by itself goes through assetloaderComplete() first, which is given the
    // usual completion to call; the other results go straight to it.
    if (Ref<Object> builtIn = assetRequest_ || request->userResourcesLoad ? getData() : nullptr)
        ResManager::assetloaderComplete(request, builtIn, complete);
    else
        complete();
}

void DorvoLoader::registerAtlas() {
    const Ref<ResTempData> request = resData();
    // Fonts count as atlases by their request but aren't given to the theme manager.
    if (!request->isAtlas() || request->isFont) return;
    if (Ref<Object> atlas = getData() ? getData() : request->gameObj)
        DorvoThemeManager::putAtlas(request, atlas);
    else if (request->asset)
        LogError("DorvoLoader _dispatchComplete 133 resData.asset is null", resId());
    else
        LogError("DorvoLoader _dispatchComplete 12 resData.asset is null", resId());
}

void DorvoLoader::loadBundleComplete(const Ref<ResLoadBundle>& loaded) {
    const Ref<ResTempData> request = resData();
    const Ref<ResData> record = loaded->assetData;
    // Nothing is taken and no event is sent if the load was closed before the answer came, or if
    // checkCanDispose() turns the record down.
    if (openLoad() == 0 || !checkCanDispose(record)) return;
    // The entry counts this request before anything of it is taken over.
    loaded->addResRef(request);
    stopFrame();
    clearLoader();
    // A request whose result is a file finds it at its place, so nothing has to be copied from the
    // record.
    if (!request->fileIsResult) takeShared(*record);
    if (!takeAtOnce()) {
        // Set before the event, so a listener that calls getError() finds the reason.
        // isLoadComplete stays false.
        error_ = lacksAsset;
        LogWarning(error_, resId());
        return answer(DorvoEventEnum::onErrorEvent, request);
    }
    if (request->isAtlas()) {
        if (Ref<Object> atlas = request->gameObj ? request->gameObj : record->engObj)
            DorvoThemeManager::putAtlas(request, atlas);
        else
            LogWarning("asset atlas not find", resId());
    }
    isLoadComplete = true;
    answer(DorvoEventEnum::onCompleteEvent, request);
}

void DorvoLoader::dispatchError(const std::string& why) {
    // Record and number are noted first, because loaderError() further down may lead to this load
    // being closed.
    const Ref<ResTempData> request = resData();
    const std::int64_t load = openLoad();
    // Has to run before clearLoader(), since the wording depends on which handle is still set.
    if (loader_ || webRequest_) {
        const bool isImage = paths::isImage(StringUtils::getTypeByURL(newURL));
        DorvoDebug::loadLog(loader_   ? "www error"
                            : isImage ? "_load_img error"
                                      : "_load_txt error",
                            why, secrets::address(newURL));
    }
    stopFrame();
    clearLoader();
    // Removes a file this load wrote but couldn't use, so that it isn't taken for a good copy
    // later. The exchange makes sure it is deleted once.
    if (std::exchange(wroteFile_, false)) DorvoIO::DeleteFile(request->clientURL);
    error_ = why;
    LogWarning(why, resId());
    if (Ref<ResLoadBundle> failed = entry()) failed->loaderError(request, false);
    // Telling the registry may have ended this load or begun another, whose listeners mustn't hear
    // of the old error.
    if (openLoad() == load) answer(DorvoEventEnum::onErrorEvent, request);
}

void DorvoLoader::loadBundleError(const Ref<ResLoadBundle>&) {
    // This loader waited for another's load, so there are no results of its own to clear away. The
    // event goes out without a record.
    if (openLoad() == 0) return;
    stopFrame();
    if (ToolUtils::isEditor()) LogWarning("the load for which it waited has failed", resId());
    answer(DorvoEventEnum::onErrorEvent, {});
}

// The results ---------------------------------------------------------------------------------------------------------

std::string DorvoLoader::getText() {
    if (!resData()) return "";
    if (resData()->type != Type::TextAsset_t) {
        LogWarning("load cont error not TextAsset", secrets::address(url()));
        return "";
    }
    // The sources are tried in order: a text asset, the text stored by a way, a text from a
    // worker, and last the raw bytes. That last step serves isCompress3, for which onFetched()
    // stores no text, and it decodes anew on each call.
    if (Ref<TextAsset> text = data.as<TextAsset>()) return text->text();
    if (resData()->assetText) return *resData()->assetText;
    if (data.isText()) return data.text();
    return resData()->isCompress3 && !resData()->isCompress4 ? text::decode(view(getBytes())) : "";
}

Ref<Texture2D> DorvoLoader::getTexture() {
    return resData() && resData()->type == Type::Texture2D_t ? resData()->assetTexure : nullptr;
}

Ref<SoundClip> DorvoLoader::getAudio() {
    return resData() && resData()->type == Type::AudioClip_t ? as<SoundClip>(resData()->assetClip) : nullptr;
}

Ref<AssetPackage> DorvoLoader::getBundle() const { return resData() ? as<AssetPackage>(resData()->asset) : nullptr; }

Ref<SceneObject> DorvoLoader::getSceneObject() const {
    const Ref<AssetPackage> package = getBundle();
    return package ? as<SceneObject>(package->mainAsset()) : nullptr;
}

Bytes DorvoLoader::getBytes() const {
    // Kept bytes come first. After them the handles of the record are asked, not the members,
    // because clearLoader() empties the members and takeShared() puts another loader's handles
    // into the record.
    if (!cacheBytes_.isNone() || !resData()) return cacheBytes_.bytes();
    if (Ref<DownloadHandle> download = as<DownloadHandle>(resData()->wwwloader)) return download->bytes();
    const Ref<WebRequest> request = as<WebRequest>(resData()->webRequest);
    return request ? request->bytes() : Bytes();
}

Ref<SceneObject> DorvoLoader::getSceneObjectFromBundle(const std::string& path) {
    const std::string key = paths::orShared(DorvoVer::res_v + path);
    const bool isDesktop = (ToolUtils::isPC() || ToolUtils::isWinPlayer()) && !DorvoCore::forcePC();
    Ref<SceneObject> original;
    if (isDesktop || paths::isLeftUnpacked(key)) {
        original = Resources::load<SceneObject>(key);
        if (!original) original = Resources::load<SceneObject>(path);  // the region's own has come by a download
    } else if (original = objFromAB_map->get(key).as<SceneObject>(); !original) {
        // The lookup below is given this loader and may leave an entry in verFile_. The loader's
        // own entry is put aside and restored right after, so a load under way isn't disturbed.
        const Ref<UpdateVerFile> ownEntry = std::exchange(verFile_, nullptr);
        bool isInPackage = false;
        const std::string address = VersionControl::checkNewUIFile(
            DorvoServices::getGamePathURL() + "/res/ui/" + text::toLower(key) + "." + StringUtils::bundleExtension,
            this, isInPackage);
        const Ref<UpdateVerFile> file = std::exchange(verFile_, ownEntry);
        // Opened synchronously and without a request, so neither the registry nor the queues know
        // of this package.
        const Ref<AssetPackage> package = decoding::openPackage(DorvoServices::getPhoneUrl(address), file, nullptr);
        if (package) original = package->load<SceneObject>(decoding::firstAsset(*package, Type::Sceneobject_t));
        // Only a find is remembered; after a miss the next call searches again.
        if (original) objFromAB_map->set(key, original);
    }
    // Callers get a copy, so what they do to it doesn't reach the stored original. Null means that
    // nothing was found.
    return original ? original->copy() : nullptr;
}

// Frames --------------------------------------------------------------------------------------------------------------

void DorvoLoader::startFrame() {
    // A count that is already running goes on and isn't set back; only stopFrame() allows a fresh
    // start.
    if (frameId_ > 0) return;
    onFrame_n = 0;
    canUpdate_ = true;
    frameId_ = addFrameListener({this, &DorvoLoader::onFrame}, "DorvoLoader");
    TimeManager::Instance()->skipPause(frameId_, true);
}

/// Nothing that was under way for it comes back.
void DorvoLoader::stopFrame() {
    // The members are emptied before the matching calls are made, so a call that leads back here
    // finds nothing left to stop. With workers_ null, late messages are dropped as well.
    canUpdate_ = false;
    stoploadTask();
    leaveGroupLoader();
    if (frameId_ > 0) removeFrameListener(std::exchange(frameId_, 0));
    if (Ref<LoadWorkers> workers = std::exchange(workers_, nullptr)) workers->stop();
}

void DorvoLoader::onFrame(const Arguments&) {
    // At a target rate of 30 the limit is 30 * 60 = 1800: frames 1 to 1799 update, and frame 1800
    // gives up.
    if (++onFrame_n < DorvoEngConfig::targetFrameRate * secondsToGiveUp) return onUpdate();
    // The callback is copied because Dispose() may clear the loader's fields. onCancelled is
    // emptied so that the owner hears of giving up and not of a cancelled load too.
    const Callback<void()> tell = onGiveUp;
    onCancelled = nullptr;
    error_ = "no answer within a minute";
    Dispose();
    if (tell) tell();
}

void DorvoLoader::onUpdate() {
    // The local reference keeps the workers alive while they deliver. A message may complete or
    // stop the load, which is why the state is asked only afterwards.
    if (Ref<LoadWorkers> workers = workers_) workers->pump();
    if (!canUpdate_ || isLoadComplete) return;
    if (loader_)
        reportProgress(loader_->progress());
    else if (webRequest_)
        reportProgress(webRequest_->downloadProgress());
}

void DorvoLoader::onLoadProgressByThread(const Ref<Object>&, const Value& message) {
    // A download reports percent: 42.4 is rounded to 42 and passed on as 0.42. While unzipping,
    // the share stays at 0.
    if (workers_) reportProgress(workers_->isDownloading() ? std::round(message.single()) / 100 : 0);
}

void DorvoLoader::reportProgress(float share) {
    // Without a listener no event is made, which spares the work on each frame.
    if (!haveEventListener(DorvoEventEnum::onProgressEvent)) return;
    Ref<DorvoEvent> event = progressEvent(share);
    event->target = this;
    dispatchEvent(event);
}

void DorvoLoader::log2() const {
    DorvoDebug::loadLog(">>log2>", secrets::address(newURL), openLoad() != 0, canUpdate_, frameId_);
}

// Its end -------------------------------------------------------------------------------------------------------------

/// The registry comes last: who takes over may be answered at once, and its owner may turn to this loader.
void DorvoLoader::cancel(bool keepsHold) {
    // Comes before the test, so frames and workers are stopped even if no load is open.
    stopFrame();
    if (openLoad() == 0) return;
    // clearLoader() and the two queues need the load still open and its record in place, so they
    // come before close().
    clearLoader();
    BundleLoadQueue::removeLoader(this);
    ResLoadQueue::loaderUnload(resData());
    // Entry and scene are noted before close(), since the calls after it still need them.
    const Ref<ResLoadBundle> left = entry();
    const std::string scene = resData()->scene;
    close();
    // With keepsHold the loader merely leaves the entry; otherwise ResManager is told that it is
    // unloaded.
    if (!keepsHold)
        ResManager::loaderUnload(left, scene, this);
    else if (left)
        left->leave(this);
    // Reached only if a load was open, and last, so the owner can start a new one from here.
    if (onCancelled) onCancelled();
}

// Ends the load but, unlike unload() and unload2(), leaves data, the kept bytes and isLoadComplete
// as they are.
void DorvoLoader::stopLoad() { cancel(true); }

void DorvoLoader::unload() {
    // Has to run while isLoadComplete still tells the truth: the handles of a finished load are
    // then let go without being disposed of. The second clearLoader(), within cancel(), finds them
    // null.
    clearLoader();
    data = cacheBytes_ = nullptr;
    isLoadComplete = false;
    cancel(false);
}

void DorvoLoader::unload2() {
    // Differs from unload() in two points: the kept bytes stay, and the entry is left by way of
    // the hold.
    clearLoader();
    data = nullptr;
    isLoadComplete = false;
    cancel(true);
}

/// Those of a finished load belong to the registry.
void DorvoLoader::clearLoader() {
    // The members are emptied below in either case, so a second call has nothing to dispose of.
    if (loader_ && !isLoadComplete) loader_->dispose();
    if (webRequest_ && !isLoadComplete) webRequest_->dispose();
    if (openLoad() != 0) stoploadTask();
    loader_ = nullptr;
    webRequest_ = nullptr;
    assetRequest_ = nullptr;
}

void DorvoLoader::disposeAndDelCache(bool immediately) {
    // Comes first because it needs the record, which Dispose() may take away.
    ResManager::removeFromCache(resData(), immediately);
    Dispose();
}

void DorvoLoader::describe(ClassOf<DorvoLoader>& it) {
    // The quoted names are what outside callers go by, so they have to stay when a member is
    // renamed.
    it.extends<ResLoader>();
    it.constructor();
    it.function("addResLang", &DorvoLoader::addResLang);
    it.function("addKeepCacheRes", &DorvoLoader::addKeepCacheRes);
    it.function("addNoLoaderRes", &DorvoLoader::addNoLoaderRes);
    it.function("checkLoadAB", &DorvoLoader::checkLoadAB);
    it.operation("getData", &DorvoLoader::getData);
    it.operation("getText", &DorvoLoader::getText);
    it.operation("getTexture", &DorvoLoader::getTexture);
    it.operation("getAudio", &DorvoLoader::getAudio);
    it.operation("getBundle", &DorvoLoader::getBundle);
    it.operation("getSceneObject", &DorvoLoader::getSceneObject);
    it.operation("getSceneObjectFromBundle", &DorvoLoader::getSceneObjectFromBundle);
    it.operation("getBytes", &DorvoLoader::getBytes);
    it.operation("clearCacheBytes", &DorvoLoader::clearCacheBytes);
    it.operation("getError", &DorvoLoader::getError);
    it.operation("startDownload", &DorvoLoader::startDownload);
    it.operation("unload2", &DorvoLoader::unload2);
    it.operation("clearLoader", &DorvoLoader::clearLoader);
    it.operation("disposeAndDelCache", &DorvoLoader::disposeAndDelCache);
    it.operation("disposeAndDelCacheFromImage", &DorvoLoader::disposeAndDelCacheFromImage);
    it.operation("log2", &DorvoLoader::log2);
    it.property("isHttp", &DorvoLoader::isHttp);
    it.property("fromAssetLoader", &DorvoLoader::fromAssetLoader);
    it.property("bundleLoader", &DorvoLoader::bundleLoader);
    it.property("loadpriority", &DorvoLoader::loadpriority);
    it.property("loadTarget", &DorvoLoader::loadTarget);
    it.variable("loadTimeout", &DorvoLoader::loadTimeout);
    it.variable("resLang", &DorvoLoader::resLang);
    it.variable("keepCachels", &DorvoLoader::keepCachels);
    it.variable("noLoaderls", &DorvoLoader::noLoaderls);
    it.variable("load2_flag2", &DorvoLoader::load2_flag2);
    it.variable("load2_flag5", &DorvoLoader::load2_flag5);
    it.variable("load_flag2", &DorvoLoader::load_flag2);
    it.variable("delBefDown_flag", &DorvoLoader::delBefDown_flag);
    it.variable("load_flag3", &DorvoLoader::load_flag3);
    it.variable("downfileType", &DorvoLoader::downfileType);
    it.variable("downfileType_a", &DorvoLoader::downfileType_a);
    it.variable("objFromAB_map", &DorvoLoader::objFromAB_map);
    it.holds(&DorvoLoader::onGiveUp, &DorvoLoader::onCancelled, &DorvoLoader::data, &DorvoLoader::loader_,
             &DorvoLoader::webRequest_, &DorvoLoader::assetRequest_, &DorvoLoader::verFile_, &DorvoLoader::workers_);
}
DORVO_CLASS(DorvoLoader);

}  // namespace dorvo
