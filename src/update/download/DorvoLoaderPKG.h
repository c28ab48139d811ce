#pragma once
#include <optional>

#include "update/download/IUpdateListener.h"
#include "update/download/PackageLoader.h"

namespace dorvo {

/// Loads a package with the `UpdateManager`: the request's `url`, `needLoadBytes` and `crc` to its `clientURL`.
class DorvoLoaderPKG : public PackageLoader, public Tolvane::IUpdateListener {
public:
    static void describe(ClassOf<DorvoLoaderPKG>& it);

    void load(const Ref<ResTempData>& request) override;
    void stop() override;
    void pause() override;
    void resume() override;
    /// Stops and starts again.
    void Reset() override;
    bool isDownloading() const override;

    void OnUpdatePatchBreakPointDownload(const std::string& patch) override;
    void OnDownloadProgress(const std::string& patch, std::int64_t curBytes, std::int64_t totalBytes,
                            std::int64_t speed, std::int64_t sizeDelta) override;
    void OnDownloadFinish(const std::string& patch) override;
    void OnDownloadError(std::int32_t code) override;
    void OnUpdateStop() override {}
    void OnPatchCrcInvalid(const std::string& patch) override;
    void onStartCheckCrc() override;
    void onCheckCrcProgress(std::int64_t readLen, std::int64_t totalLen) override;

protected:
    void onEnd() override;

private:
    std::optional<std::int64_t> reportedBytes_;  // how far the last event said it was; none before a `load`
};

}  // namespace dorvo
