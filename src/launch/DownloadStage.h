#pragma once
#include "launch/LaunchStage.h"

namespace dorvo {

class DorvoLoadPKGManager;

/// A stage that downloads packages, one at a time, while the player may choose another line.
class DownloadStage : public LaunchStage {
public:
    static void describe(ClassOf<DownloadStage>& it);
    ~DownloadStage() override;

    /// Of the package that is being fetched, or was last.
    const std::string& url() const { return currdownloadCacheURL; }

protected:
    explicit DownloadStage(const char* sign);

    // What the download tells; `DorvoLoadPKGManager` says what each event carries.
    virtual void qonLoaderProgress(DorvoEvent& event) = 0;
    virtual void qonAllComplete(DorvoEvent& event) = 0;
    virtual void qonLoadError2(DorvoEvent& event) = 0;
    virtual void qonCrcLoaderProgress(DorvoEvent& event) = 0;
    virtual void onStartCheckCrc(DorvoEvent& event) = 0;
    virtual void qonDownloadComplete(DorvoEvent& event) = 0;

    /// Stops the download that runs, even from inside its own event, and makes ready for the next.
    void renewDownloader(bool inSegments);
    void stopDownloader();
    /// For `currdownloadCacheURL` into a file, which `Services::clientUpdatePackURL` names from now on.
    Ref<ResTempData> packageRequest(const std::string& path) const;
    /// What has come is large enough to be a package.
    static bool hasPackageCome();

    static void showLineButton(bool show);
    static bool isLineButtonShown();
    /// After a failure: the next line, which the line panel shows too.
    static void takeNextLine();
    /// How far it is, in front of the changing pictures.
    static void showShare(float share);

    Ref<DorvoLoadPKGManager> loaderPKG;
    std::string currdownloadCacheURL, currdownloadName;
    std::int32_t confirmWin_n5 = closed;  // the download has failed and can be repeated
    std::int32_t confirmWin_n6 = closed;  // it can't go on
};

}  // namespace dorvo
