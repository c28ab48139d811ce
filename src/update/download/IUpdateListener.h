#pragma once
#include <cstdint>
#include <string>

namespace dorvo::Tolvane {

/// Hears how the `UpdateManager` gets on with a patch. It may stop, restart or destroy it in any of these.
class IUpdateListener {
public:
    virtual ~IUpdateListener() = default;

    /// The download goes on behind what an earlier one has left.
    virtual void OnUpdatePatchBreakPointDownload(const std::string& patch) = 0;
    /// The speed in bytes a second, and the length of the last block.
    virtual void OnDownloadProgress(const std::string& patch, std::int64_t curBytes, std::int64_t totalBytes,
                                    std::int64_t speed, std::int64_t sizeDelta) = 0;
    /// The file is in its place, and is the right one.
    virtual void OnDownloadFinish(const std::string& patch) = 0;
    /// A code of `ErrorEnum`. The downloader's `isDownloading` says whether it tries again.
    virtual void OnDownloadError(std::int32_t code) = 0;
    virtual void OnUpdateStop() = 0;
    /// The file came whole and was wrong. It is deleted.
    virtual void OnPatchCrcInvalid(const std::string& patch) = 0;
    virtual void onStartCheckCrc() = 0;
    virtual void onCheckCrcProgress(std::int64_t readLen, std::int64_t totalLen) = 0;
};

}  // namespace dorvo::Tolvane
