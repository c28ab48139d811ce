/*
 * Downloads a file in segments, several at a time and from several addresses, and goes on from
 * what the disk already holds. StartDownload() starts the download() routine, which surveys the
 * files and starts a number of fetch() routines. Each of those takes one segment from Wait through
 * Download to Combine, retrying on the next address, and then starts its successor. Meanwhile
 * download() reports progress and joins ready segments in order, which makes them Finished. The
 * listener may stop or restart the download in any call, so a routine must leave its segments
 * alone once tell() answers false.
 */
#include "update/download/SegmentedDownloader.h"

#include <algorithm>

#include "engine/data/Checksum.h"
#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/log/Secrets.h"
#include "engine/time/Clock.h"
#include "update/download/FileFlush.h"
#include "update/download/PatchDownloadHandler.h"
#include "update/download/WebRequestUtil.h"

namespace dorvo::Tolvane {
namespace {

// Turns a failure into a logged false, so StartDownload() can refuse the download without
// throwing.
bool makeFolderOf(const std::string& path) {
    try {
        Files::createFolder(Files::above(path));
        return true;
    } catch (const FileError& error) {
        log::warning(std::string("[SegmentedDownloader] ") + error.what());
        return false;
    }
}

std::string placeText(const std::string& url, std::size_t segment) {
    return "url:" + secrets::address(url) + "\nsegment:" + std::to_string(segment);
}

}  // namespace

/// Calls the listener. False when that has stopped this download, and maybe started another.
template <class Operation, class... A>
bool SegmentedDownloader::tell(Operation operation, A... arguments) {
    // Stops are counted because a listener may stop and start again within one call, after which a
    // flag would look unchanged. The local reference holds the listener through the call, and the
    // name is passed as a copy, since a restart overwrites both members.
    const std::int32_t before = stops_;
    if (Ref<IListener> listener = listener_) (listener.get()->*operation)(std::string(fileName_), arguments...);
    return stops_ == before && !isDying();
}

// The whole file ------------------------------------------------------------------------------------------------------

bool SegmentedDownloader::StartDownload(const std::vector<std::string>& urls, const std::vector<std::uint32_t>& crcs,
                                        std::int64_t fileSize, const std::string& outputPath,
                                        const Ref<IListener>& listener, std::uint32_t concurrencyTaskCount) {
    // Even a call that is refused below ends the running download.
    StopDownload();
    // There must be one checksum for each segment: 20 MiB need three, an empty file none. The
    // folder is tested last, so it is created only when all other arguments are good.
    isDone_ = urls.empty() || fileSize < 0 || crcs.size() != SegmentFiles::countFor(fileSize) || !listener ||
              outputPath.empty() || concurrencyTaskCount == 0 || !makeFolderOf(outputPath);
    if (isDone_) return false;

    // Without a slash, rfind gives npos, and adding 1 wraps to 0: the whole address becomes the
    // name.
    fileName_ = urls[0].substr(urls[0].rfind('/') + 1);
    listener_ = listener;
    mirrors_ = Mirrors(urls);
    files_ = SegmentFiles(outputPath, fileSize, crcs);
    // From here on the list must keep its length, because routines hold references to its elements
    // across frames.
    for (std::size_t index = 0; index < crcs.size(); ++index) segments_.push_back({index});
    buffer_ = std::make_shared<Bytes>(BUFFER_SIZE);
    currentSize_ = 0;
    progress_ = 0;
    start(download(this, concurrencyTaskCount));
    return true;
}

void SegmentedDownloader::StopDownload() {
    // This is the change that tell() looks for.
    ++stops_;
    // Comes before the list is emptied, as a fetch() that ran on would use a segment that is gone.
    stopRoutines();
    for (const Segment& segment : std::exchange(segments_, {}))
        if (segment.request) segment.request->dispose();
    buffer_ = nullptr;
}

void SegmentedDownloader::end() {
    StopDownload();
    isDone_ = true;
}

// The routine's own reference, copied into its frame, keeps the downloader alive while it runs.
Routine SegmentedDownloader::download(Ref<SegmentedDownloader> self, std::uint32_t concurrency) {
    try {
        self->files_.beginSurvey();
        bool isWhole = true;
        for (Segment& segment : self->segments_) {
            self->survey(segment);
            // A segment that is complete but not joined still counts as missing here, so the loop
            // below runs to join it.
            isWhole = isWhole && segment.state == State::Finished;
            if (segment.currSize > 0) co_await nextFrame();  // one segment's checksum is enough for a frame
        }
        // Has to come before the first join: otherwise segments would be written into a file that
        // already bears the finished name.
        if (!isWhole) self->files_.reopen();
        if (!self->tell(&IListener::OnDownloadStart)) co_return;

        // Progress is counted from here, so bytes left by earlier starts don't appear as newly
        // loaded.
        self->reportedSize_ = self->currentSize_;
        self->reportedAt_ = Clock::realTime();
        // Each fetch() starts another when its segment is done, so this first batch sets how many
        // run at once.
        for (std::size_t i = 0; i < concurrency && i < self->segments_.size(); ++i) self->startNext();
        while (!isWhole) {
            co_await nextFrame();
            if (!self->reportProgress()) co_return;
            isWhole = self->joinReady();
        }
        // Flushed before finish() gives the file its final name, so that the name doesn't come
        // ahead of the bytes.
        Ref<FileFlush> flush = create<FileFlush>(self->files_.joinedPath());
        while (!flush->isDone()) co_await nextFrame();
        flush->requireSuccess();
        self->files_.finish();
    } catch (const FileError& error) {
        // Ended before the listener hears of it: it may start a new download in that call, which a
        // later end() would stop.
        self->end();
        self->tell(&IListener::OnDownloadError, ErrorType::WriteFileError, 0,
                   std::string("[SegmentedDownloader] Exception:") + error.what());
        co_return;
    }
    self->end();
    self->progress_ = 1;
    self->tell(&IListener::OnDownloadFinish, self->files_.fileSize());
}

// Asks for the joined bytes first, so a segment that lies in both places isn't joined twice. One
// that is neither joined nor complete stays in Wait and counts with the length of its work file;
// ask() computes the checksum of that part later.
void SegmentedDownloader::survey(Segment& segment) {
    if (files_.isJoined(segment.index))
        segment.state = State::Finished;
    else if (files_.isComplete(segment.index))
        segment.state = State::Combine;
    setSize(segment, segment.state == State::Wait ? files_.bytesOf(segment.index) : files_.sizeOf(segment.index));
}

void SegmentedDownloader::setSize(Segment& segment, std::int64_t size) {
    // Keeps currentSize_ equal to the sum over all segments. When a segment of 8 MiB turns out
    // wrong and goes back to 0, the total falls by 8 MiB.
    currentSize_ += size - std::exchange(segment.currSize, size);
}

/// False when the listener has ended the download.
bool SegmentedDownloader::reportProgress() {
    // The size isn't zero here: an empty file has no segments, so it is whole from the start and
    // download() skips its loop.
    progress_ = static_cast<float>(static_cast<double>(currentSize_) / files_.fileSize());
    const double passed = Clock::realTime() - reportedAt_;
    // Reports wait for the interval, except when all bytes are there: then the listener hears of
    // the full size without delay.
    if (currentSize_ < files_.fileSize() && passed < SpeedMeter::interval) return true;
    reportedAt_ = Clock::realTime();
    // A rejected segment can make the total shrink between two reports; the listener then gets a
    // delta of 0, not a negative one.
    const std::int64_t delta = currentSize_ - std::exchange(reportedSize_, currentSize_);
    return tell(&IListener::OnDownloadProgress, progress_, currentSize_, files_.fileSize(), mirrors_.sample(passed),
                std::max<std::int64_t>(delta, 0));
}

/// In their order. True when all are joined.
bool SegmentedDownloader::joinReady() {
    for (Segment& segment : segments_) {
        // Stops at the first segment that isn't ready. With 0 finished, 1 loading and 2 complete,
        // segment 2 waits in its own file until 1 is joined.
        if (segment.state < State::Combine) return false;
        if (segment.state == State::Combine) files_.join(segment.index);
        segment.state = State::Finished;
    }
    return true;
}

// One segment ---------------------------------------------------------------------------------------------------------

void SegmentedDownloader::startNext() {
    auto next = std::ranges::find(segments_, State::Wait, &Segment::state);
    if (next == segments_.end()) return;
    // Marked before its routine starts, so the next call can't pick the same segment.
    next->state = State::Download;
    start(fetch(this, next->index));
}

Routine SegmentedDownloader::fetch(Ref<SegmentedDownloader> self, std::size_t index) {
    co_await nextFrame();
    Segment& segment = self->segments_[index];
    // The first node is chosen by speed, each later one simply follows in the list: of three, node
    // 2 is followed by node 0. The rounds have no limit; they end when the segment is accepted or
    // the download is stopped.
    for (segment.node = self->mirrors_.choose(index);; segment.node = self->mirrors_.after(segment.node)) {
        Failures failures;
        try {
            self->ask(segment);
            while (segment.request && !segment.request->isDone() && self->keepsPace(segment)) co_await nextFrame();
            failures = self->conclude(segment);
        } catch (const FileError& error) {
            failures.push_back(self->writeFailure(segment, error));
        }
        // Only conclude() moves the state on, after a right checksum. Any other outcome, a slow
        // request included, leads to another round.
        if (segment.state != State::Download) break;
        // Told only now, when the request is already disposed of. If the listener stops the
        // download, the segment no longer exists, so the routine returns without touching it or
        // starting another.
        for (const Failure& failure : failures)
            if (!self->tell(&IListener::OnDownloadError, failure.type, failure.code, failure.text)) co_return;
        Wait pause = seconds(WebRequestUtil::pauseAfterFailure);
        co_await pause;
    }
    // Takes over this routine's place, so the number that run at once holds until no segment
    // waits.
    self->startNext();
}

/// For what the work file lacks, if anything.
void SegmentedDownloader::ask(Segment& segment) {
    const std::string path = files_.workPathOf(segment.index);
    // The disk is asked again in each round, because a failed write may have left a length other
    // than the one counted.
    setSize(segment, files_.bytesOf(segment.index));
    File file(path, File::Mode::update);
    // Computed from the file itself, as the blocks to come only continue this value.
    segment.crc = checksum::crc32(file, segment.currSize);
    const std::int64_t start = files_.startOf(segment.index), size = files_.sizeOf(segment.index);
    // A whole work file needs no request. fetch() then finds none to wait for, and conclude() goes
    // straight to the checksum.
    if (segment.currSize == size) return;

    // The last byte is included. For segment 2 of a 20 MiB file with 1 MiB on the disk, the start
    // is 16 MiB, so the range runs from 17 MiB to 20 MiB less one byte.
    const WantedBytes wanted{
        .first = start + segment.currSize, .fileSize = files_.fileSize(), .last = start + size - 1};
    auto count = [self = Ref<SegmentedDownloader>(this), index = segment.index](std::string_view block) {
        Segment& growing = self->segments_[index];
        // Runs after the block is in the file, so checksum and size both describe what the disk
        // holds, and the finished segment needn't be read again.
        growing.crc = checksum::crc32(block, growing.crc);
        self->setSize(growing, growing.currSize + std::ssize(block));
        self->mirrors_[growing.node].tracker.add(std::ssize(block));
    };
    segment.request = create<PatchDownloadHandler>(buffer_, wanted, count);
    segment.request->send(mirrors_[segment.node].url, path);
    // Counted even when send() has failed, because conclude() takes one off for every request it
    // finds.
    ++mirrors_[segment.node].requests;
    // The pace is measured afresh for each request; bytes from an earlier one would make it look
    // faster than it is.
    segment.measuredAt = Clock::realTime();
    segment.measuredSize = segment.currSize;
    segment.slowCount = 0;
}

// Measures about once a second and gives a request up only after LOW_SPEED_COUNT slow measurements
// in a row; one good one sets the count back to 0. For example, 30720 bytes in 1.5 seconds make
// 20480 a second, which is above the fixed limit of 10240 but may still be too slow beside another
// node.
bool SegmentedDownloader::keepsPace(Segment& segment) {
    const double passed = Clock::realTime() - segment.measuredAt;
    if (passed <= 1) return true;
    segment.measuredAt = Clock::realTime();
    const std::int64_t grown = segment.currSize - std::exchange(segment.measuredSize, segment.currSize);
    const auto speed = static_cast<std::int64_t>(grown / passed);
    segment.slowCount = mirrors_.CheckSpeed(segment.node, speed) ? 0 : segment.slowCount + 1;
    if (segment.slowCount < LOW_SPEED_COUNT) return true;
    log::information("Segment" + std::to_string(segment.index) + " Node" + std::to_string(segment.node) + " SpeedLow " +
                     speedText(speed) + ", retry...");
    return false;
}

/// Ends its request, and checks it if it is whole.
SegmentedDownloader::Failures SegmentedDownloader::conclude(Segment& segment) {
    Failures failures;
    // Taken out of the segment first, so the segment holds no request between rounds.
    if (Ref<PatchDownloadHandler> request = std::exchange(segment.request, nullptr)) {
        if (request->isDone()) failures = failuresOf(segment, *request);  // a slow one is only left
        request->dispose();
        --mirrors_[segment.node].requests;
    }
    // A part that is short stays on the disk, and the next round asks for the rest.
    if (segment.currSize < files_.sizeOf(segment.index)) return failures;
    // With the right checksum the segment is good however its request ended, so failures gathered
    // above are dropped.
    if (files_.accept(segment.index, segment.crc)) {
        segment.state = State::Combine;
        return {};
    }
    // accept() has deleted the work file, so the size goes back to zero as well, and the next
    // round loads the segment from its start.
    setSize(segment, 0);
    return {{ErrorType::SegmentCRCError, 0,
             "segment:" + std::to_string(segment.index) + " crc:" + std::to_string(segment.crc)}};
}

SegmentedDownloader::Failures SegmentedDownloader::failuresOf(const Segment& segment,
                                                              const PatchDownloadHandler& request) {
    // An answer that brought all it promised, though less than was wanted, is no failure; fetch()
    // just asks again.
    if (request.error().empty()) return {};
    const std::string place =
        "code:" + std::to_string(request.status()) + " " + placeText(mirrors_[segment.node].url, segment.index);
    Failures failures;
    // A refusal or a failed write makes two entries, the particular one first and then the general
    // WebRequestError, so the listener is called twice for one request.
    if (request.wasRefused()) {
        const WantedBytes& wanted = request.wanted();
        failures.push_back({ErrorType::ContentRangeError, 0,
                            "[SegmentedDownloader] " + place + "\nContent-Range:" + request.contentRange() +
                                "\nExpectedRange:bytes " + std::to_string(wanted.first) + "-" +
                                std::to_string(wanted.last) + "/" + std::to_string(wanted.fileSize)});
    }
    if (request.writeError()) failures.push_back(writeFailure(segment, *request.writeError()));
    failures.push_back({ErrorType::WebRequestError, request.status(), place + "\nerror:" + request.error()});
    return failures;
}

// Serves both the errors a handler has kept and those that fetch() catches itself, so they read
// alike.
SegmentedDownloader::Failure SegmentedDownloader::writeFailure(const Segment& segment, const std::exception& error) {
    return {ErrorType::WriteFileError, 0,
            "[SegmentedDownloader] " + placeText(mirrors_[segment.node].url, segment.index) +
                "\nException:" + error.what()};
}

void SegmentedDownloader::describe(ClassOf<SegmentedDownloader>& it) {
    it.extends<Component>();
    it.holds(&SegmentedDownloader::listener_, &SegmentedDownloader::segments_);
}

}  // namespace dorvo::Tolvane

namespace dorvo {
DORVO_CLASS(Tolvane::SegmentedDownloader);
}
