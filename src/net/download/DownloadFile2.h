#pragma once
#include "net/download/DownloadWorker.h"

namespace dorvo {

class File;
struct FileAnswer;

/// A worker that downloads one request after another straight to its path, goes on behind what an earlier download has
/// left there, and checks the file against the request's checksum.
///
/// The messages carry: the percentage as a fraction; the text of a ".txt", ".xml" or ".json" file, else an empty text;
/// the error's text, or none where the file failed a check. A file that is only short stays for the next request; one
/// that is wrong is deleted.
class DownloadFile2 : public DownloadWorker {
public:
    static void describe(ClassOf<DownloadFile2>& it);

    /// Ends the download that runs; the next one begins. If it was waiting for bytes, it fails with "Aborted".
    void stop();
    void stopAndClear() { stop(); }
    /// The same, if this is what it downloads.
    void stopload(const std::string& url, const std::string& path);
    /// Ends the download that runs with an error message.
    void retryDown(bool deletesFile);
    /// For its owner to call from time to time: the fifth call in a row that finds no new byte gives the download up.
    void checkTimeout();
    /// A download runs.
    bool startDownBool() const { return current() != nullptr; }

    /// 0 for a missing file.
    static std::int64_t getFileSize(const std::string& path);
    /// A file with one empty line, and its folder, unless it is there.
    static void CreateFile(const std::string& path);
    /// The local time.
    static double getNowSecond();

private:
    void download(DownloadJob& job) override;
    File openTarget(const DownloadJob& job);
    HttpRequest requestFrom(const DownloadJob& job, std::int64_t offset) const;
    std::int64_t receive(DownloadJob& job, File& file);
    std::int64_t readInto(DownloadJob& job, File& file, HttpStream& answer, const FileAnswer& judged);
    void conclude(DownloadJob& job, std::int64_t total);
    void fail(DownloadJob& job, bool deletesFile, const Value& error = {});

    // Of the stall check.
    std::weak_ptr<DownloadJob> watched_;
    std::int64_t count2_ = 0;
    std::int32_t count_same_n_ = 0;
};

}  // namespace dorvo
