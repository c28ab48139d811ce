// From a source to a picture. `resData` is the request of the source that counts; the loaders work on that very record,
// and what they answer to any other is passed over.
#include <algorithm>

#include "base/DorvoIO.h"
#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/DorvoVer.h"
#include "core/DorvoEventEnum.h"
#include "core/Task.h"
#include "engine/assets/AssetSource.h"
#include "engine/log/Secrets.h"
#include "engine/object/Text.h"
#include "engine/time/Clock.h"
#include "engine/ui/Image.h"
#include "engine/ui/RawImage.h"
#include "resources/DorvoLoader.h"
#include "resources/EngObjectEnum.h"
#include "resources/ResLoadBundle.h"
#include "resources/ResManager.h"
#include "ui/DorvoUITools.h"
#include "ui/GuiTools.h"
#include "ui/atlases/DorvoThemeManager.h"
#include "ui/atlases/SpriteSource.h"
#include "ui/widgets/images/DorvoImage.h"

namespace dorvo {
namespace {

using Event = DorvoEventEnum;

constexpr std::int32_t mostAttempts = 3;
constexpr float secondsBetweenAttempts = 1;
constexpr std::int64_t smallestPicture = 10;  // bytes
constexpr const char* noSuchSprite = "DorvoImage loadAssetImg UIAtlas is not add DorvoThemeManager -> ";

bool contains(const std::string& text, const char* piece) { return text.find(piece) != text.npos; }

// Tells a missing atlas from a missing sprite, for the log.
std::string lacks(const std::string& atlasKey, const std::string& sprite) {
    if (!DorvoThemeManager::getAtlas(atlasKey)) return "there is no atlas '" + atlasKey + "'";
    return "the atlas '" + atlasKey + "' has no sprite '" + sprite + "'";
}

/// Built-in resources are named without their ending.
std::string pathToLoad(const std::string& source) {
    // "res/img/icon.png" loses its ending and becomes "res/img/icon". A web address keeps its
    // ending, even with "res/img/" in it. Without a dot, rfind gives npos and substr takes the
    // whole text.
    const bool isBuiltIn =
        (contains(source, "res/img/") || contains(source, "res/img2")) && !StringUtils::isHTTP(source);
    return StringUtils::remove2Line(isBuiltIn ? source.substr(0, source.rfind('.')) : source);
}

// Decodes the whole file rather than trusting its name. A file that can't be read counts as no
// picture.
bool isPicture(const std::string& path) {
    const std::optional<Bytes> file = DorvoIO::readFileByte(path);
    return file && Picture::decode(*file);
}

// Both parameters are taken by value, since the routine goes on after its caller has returned and
// a reference would then dangle.
Routine waitThen(float delay, Callback<void()> then) {
    const Wait wait = seconds(delay);
    co_await wait;
    then();
}

/// It holds still while the game is paused.
Ref<Task> after(float delay, const Callback<void()>& then) { return create<Task>(waitThen(delay, then), true); }

}  // namespace

// Sources -------------------------------------------------------------------------------------------------------------

void DorvoImage::addResLang(const std::string& name) {
    // Empty names and repeated ones are left out.
    if (!name.empty() && std::ranges::count(resLang, name) == 0) resLang.push_back(name);
}

// Sprites always go through SpriteSource. A texture changes only when its path without the ending
// is in resLang: "a/b.png" matches the entry "a/b".
std::string DorvoImage::withRegion(const std::string& source) const {
    if (isAssetImage()) return SpriteSource::withRegion(source);
    if (DorvoVer::isCN() || resLang.empty()) return source;
    std::string name = source;
    for (const char* ending : {".png", ".jpg", ".jpeg"}) name = text::replace(name, ending, "");
    return std::ranges::count(resLang, name) > 0 ? SpriteSource::withRegion(source) : source;
}

/// A loader that has turned a request down or has given up says nothing of that, and neither does a picture that goes
/// with its scene.
bool DorvoImage::isCurrent(const std::optional<std::string>& source) const {
    if (source != source_) return false;
    const Ref<DorvoLoader>& bringer = isAssetImage() ? atlasloader : loader;
    const bool isUnderWay = retry_ || (bringer && bringer->openLoad() != 0);
    if (isUnderWay || source_.value_or("").empty()) return true;
    return isAssetImage() ? DorvoThemeManager::hold(atlas_, newRequest()) : !bringer || holdTexture();
}

/// False when it is gone or about to go.
bool DorvoImage::holdTexture() const {
    const Ref<ResLoadBundle> entry = ResManager::getResLoad(resData);
    if (!entry || !loader->getTexture()) return false;
    resData->scene = newRequest()->scene;
    entry->addResRef(resData);
    return true;
}

void DorvoImage::setSource(const std::optional<std::string>& source) {
    forceInit();
    if (hasEnded()) return;
    std::optional<std::string> wanted = source;
    // The region comes first, as source_ holds the name with its region and the comparison below
    // must see the same form.
    if (wanted) wanted = withRegion(*wanted);
    cache_source = wanted.value_or("");
    dropDelayed();
    if (isCurrent(wanted)) return sendEvent(Event::onCompleteEvent);
    source_ = wanted;
    // A new source starts with all its attempts. clearSource() then stops a retry that would
    // otherwise load for the old one.
    loadTimes = 0;
    clearSource();
    // The old request stops counting before the new load makes its own.
    resData = nullptr;
    atlas_ = nullptr;
    cached_.reset();
    if (isAssetImage())
        loadSprite();
    else
        loadTexture();
}

void DorvoImage::delayLoadAssetImg(const std::string& source, float seconds, float mostSeconds) {
    forceInit();
    if (hasEnded()) return;
    dropDelayed();
    if (seconds <= 0 || mostSeconds <= 0) return setSource(source);
    delayedSource_ = after(Random::between(seconds, mostSeconds), [self = Ref<DorvoImage>(this), source] {
        // Cleared before setSource(), whose dropDelayed() would otherwise stop the very task that
        // runs this. The captured Ref keeps the widget alive until then.
        self->delayedSource_ = nullptr;
        self->setSource(source);
    });
}

void DorvoImage::stop(Ref<Task>& task) {
    // The member is emptied first, so it is null whatever Stop() sets off. A task that has run out
    // needs no stop.
    if (Ref<Task> stopped = std::exchange(task, nullptr); stopped && stopped->Running()) stopped->Stop();
}

/// What is asked for now wins, also when it shows already.
void DorvoImage::dropDelayed() {
    stop(delayedDownload_);
    stop(delayedSource_);
}

// source_ itself stays; only what waits is dropped.
void DorvoImage::clearSource() {
    loadimgFromBind.reset();
    for (Ref<Task>* task : {&delayedDownload_, &delayedSource_, &retry_}) stop(*task);
}

std::string DorvoImage::queuedSource() const { return secrets::address(source_.value_or("")); }

// The base of atlas and texture requests. It also serves where only the scene binding is wanted,
// to hold something that is loaded already.
Ref<ResTempData> DorvoImage::newRequest() const {
    Ref<ResTempData> request = DorvoUITools::createResData();
    bindScene(*request, loadBindScene);
    return request;
}

void DorvoImage::refuse(const char* why) {
    // Read before the reset, or the log would have nothing to name. With source_ forgotten, the
    // same source can be set again and is checked afresh.
    const std::string refused = queuedSource();
    source_.reset();
    LogError(why, refused);
}

void DorvoImage::showLoaded() {
    // A preSet_alpha of 0.5 wins over alpha_ and is stored there by setAlpha(); at -1 the last
    // alpha is applied again.
    setAlpha(preSet_alpha >= 0 ? preSet_alpha : alpha_);
    show();
    if (keepsNativeSize_) setNativeSize();
}

// Sprites -------------------------------------------------------------------------------------------------------------

void DorvoImage::loadSprite() {
    if (source_.value_or("").empty()) return unLoad();
    if (flag6 && texture()) return refuse("not find Image222");
    if (flag6 && (contains(*source_, ".jpg") || contains(*source_, ".jpeg") || contains(*source_, ".png")))
        return refuse("not find Image3333");
    // A disposed loader can't be used again; loadAtlas() then makes one with fresh listeners.
    if (atlasloader && atlasloader->isDispose) atlasloader = nullptr;

    const SpriteSource source(*source_);
    // A source without a sprite name keeps the name from before, which unLoad() clears.
    spriteName_ = source.spriteName.value_or(spriteName_);
    if (!DorvoThemeManager::getAtlas(source.atlasKey)) return loadAtlas();
    if (showSprite()) return;
    trace(noSuchSprite, sceneObject().name(), source.atlasKey, *source_, lacks(source.atlasKey, spriteName_));
    // Forgotten, so that setting it again looks once more; the atlas may have the sprite by then.
    source_.reset();
}

// False without an atlas, a sprite or an image, and then nothing has changed. The callers decide
// what a miss means.
bool DorvoImage::showSprite() {
    const Ref<UIAtlas> atlas = DorvoThemeManager::getAtlas(SpriteSource(*source_).atlasKey);
    const Ref<Sprite> sprite = atlas ? atlas->getSpriteOrFirst(spriteName_) : nullptr;
    if (!sprite || !image()) return false;
    // Somebody else may have loaded it, and go before this widget does.
    DorvoThemeManager::hold(atlas_ = atlas, newRequest());
    image()->setSprite(sprite);
    // A new sprite also ends gray, since this puts the first material back.
    resetShader();
    showLoaded();
    return true;
}

Ref<ResTempData> DorvoImage::atlasRequest() const {
    Ref<ResTempData> request = newRequest();
    SpriteSource(*source_).askForAtlas(*request);
    request->async = loadAtlas_async;
    request->immLoad = immLoad;
    return request;
}

void DorvoImage::loadAtlas() {
    // Replaced even when the atlas is on its way already. If two sprites of one atlas are asked
    // for in a row, the second call only changes the request and spriteName_; the load goes on,
    // and its answer shows the second sprite.
    resData = atlasRequest();
    if (!contains(*source_, ".")) LogError("image source is error", *source_, sceneObject().name());
    if (atlasloader && atlasloader->openLoad() != 0 && atlasloader->url() == resData->url) return;
    if (!atlasloader) {
        atlasloader = create<DorvoLoader>();
        atlasloader->addEventListener(Event::onCompleteEvent, {this, &DorvoImage::onAtlasLoaded});
        atlasloader->addEventListener(Event::onErrorEvent, {this, &DorvoImage::onAtlasError});
    }
    atlasloader->fromImage = true;
    // Held for the call, as in loadImgInQueue().
    Ref<DorvoLoader>(atlasloader)->load(Ref<ResTempData>(resData));
}

void DorvoImage::onAtlasLoaded(DorvoEvent&) {
    // The answer may be for an atlas that was asked for earlier, so the addresses must agree. Any
    // sprite of the right atlas is then looked up by the present source, not by the one that began
    // the load.
    if (!source_ || !resData || !atlasloader || atlasloader->url() != resData->url || showSprite()) return;
    const std::string source = *source_, atlasKey = SpriteSource(source).atlasKey;
    source_.reset();
    LogWarning(noSuchSprite, sceneObject().name(), atlasKey, source, lacks(atlasKey, spriteName_));
}

void DorvoImage::onAtlasError(DorvoEvent&) {
    LogWarning("load atlas error", source_.value_or(""));
    // The error is logged in any case, but only one for the present atlas makes the widget forget
    // its source.
    if (resData && atlasloader && atlasloader->url() == resData->url) source_.reset();
}

// Textures ------------------------------------------------------------------------------------------------------------

void DorvoImage::loadTexture(const std::string& localPath) {
    if (hasEnded()) return;
    if (flag6 && !texture()) return refuse("not find rawImage");
    if (flag6 && image()) return refuse("not find rawImage22");
    // Stops a waiting retry, so that it can't start a second load beside this one.
    clearSource();
    if (!texture()) return;
    if (source_.value_or("").empty()) return unLoad();
    // onTextureError() counts to 1, 2 and 3 and plans a retry each time. The retry after the third
    // failure ends here, so "onErrorEvent" comes about a second after that failure.
    if (loadTimes >= mostAttempts) {
        loadTimes = 0;
        // Reset before the event, so that a listener can set the same source again.
        source_.reset();
        DorvoDebug::loadLog("image load error");
        return sendEvent(Event::onErrorEvent);
    }
    resData = textureRequest(localPath);
    if (contains(resData->url, "atlas."))
        LogError("load atlas must use assetimage", text::replace(GuiTools::GetHierarchy(owner()), "\"", ""));
    loadGroup.clear();
    prepareLoader();
    loadImgInQueue();
}

Ref<ResTempData> DorvoImage::textureRequest(const std::string& localPath) const {
    Ref<ResTempData> request = newRequest();
    request->type = EngObjectEnum::Texture2D_t;
    request->url = pathToLoad(*source_);
    // onTextureError() and retry() tell a download from a plain load by whether this is empty.
    request->clientURL = localPath;
    request->async = loadImage_async;
    request->userResourcesLoad = true;
    request->isCompress2 = isCompress;
    if (isCompress) request->imgSizeW = imgSizeW, request->imgSizeH = imgSizeH;
    return request;
}

// A loader that isn't disposed is emptied and used again without adding listeners, which would
// otherwise answer twice. A new one gets its listeners before any load starts.
void DorvoImage::prepareLoader() {
    if (loader && !loader->isDispose) return Ref<DorvoLoader>(loader)->unload2();
    loader = create<DorvoLoader>();
    loader->fromImage = true;
    loader->addEventListener(Event::onCompleteEvent, {this, &DorvoImage::onTextureLoaded});
    loader->addEventListener(Event::onProgressEvent, {this, &DorvoImage::onTextureProgress});
    loader->addEventListener(Event::onErrorEvent, {this, &DorvoImage::onTextureError});
}

void DorvoImage::loadImgInQueue() {
    // Both are held, for the answer may come at once, and its listeners may unload.
    if (loader && resData) Ref<DorvoLoader>(loader)->load(Ref<ResTempData>(resData));
}

// An event whose sender isn't a loader, or is a loader without a request, counts as the widget's
// own. Otherwise the sender's request has to equal the present one, so a late answer to an earlier
// source doesn't replace the picture.
bool DorvoImage::isOwn(const DorvoEvent& event) const {
    const Ref<DorvoLoader> sender = event.target.as<DorvoLoader>();
    if (!sender || !sender->resData() || sender->resData()->equal(resData)) return true;
    DorvoDebug::loadLog("not find", resData ? secrets::address(resData->url) : "");
    return false;
}

void DorvoImage::onTextureLoaded(DorvoEvent& event) {
    if (!isOwn(event) || !texture()) return;
    // The loader has a file for this request, not a texture, so the file is checked and loaded
    // first.
    if (resData && resData->fileIsResult) return onFileStored(event);
    if (loader) texture()->setTexture(loader->getTexture());
    // Nothing to show: the source is forgotten, and no complete event goes out.
    if (!texture()->texture()) return source_.reset();
    if (resData) texture()->texture()->setName(StringUtils::getNameByURL(resData->url));
    showLoaded();
    sendEvent(Event::onCompleteEvent);
}

/// A download whose address doesn't end like a picture's is only stored, whatever it holds.
void DorvoImage::onFileStored(DorvoEvent& event) {
    const std::string path = resData->clientURL;
    // Files that come compressed skip the picture check. Any other file that doesn't decode is
    // deleted, or a later startDownload() would find it and take it for the finished download. It
    // then counts as a failed attempt.
    if (!isCompress && !isPicture(path)) {
        DorvoIO::DeleteFile(path);
        return onTextureError(event);
    }
    source_ = path;
    // No path is passed, so the new request is a plain load of the file.
    loadTexture();
}

void DorvoImage::onTextureProgress(DorvoEvent& event) {
    // Sent on as a new event from this widget, and only if somebody listens.
    if (isOwn(event) && haveEventListener(Event::onProgressEvent))
        dispatchEvent(create<DorvoEvent>(Event::onProgressEvent, event.data, event.data2));
}

// Three cases. A failed download is counted and tried again after a pause. A stored file that
// turns out to be no picture is deleted and fetched anew. For anything else the source is
// forgotten, so that it can be set again.
void DorvoImage::onTextureError(DorvoEvent& event) {
    if (!isOwn(event) || !resData) return;
    if (!resData->clientURL.empty()) {
        ++loadTimes;
        retry_ = after(secondsBetweenAttempts, {this, &DorvoImage::retry});
    } else if (cached_ && !isPicture(cached_->localPath)) {
        DorvoIO::DeleteFile(cached_->localPath);
        fetch(*cached_);
    } else {
        source_.reset();
    }
}

void DorvoImage::retry() {
    // Cleared first, since loadTexture() stops whatever retry_ holds, and that would be the task
    // now running.
    retry_ = nullptr;
    if (!resData || resData->clientURL.empty()) return;
    DorvoDebug::forceLog("img load error ", secrets::address(resData->url));
    // A copy, because loadTexture() takes a reference and replaces resData, where this text lives.
    loadTexture(std::string(resData->clientURL));
}

// Downloads -----------------------------------------------------------------------------------------------------------

void DorvoImage::downloadImg2(const std::string& url, const std::string& localPath, float seconds, float mostSeconds) {
    forceInit();
    if (hasEnded()) return;
    // Once on, isCompress stays on for later loads of this widget.
    if (downloadNeedCompress) isCompress = true;
    cache_source = url;
    dropDelayed();
    const Download download{url, localPath};
    // Seconds 1 and mostSeconds 3 wait for a time between 1 and 3; seconds 2 and mostSeconds 0
    // wait for 2; both 0 start at once.
    const float delay = mostSeconds > 0 ? Random::between(seconds, mostSeconds) : seconds;
    if (delay <= 0) return startDownload(download);
    delayedDownload_ = after(delay, [self = Ref<DorvoImage>(this), download] {
        // Cleared before the start, or clearSource() in loadTexture() would stop the task that
        // runs this.
        self->delayedDownload_ = nullptr;
        self->startDownload(download);
    });
}

void DorvoImage::startDownload(const Download& download) {
    loadTimes = 0;
    const std::string& path = download.localPath;
    if (!DorvoIO::exitFile(path)) {
        DorvoDebug::loadLog("download img2222", secrets::address(download.url), path);
        // The same address may be downloading already, and then goes on undisturbed.
        if (!isCurrent(download.url)) fetch(download);
        return;
    }
    if (isCurrent(path)) return;
    // Only a file of fewer than 10 bytes is deleted. If that fails, the file is loaded as it is,
    // and an error goes the usual way.
    const bool isDeleted = DorvoIO::getFileSize(path) < smallestPicture && DorvoIO::DeleteFile(path);
    DorvoDebug::loadLog("download img1111", secrets::address(download.url), path, isDeleted);
    if (isDeleted) return fetch(download);
    source_ = path;
    // Lets onTextureError() fetch the file again if it proves broken.
    cached_ = download;
    loadTexture();
}

// Takes its argument by value: onTextureError() passes *cached_, which the next line destroys.
// With cached_ empty, a file that fails after this download isn't fetched once more, so the two
// can't go round for ever.
void DorvoImage::fetch(Download download) {
    cached_.reset();
    source_ = download.url;
    loadTexture(download.localPath);
}

// Groups, and letting go ----------------------------------------------------------------------------------------------

void DorvoImage::startLoadInQueue() {
    if (!source_.value_or("").empty()) return loadTexture();
    removeLoadInQueue();  // nothing to wait for
}

// The complete event goes out although nothing was loaded, so whoever waits for this picture hears
// of it.
void DorvoImage::removeLoadInQueue() {
    unLoad();
    sendEvent(Event::onCompleteEvent);
}

void DorvoImage::unLoad() {
    forceInit();
    loadTimes = 0;
    clearSource();
    ImageLoadQueue::removeImage(Ref<DorvoImage>(this));
    // Empty rather than unset, so setting "" afterwards counts as current and does no work.
    source_ = "";
    spriteName_.clear();
    cached_.reset();
    resData = nullptr;
    // The graphic lets go of the picture before the loader behind it is unloaded.
    clearPicture();
    resetShader();
    // The members are emptied before the loaders unload, and their listeners go first, so nothing
    // that unloading sends comes back to this widget.
    for (const Ref<DorvoLoader>& one : {std::exchange(loader, nullptr), std::exchange(atlasloader, nullptr)}) {
        if (!one) continue;
        one->removeAllEventListener();
        one->unload();
    }
}

void DorvoImage::UnloadAsset(bool immediately) {
    DorvoDebug::loadLog("UnloadAsset", secrets::address(cache_source));
    if (ToolUtils::isEditor()) return;
    clearDownloadImgRoutine();
    if (const Ref<Texture> shown = getTexture()) {
        // A texture was found, so the raw image is there.
        texture()->setTexture(nullptr);
        // What this loader got from the web is destroyed directly; any other texture goes back
        // through AssetSource.
        if (loader && loader->isHttp() && shown == loader->getTexture())
            shown->destroy();
        else
            AssetSource::release(shown);
    }
    // Taken out of the member first, so that unLoad() doesn't unload it a second time.
    if (const Ref<DorvoLoader> used = std::exchange(loader, nullptr)) {
        used->disposeAndDelCache(immediately);
        unLoad();
    }
}

void DorvoImage::disposeAndDelCache() {
    // Emptied before Dispose(), so that onEnd() finds no loader left to dispose of.
    for (const Ref<DorvoLoader>& one : {std::exchange(loader, nullptr), std::exchange(atlasloader, nullptr)})
        if (one) one->disposeAndDelCache(false);
    Dispose();
}

}  // namespace dorvo
