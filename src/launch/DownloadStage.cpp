/*
 * Gives a launch stage its package downloader and its access to the loading screen. At most one
 * downloader is held: renewDownloader ends the old one before it makes and wires the next. The
 * package's path is shared through Services::clientUpdatePackURL, which packageRequest writes and
 * hasPackageCome reads. The screen is asked for anew at each use, because there may be none.
 */
#include "launch/DownloadStage.h"

#include "config/Services.h"
#include "core/DorvoEventEnum.h"
#include "engine/files/Files.h"
#include "launch/Loading.h"
#include "launch/UILoading.h"
#include "resources/ResTempData.h"
#include "ui/DorvoUITools.h"
#include "update/download/DorvoLoadPKGManager.h"

namespace dorvo {

DownloadStage::DownloadStage(const char* sign) : LaunchStage(sign) {}
DownloadStage::~DownloadStage() = default;

void DownloadStage::renewDownloader(bool inSegments) {
    stopDownloader();
    loaderPKG = create<DorvoLoadPKGManager>(inSegments);
    using Handler = void (DownloadStage::*)(DorvoEvent&);
    const std::pair<const char*, Handler> ends[] = {{DorvoEventEnum::onCompleteEvent, &DownloadStage::qonAllComplete},
                                                    {DorvoEventEnum::onErrorEvent, &DownloadStage::qonLoadError2}};
    // The two events that end a download are wrapped in attempting; the notices below are bound
    // directly.
    for (auto [event, handler] : ends)
        loaderPKG->addEventListener(event, attempting(DorvoEvent::EventCallback(this, handler)));
    const std::pair<const char*, Handler> notices[] = {
        {DorvoEventEnum::onProgressEvent, &DownloadStage::qonLoaderProgress},
        {DorvoEventEnum::onCheckCrcProgressEvent, &DownloadStage::qonCrcLoaderProgress},
        {DorvoEventEnum::startCrcCheckEvent, &DownloadStage::onStartCheckCrc},
        {DorvoEventEnum::OnDownloadCompleteEvent, &DownloadStage::qonDownloadComplete}};
    for (auto [event, handler] : notices) loaderPKG->addEventListener(event, DorvoEvent::EventCallback(this, handler));
}

void DownloadStage::stopDownloader() {
    // The field is emptied first, so a call that comes back here during shutDown finds nothing to
    // end twice. The local reference keeps the downloader until Dispose has returned.
    Ref<DorvoLoadPKGManager> ending = std::exchange(loaderPKG, nullptr);
    if (!ending) return;
    ending->shutDown();
    ending->Dispose();
}

Ref<ResTempData> DownloadStage::packageRequest(const std::string& path) const {
    Ref<ResTempData> request = DorvoUITools::createDeleteData();
    request->url = currdownloadCacheURL;
    // One assignment sets both paths, so a later request also changes which file hasPackageCome
    // looks at.
    request->clientURL = Services::clientUpdatePackURL = path;
    request->checkURLBool = false;
    return request;
}

// Five bytes are the least that counts as a package.
bool DownloadStage::hasPackageCome() { return Files::size(Services::clientUpdatePackURL) > 4; }

void DownloadStage::showLineButton(bool show) {
    if (Ref<UILoading> screen = UILoading::shown()) screen->showLineButton(show);
}

bool DownloadStage::isLineButtonShown() {
    Ref<UILoading> screen = UILoading::shown();
    return screen && screen->isLineButtonShown();
}

void DownloadStage::takeNextLine() {
    Loading1::forceChangeDomain();
    // The screen needs no check of its own here, since the button counts as shown only when there
    // is a screen.
    if (isLineButtonShown()) UILoading::shown()->RefreshXianLuPanel();
}

void DownloadStage::showShare(float share) {
    // The bar is set even without a screen; only the picture needs one.
    Loading::setBarValue(share, false);
    if (Ref<UILoading> screen = UILoading::shown()) screen->showPicRound();
}

void DownloadStage::describe(ClassOf<DownloadStage>& it) {
    it.extends<LaunchStage>();
    it.holds(&DownloadStage::loaderPKG);
}
DORVO_CLASS(DownloadStage);

}  // namespace dorvo
