/*
 * Opens a package or downloads a file in the background and reports the end by an event. The three
 * load methods pass through `begin`, which refuses, answers from the last result or sets up the
 * new load; a task then calls `onOpened` or `onDownloaded`, and both finish in `end`. Release runs
 * beside this: `laterDispose` starts a countdown, `relive` cancels it, and `Dispose` marks the
 * loader dead. A dead loader that is still at work waits for its load to end before it is
 * released.
 */
#include "resources/loading/BundleGroupLoader.h"

#include "core/DorvoEventEnum.h"
#include "engine/assets/AssetPackage.h"
#include "engine/files/Files.h"
#include "engine/log/Secrets.h"
#include "engine/net/WebRequest.h"
#include "resources/DorvoLoader.h"
#include "resources/EngObjectEnum.h"
#include "resources/ResManager.h"
#include "resources/loading/BundleGroupLoaderTask.h"
#include "resources/loading/Decoding.h"
#include "resources/loading/startAfter.h"
#include "services/DorvoLuaUtil.h"
#include "update/UpdateVerFile.h"

namespace dorvo {

bool BundleGroupLoader::checkFlag2(const Ref<ResTempData>& request) {
    // Without a request the flag alone decides. Sounds and texts are refused even when it is on,
    // so their entries are opened from bytes.
    if (!flag2 || !request) return flag2;
    return request->type != EngObjectEnum::AudioClip_t && request->type != EngObjectEnum::TextAsset_t;
}

Ref<AssetPackage> BundleGroupLoader::bundle() const {
    return bundleCreateRequest_ ? bundleCreateRequest_->package() : nullptr;
}

// Its loads -----------------------------------------------------------------------------------------------------------

/// False when there is nothing to start: it is at work, or has answered with what it had.
bool BundleGroupLoader::begin(std::int32_t type, const std::string& url, const std::string& clientPath) {
    if (isLoading_) {
        if (type == fromWeb) trace("LoadFromWWW22", secrets::address(url));
        return false;
    }
    const bool isSame = isComplete_ && error_.empty() && url == newURL_ && clientPath == clientURL_;
    // An earlier success alone isn't enough. The file may have gone or the checksum changed since,
    // and with `flag1` off an opening can end without error and without a package.
    if (isSame && (type == fromWeb ? hasWantedFile() : bundle() != nullptr)) {
        if (type == fromWeb) trace("LoadFromWWW11", secrets::address(url));
        dispatchEnd();
        return false;
    }
    loadType = type;
    newURL_ = url;
    clientURL_ = clientPath;
    bundleCreateRequest_ = nullptr;
    isComplete_ = false;
    isLoading_ = true;
    return true;
}

bool BundleGroupLoader::hasWantedFile() const {
    // The checksum is compared with the one the last download was checked against, not worked out
    // from the file again. If that was "a" and the request now says "b", the file is downloaded
    // anew.
    return Files::isFile(clientURL_) && (!resData() || resData()->crc.empty() || resData()->crc == checkedCrc_);
}

void BundleGroupLoader::LoadFromFileAsync(const std::string& path) {
    if (!begin(fromFile, path, "")) return;
    DorvoDebug::loadLog(">>>_load ab2,", path);
    bundleCreateRequest_ = AssetPackage::openLater(path);
    loadTask_ = startAfter(bundleCreateRequest_, {this, &BundleGroupLoader::onOpened});
}

void BundleGroupLoader::LoadFromMemoryAsync(const std::string& path, const Ref<UpdateVerFile>& entry) {
    UpdateVerFile& file = *entry;
    if (!begin(fromEntry, path, "")) return;
    // The first way opens the larger file at the entry's start; the second hands over the bytes
    // that `decoding::bytesOf` gives for the entry.
    if (checkFlag2(resData())) {
        pkgPath = file.updateFile;
        DorvoDebug::loadLog(">>>pkg _load ab1,", path, pkgPath, file.start);
        bundleCreateRequest_ = AssetPackage::openLater(pkgPath, file.start);
    } else {
        pkgPath = file.fullPath;
        bundleCreateRequest_ = AssetPackage::openLater(decoding::bytesOf(file));
    }
    loadTask_ = startAfter(bundleCreateRequest_, {this, &BundleGroupLoader::onOpened});
}

void BundleGroupLoader::LoadFromWWW(const std::string& url, const std::string& clientPath, bool compress) {
    if (url.empty() || clientPath.empty()) return LogWarning("www down empy,", secrets::address(url), clientPath);
    if (!begin(fromWeb, url, clientPath)) return;
    DorvoDebug::loadLog(">>>_load ab3,", secrets::address(url), clientPath);
    isCompress_ = compress;
    try {
        // The request is stored before it is sent, so that `end` can dispose of it when sending
        // throws.
        request_ = WebRequest::get(url);
        request_->setTimeout(DorvoLoader::loadTimeout);
        request_->send();
    } catch (const std::exception& error) {
        return end(error.what());
    }
    loadTask_ = startAfter(request_, {this, &BundleGroupLoader::onDownloaded});
}

// With `flag1` off, a package that didn't open still ends as a success, and the listener gets a
// request without a package.
void BundleGroupLoader::onOpened() { end(bundle() || !flag1 ? "" : "the package can't be opened"); }

void BundleGroupLoader::onDownloaded() {
    try {
        // Set before the check, so it stays set when the check fails; `begin` relies on it only
        // when `error_` is empty.
        checkedCrc_ = resData() ? resData()->crc : "";
        decoding::checkAnswer(*request_, checkedCrc_);
        Bytes scrambled = isCompress_ ? request_->bytes() : Bytes();
        Files::write(clientURL_, scrambled.empty() ? request_->bytes() : DorvoLuaUtil::compressBytes(scrambled));
    } catch (const std::exception& error) {
        LogWarning(error.what(), secrets::address(newURL_));
        return end(error.what());
    }
    end("");
}

void BundleGroupLoader::end(const std::string& error) {
    // This comes first, because `unload` writes its own error while `isLoading_` is set, and the
    // real result must replace it. It also clears `isLoading_`, so a listener can start the next
    // load from the event.
    unload();
    error_ = error;
    // A dead loader keeps a success to itself, but a failed download is still reported.
    if (!isDead_ || (loadType == fromWeb && !error.empty())) dispatchEnd();
    if (isDead_) release();
}

void BundleGroupLoader::dispatchEnd() {
    const bool hasFailed = !error_.empty();
    if (hasFailed) DorvoDebug::loadLog("bundleGroupLoader error", secrets::address(newURL_));
    // For a download the request is null, as `begin` has cleared it.
    Ref<DorvoEvent> event = hasFailed ? create<DorvoEvent>(DorvoEventEnum::onErrorEvent)
                                      : create<DorvoEvent>(DorvoEventEnum::onCompleteEvent, bundleCreateRequest_);
    event->data2 = newURL_;
    event->data3 = clientURL_;
    dispatchEvent(event);
}

void BundleGroupLoader::unload() {
    if (Ref<Task> task = std::exchange(loadTask_, nullptr); task && task->Running()) task->Stop();
    if (Ref<WebRequest> request = std::exchange(request_, nullptr)) request->dispose();
    // A load stopped in the middle must not pass for a success, or `begin` could answer the next
    // call with it.
    if (std::exchange(isLoading_, false)) error_ = "it was stopped";
    isComplete_ = true;
}

std::string BundleGroupLoader::log() const {
    return secrets::address(newURL_) + "/" + Value(isComplete_).toText() + "/" + Value(isDead_).toText();
}

// Its release ---------------------------------------------------------------------------------------------------------

void BundleGroupLoader::relive() {
    isDead_ = false;
    // -1 means that no countdown runs, so only a loader that was counting is taken off the
    // registry's list.
    if (std::exchange(dispose_n, -1) != -1) ResManager::removeResAssets(this);
    if (!newURL_.empty()) DorvoDebug::loadLog("relive bundle", secrets::address(newURL_));
}

bool BundleGroupLoader::laterDispose(const std::string&) {
    dispose_n = 0;
    dispose_total = drawCountdown();
    ResManager::addResAssets(this);
    return true;
}

void BundleGroupLoader::checkAdd(std::int32_t) {
    if (dispose_n != -1) ++dispose_n;
}

bool BundleGroupLoader::checkDispose(std::int32_t) {
    // With a total of 10 and one call of each counter per round, the count is 10 after the fifth
    // round, which is not enough, and the sixth disposes of it.
    if (dispose_n == -1 || ++dispose_n <= dispose_total) return false;
    Dispose("", false);
    return true;
}

bool BundleGroupLoader::Dispose(const std::string&, bool removeFromList) {
    isDead_ = true;
    dispose_n = -1;
    if (removeFromList) ResManager::removeResAssets(this);
    // A running load is left to finish; `end` sees `isDead_` and releases then.
    if (!isLoading_) release();
    return false;
}

void BundleGroupLoader::release() {
    if (Ref<AssetPackage> package = bundle()) package->unload(true);
    DorvoDebug::loadLog(loadType == fromWeb ? "unload  www " : "unload bundle", secrets::address(newURL_));
    bundleCreateRequest_ = nullptr;
    // The key is made from the request, so this has to come before the request is dropped.
    BundleGroupLoaderTask::unlist(*this);
    setResData(nullptr);
}

void BundleGroupLoader::describe(ClassOf<BundleGroupLoader>& it) {
    it.extends<DorvoDyBehaviour>();
    it.constructor();
    it.function("checkFlag2", &BundleGroupLoader::checkFlag2);
    it.operation("log", &BundleGroupLoader::log);
    it.operation("LoadFromFileAsync", &BundleGroupLoader::LoadFromFileAsync);
    it.operation("LoadFromMemoryAsync", &BundleGroupLoader::LoadFromMemoryAsync);
    it.operation("LoadFromWWW", &BundleGroupLoader::LoadFromWWW);
    it.operation("unload", &BundleGroupLoader::unload);
    it.operation("relive", &BundleGroupLoader::relive);
    it.operation("laterDispose", &BundleGroupLoader::laterDispose);
    it.operation("checkDispose", &BundleGroupLoader::checkDispose);
    it.operation("disposeNow", &BundleGroupLoader::disposeNow);
    it.operation("clearResRef", &BundleGroupLoader::clearResRef);
    it.operation("checkAdd", &BundleGroupLoader::checkAdd);
    it.operation("Dispose", +[](BundleGroupLoader& self) { self.Dispose(); });
    it.operation(
        "Dispose", +[](BundleGroupLoader& self, std::string scene, bool removeFromList) {
            return self.Dispose(scene, removeFromList);
        });
    it.property("pkgPath", &BundleGroupLoader::pkgPath);
    it.property("loadType", &BundleGroupLoader::loadType);
    it.property("dispose_total", &BundleGroupLoader::dispose_total);
    it.property("bundle", &BundleGroupLoader::bundle);
    it.variable("flag1", &BundleGroupLoader::flag1);
    it.variable("flag2", &BundleGroupLoader::flag2);
    it.holds(&BundleGroupLoader::loadTask_, &BundleGroupLoader::bundleCreateRequest_, &BundleGroupLoader::request_);
}
DORVO_CLASS(BundleGroupLoader);

}  // namespace dorvo
