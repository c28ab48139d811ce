#pragma once
#include "net/download/DownloadWorker.h"

namespace dorvo {

/// A worker for one download; then it ends by itself. A file is written as "PATH.tmp" and takes the place of what lies
/// at its path only when it is whole. Without a path the download goes into memory. The checksum isn't looked at.
///
/// The messages carry: the whole percentage; the bytes of a download into memory, the text of a ".txt", ".xml" or
/// ".json" file, else an empty text; the error's text.
class DownloadFile : public DownloadWorker {
public:
    static void describe(ClassOf<DownloadFile>& it);

    /// One that comes while another runs takes its place.
    void push(DownloadRequest request) override;
    /// Ends it, if this is what it was asked for. No message follows, even if one already waits.
    void stopload(const std::string& url, const std::string& path);
    void unload() { killThread(); }
    /// It leaves the pool too.
    void killThread() override;

    /// It has a request, and wasn't killed.
    bool startDownBool() const { return hasBegun_; }
    /// From 0 to 100.
    std::int32_t progress() const { return progress_; }
    /// What was downloaded into memory, as a text.
    std::string getContStr() const;
    /// An empty file with its folder, unless it is there.
    static void CreateFile(const std::string& path);

private:
    void download(DownloadJob& job) override;
    HttpStream& open(DownloadJob& job);
    Value intoMemory(DownloadJob& job);
    Value intoFile(DownloadJob& job);
    void advance(DownloadJob& job, double share);

    bool hasBegun_ = false;
    std::atomic<std::int32_t> progress_ = 0;
    mutable std::mutex contentLock_;
    Value content_;
};

}  // namespace dorvo
