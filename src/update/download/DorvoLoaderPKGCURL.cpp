#include "update/download/DorvoLoaderPKGCURL.h"

#include "base/StringUtils.h"
#include "core/DorvoEventEnum.h"
#include "engine/log/Secrets.h"
#include "engine/object/Text.h"
#include "resources/ResTempData.h"

namespace dorvo {

using Tolvane::SegmentedDownloader;

constinit Ref<SegmentedDownloader> DorvoLoaderPKGCURL::downloader;

void DorvoLoaderPKGCURL::Initialize() {
    if (downloader) return;
    trace("SegmentedDownloader Initialize");
    Ref<SceneObject> carrier = SceneObject::make("SegmentedDownloader");
    carrier->keepAcrossScenes();
    downloader = carrier->add<SegmentedDownloader>();
    atEnd([] { downloader = nullptr; });
}

void DorvoLoaderPKGCURL::Deinitialize() {
    Ref<SegmentedDownloader> ending = std::exchange(downloader, nullptr);
    if (!ending) return;
    ending->StopDownload();  // now: the next one may write the same files within this frame
    ending->sceneObject().destroy();
}

void DorvoLoaderPKGCURL::load(const Ref<ResTempData>& request) {
    if (!request) return;
    Initialize();
    keep(request);
    for (std::string& url : request->urls) url = StringUtils::remove2Line(url);
    if (request->urls.empty()) request->urls = {request->url};
    if (std::optional<std::int64_t> crc = text::to<std::int64_t>(request->crc); crc && request->crcs.empty())
        request->crcs = {static_cast<std::uint32_t>(*crc)};
    if (downloader->StartDownload(request->urls, request->crcs, request->needLoadBytes, request->clientURL,
                                  Ref<DorvoLoaderPKGCURL>(this)))
        return;
    LogWarning("Download task refused", secrets::address(request->url), request->needLoadBytes, request->crcs.size());
    raise(create<DorvoEvent>(DorvoEventEnum::onErrorEvent, Value(), std::int64_t(0)));
}

void DorvoLoaderPKGCURL::stop() {
    if (downloader) downloader->StopDownload();
}

std::vector<std::string> DorvoLoaderPKGCURL::urls() const {
    return resData() ? resData()->urls : std::vector<std::string>();
}

void DorvoLoaderPKGCURL::setUrls(const std::vector<std::string>& urls) {
    if (resData()) resData()->urls = urls;
}

void DorvoLoaderPKGCURL::OnDownloadStart(const std::string& fileName) {
    trace("Download task started, fileName: " + secrets::address(fileName));
}

void DorvoLoaderPKGCURL::OnDownloadFinish(const std::string& fileName, std::int64_t size) {
    trace("Download task finished, fileName: " + secrets::address(fileName));
    Ref<DorvoEvent> complete = completeEvent(url()),
                    sized = create<DorvoEvent>(DorvoEventEnum::OnDownloadCompleteEvent);
    complete->data5 = fileName;
    sized->data5 = size;
    raise(complete);
    raise(sized);
}

void DorvoLoaderPKGCURL::OnDownloadError(const std::string& fileName, ErrorType type, std::int64_t code,
                                         const std::string& error) {
    static constexpr const char* names[] = {"ContentRangeError", "WriteFileError", "LowSpeedError", "WebRequestError",
                                            "SegmentCRCError"};
    const auto number = static_cast<std::int32_t>(type);
    LogError("Download fileName error, fileName: " + secrets::address(fileName) + " cErrorType: " + names[number] +
             " http code: " + std::to_string(code) + " error:" + error);
    Ref<DorvoEvent> event = create<DorvoEvent>(DorvoEventEnum::onErrorEvent, Value(), code);
    event->data3 = number;
    raise(event);
}

void DorvoLoaderPKGCURL::OnDownloadProgress(const std::string& fileName, float progress, std::int64_t currBytes,
                                            std::int64_t totalBytes, std::int64_t speed, std::int64_t sizeDelta) {
    if (currBytes <= 0 || totalBytes <= 0) return raise(progressEvent({.speed = speed}, url(), fileName));
    Ref<DorvoEvent> event = progressEvent({progress, currBytes, totalBytes, speed, sizeDelta}, url(), fileName);
    if (event && speed > 0) event->data6 = (totalBytes - currBytes) / speed;
    raise(event);
}

void DorvoLoaderPKGCURL::onEnd() {
    if (downloader && downloader->Listener().object() == this) shutDown();
    PackageLoader::onEnd();
}

void DorvoLoaderPKGCURL::describe(ClassOf<DorvoLoaderPKGCURL>& it) {
    it.extends<PackageLoader>();
    it.property("urls", &DorvoLoaderPKGCURL::urls, &DorvoLoaderPKGCURL::setUrls);
}
DORVO_CLASS(DorvoLoaderPKGCURL);

}  // namespace dorvo
