#pragma once
#include "update/download/PackageLoader.h"
#include "update/download/SegmentedDownloader.h"

namespace dorvo {

/// Loads a package with the `SegmentedDownloader`: the request's `urls`, `needLoadBytes` and `crcs` to its `clientURL`.
/// Without `urls` or `crcs` it takes `url` and `crc`.
class DorvoLoaderPKGCURL : public PackageLoader, public Tolvane::SegmentedDownloader::IListener {
public:
    using ErrorType = Tolvane::SegmentedDownloader::ErrorType;
    static void describe(ClassOf<DorvoLoaderPKGCURL>& it);

    /// Makes the one downloader, unless it is there.
    static void Initialize();
    static void Deinitialize();
    static Ref<Tolvane::SegmentedDownloader> downloader;

    /// A request that the downloader refuses is an error event without a type.
    void load(const Ref<ResTempData>& request) override;
    void stop() override;
    void shutDown() override { Deinitialize(); }
    void Reset() override { stop(); }
    bool isDownloading() const override { return downloader && !downloader->isDone(); }
    std::vector<std::string> urls() const;
    void setUrls(const std::vector<std::string>& urls);

    void OnDownloadStart(const std::string& fileName) override;
    void OnDownloadFinish(const std::string& fileName, std::int64_t size) override;
    void OnDownloadError(const std::string& fileName, ErrorType type, std::int64_t code,
                         const std::string& error) override;
    void OnDownloadProgress(const std::string& fileName, float progress, std::int64_t currBytes,
                            std::int64_t totalBytes, std::int64_t speed, std::int64_t sizeDelta) override;

protected:
    void onEnd() override;
};

}  // namespace dorvo
