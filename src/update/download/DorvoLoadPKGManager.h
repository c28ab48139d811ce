#pragma once
#include "core/DorvoDyComponent.h"

namespace dorvo {

class DorvoLoaderPKG;
class DorvoLoaderPKGCURL;
class PackageLoader;

/// Downloads a package, in one piece or in segments, and tells how it goes by the same events either way. Sizes are in
/// KiB.
///
/// "onProgressEvent": `data` the speed, `data2` "done/total" as a text, `data3` the share, `data4` the package,
///     `data5` the total, `data6` seconds left (segments, once there is a speed), `data7` done, `data8` what has come
///     since the last such event, `data9` the file's name.
/// "startCrcCheckEvent", then "onCheckCrcProgressEvent" (one piece): `data2` a text like "42%", `data3` the share.
/// "onCompleteEvent": `data3` 0, `data4` the package. With segments `data5` is the file's name, and
///     "OnDownloadCompleteEvent" follows with its bytes in `data5`.
/// "onErrorEvent": `data3` a code of `ErrorEnum`; with segments the downloader's type of error, and `data2` the HTTP
///     status. While it `isDownloading`, it tries again by itself.
///
/// Each kind has one downloader for all fronts: a `load` takes it over.
class DorvoLoadPKGManager : public DorvoDyComponent {
public:
    static void describe(ClassOf<DorvoLoadPKGManager>& it);
    explicit DorvoLoadPKGManager(bool inSegments = userCURL) : newUseCurl_(inSegments) {}

    void load(const Ref<ResTempData>& request);
    /// What has come stays for the next `load`.
    void stop();
    /// The same, and its listeners go.
    void shutDown();
    // Only downloads in one piece pause.
    void pause();
    void resume();
    /// One piece: starts again. Segments: stops.
    void Reset();
    bool isDownloading();
    /// Errors are told by events only.
    std::string getError() const { return ""; }
    /// Of the request; empty without one.
    std::string url() const;

    static inline bool userCURL = false;  ///< fronts that aren't told otherwise download in segments
    // The one of its kind is made when it is first needed.
    Ref<DorvoLoaderPKG> pkgLoader;
    Ref<DorvoLoaderPKGCURL> pkgCURL;

protected:
    void onEnd() override;

private:
    PackageLoader& loader();

    bool newUseCurl_;
};

}  // namespace dorvo
