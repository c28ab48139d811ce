#pragma once
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "update/download/Mirrors.h"
#include "update/download/SegmentFiles.h"

namespace dorvo::Tolvane {

class PatchDownloadHandler;

/// Downloads one large file from several addresses at once, in segments that each have a checksum. A segment that
/// fails or crawls goes to the next address, again and again until the listener stops it. Started again after any
/// interruption, it fetches only what is missing or wrong.
class SegmentedDownloader : public Component {
public:
    static constexpr std::int64_t SEGMENT_SIZE = SegmentFiles::SEGMENT_SIZE;
    static constexpr std::size_t BUFFER_SIZE = 128 << 10;
    static constexpr std::int32_t LOW_SPEED_COUNT = 5;  ///< slow seconds in a row after which a request is given up

    enum class ErrorType { ContentRangeError, WriteFileError, LowSpeedError, WebRequestError, SegmentCRCError };

    /// It may stop, restart or destroy the downloader in any of these.
    class IListener {
    public:
        virtual ~IListener() = default;
        virtual void OnDownloadStart(const std::string& fileName) = 0;
        virtual void OnDownloadFinish(const std::string& fileName, std::int64_t size) = 0;
        /// The code is the HTTP status of a failed request, else 0. The download goes on, unless it `isDone`: then the
        /// files on the disk couldn't be looked through or joined.
        virtual void OnDownloadError(const std::string& fileName, ErrorType type, std::int64_t code,
                                     const std::string& error) = 0;
        /// The speed in bytes a second, and the bytes since the last report.
        virtual void OnDownloadProgress(const std::string& fileName, float progress, std::int64_t currBytes,
                                        std::int64_t totalBytes, std::int64_t speed, std::int64_t sizeDelta) = 0;
    };

    static void describe(ClassOf<SegmentedDownloader>& it);

    /// In place of a download that still runs. False, and nobody is called, without an address, a listener, a path
    /// whose folder can be made, a request at a time, or one checksum for each segment.
    bool StartDownload(const std::vector<std::string>& urls, const std::vector<std::uint32_t>& crcs,
                       std::int64_t fileSize, const std::string& outputPath, const Ref<IListener>& listener,
                       std::uint32_t concurrencyTaskCount = 10);
    /// What has come stays for the next start.
    void StopDownload();
    /// How much of a file lies on the disk, unchecked.
    static std::int64_t GetDownloadedSize(const std::string& outputPath) { return SegmentFiles::bytesAt(outputPath); }

    float progress() const { return progress_; }
    /// It has finished, was refused, or can't go on. A stop doesn't make it so.
    bool isDone() const { return isDone_; }
    const Ref<IListener>& Listener() const { return listener_; }
    double rateLimit = 0;  ///< without effect: the engine's requests have no limit on their speed

    void onDestroyed() override { StopDownload(); }

private:
    enum class State { Wait, Download, Combine, Finished };
    struct Segment {
        std::size_t index = 0;
        State state = State::Wait;
        std::int64_t currSize = 0;
        std::uint32_t crc = 0;  // of what is there
        std::size_t node = 0;
        Ref<PatchDownloadHandler> request;
        // Since the request's speed was last measured.
        double measuredAt = 0;
        std::int64_t measuredSize = 0;
        std::int32_t slowCount = 0;
    };
    struct Failure {
        ErrorType type;
        std::int64_t code;
        std::string text;
    };
    using Failures = std::vector<Failure>;

    // The whole file.
    static Routine download(Ref<SegmentedDownloader> self, std::uint32_t concurrency);
    void survey(Segment& segment);
    bool reportProgress();
    bool joinReady();
    void end();
    template <class Operation, class... A>
    bool tell(Operation operation, A... arguments);

    // One segment.
    void startNext();
    static Routine fetch(Ref<SegmentedDownloader> self, std::size_t index);
    void ask(Segment& segment);
    bool keepsPace(Segment& segment);
    Failures conclude(Segment& segment);
    Failures failuresOf(const Segment& segment, const PatchDownloadHandler& request);
    Failure writeFailure(const Segment& segment, const std::exception& error);
    void setSize(Segment& segment, std::int64_t size);

    std::string fileName_;
    Ref<IListener> listener_;
    Mirrors mirrors_;
    SegmentFiles files_;
    std::vector<Segment> segments_;
    std::shared_ptr<Bytes> buffer_;  // blocks are written as they are handed out, so all requests share it
    std::int64_t currentSize_ = 0;
    std::int64_t reportedSize_ = 0;
    double reportedAt_ = 0;
    float progress_ = 0;
    bool isDone_ = false;
    std::int32_t stops_ = 0;  // how a routine sees that the listener has ended it
};

}  // namespace dorvo::Tolvane
