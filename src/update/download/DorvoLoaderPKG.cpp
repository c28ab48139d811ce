#include "update/download/DorvoLoaderPKG.h"

#include <cmath>
#include <utility>

#include "base/ErrorEnum.h"
#include "base/StringUtils.h"
#include "core/DorvoEventEnum.h"
#include "engine/object/Text.h"
#include "resources/ResTempData.h"
#include "update/download/UpdateManager.h"

namespace dorvo {
namespace {

using Tolvane::UpdateManager;

double wholePercent(std::int64_t done, std::int64_t total) {
    return total > 0 && done > 0 ? std::nearbyint(100.0 * done / total) : 0;
}

}  // namespace

void DorvoLoaderPKG::load(const Ref<ResTempData>& request) {
    if (!request) return;
    keep(request);
    reportedBytes_ = 0;
    UpdateManager::Initialize();
    UpdateManager& downloader = *UpdateManager::instan;
    downloader.RemoteUrl = request->url;
    downloader.LocalPath = request->clientURL;
    downloader.FileName = StringUtils::getNameByURL(request->url);
    downloader.UpdateListener = Ref<DorvoLoaderPKG>(this);
    downloader.Crc = request->crc;
    downloader.Size = request->needLoadBytes;
    downloader.StartDownload();
}

void DorvoLoaderPKG::stop() { UpdateManager::Deinitialize(); }

void DorvoLoaderPKG::pause() {
    if (UpdateManager::instan) UpdateManager::instan->pause();
}

void DorvoLoaderPKG::resume() {
    if (UpdateManager::instan) UpdateManager::instan->resume();
}

void DorvoLoaderPKG::Reset() {
    if (UpdateManager::instan) UpdateManager::instan->StartDownload();
}

bool DorvoLoaderPKG::isDownloading() const { return UpdateManager::instan && UpdateManager::instan->isDownloading(); }

void DorvoLoaderPKG::OnUpdatePatchBreakPointDownload(const std::string&) {
    if (UpdateManager::instan) reportedBytes_ = UpdateManager::instan->startBytes();
}

void DorvoLoaderPKG::OnDownloadProgress(const std::string& patch, std::int64_t curBytes, std::int64_t totalBytes,
                                        std::int64_t speed, std::int64_t sizeDelta) {
    // The downloader names only its last block, and many come between two reports.
    if (reportedBytes_) sizeDelta = curBytes - *std::exchange(reportedBytes_, curBytes);
    const auto share = static_cast<float>(wholePercent(curBytes, totalBytes) / 100);
    const Progress progress{share, curBytes, totalBytes, speed, sizeDelta};
    raise(progressEvent(totalBytes > 0 ? progress : Progress{.speed = speed}, patch, patch));
}

void DorvoLoaderPKG::OnDownloadFinish(const std::string& patch) {
    UpdateManager::Deinitialize();
    raise(completeEvent(patch));
}

void DorvoLoaderPKG::OnDownloadError(std::int32_t code) {
    Ref<DorvoEvent> event = create<DorvoEvent>(DorvoEventEnum::onErrorEvent);
    event->data3 = code;
    raise(event);
}

void DorvoLoaderPKG::OnPatchCrcInvalid(const std::string&) { OnDownloadError(ErrorEnum::error_crc_code); }

void DorvoLoaderPKG::onStartCheckCrc() {
    reportedBytes_ = 0;  // what fails the check is fetched from its beginning
    raise(create<DorvoEvent>(DorvoEventEnum::startCrcCheckEvent));
}

void DorvoLoaderPKG::onCheckCrcProgress(std::int64_t readLen, std::int64_t totalLen) {
    const double percent = wholePercent(readLen, totalLen);
    Ref<DorvoEvent> event = create<DorvoEvent>(DorvoEventEnum::onCheckCrcProgressEvent);
    event->data2 = text::of(percent) + "%";
    event->data3 = static_cast<float>(percent / 100);
    raise(event);
}

void DorvoLoaderPKG::onEnd() {
    if (UpdateManager::instan && UpdateManager::instan->UpdateListener.object() == this) stop();
    PackageLoader::onEnd();
}

void DorvoLoaderPKG::describe(ClassOf<DorvoLoaderPKG>& it) {
    it.extends<PackageLoader>();
    it.constructor();
    it.operation("OnUpdatePatchBreakPointDownload", &DorvoLoaderPKG::OnUpdatePatchBreakPointDownload);
    it.operation("OnDownloadProgress", &DorvoLoaderPKG::OnDownloadProgress);
    it.operation("OnDownloadFinish", &DorvoLoaderPKG::OnDownloadFinish);
    it.operation("OnDownloadError", &DorvoLoaderPKG::OnDownloadError);
    it.operation("OnUpdateStop", &DorvoLoaderPKG::OnUpdateStop);
    it.operation("OnPatchCrcInvalid", &DorvoLoaderPKG::OnPatchCrcInvalid);
    it.operation("onCheckCrcProgress", &DorvoLoaderPKG::onCheckCrcProgress);
}
DORVO_CLASS(DorvoLoaderPKG);

}  // namespace dorvo
