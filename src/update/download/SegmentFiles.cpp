/*
 * Keeps a segmented download on the disk, so that a later start can go on from it. A segment grows
 * in its work file, gets its plain name once its checksum is right, and is copied to its place in
 * the joined file, which finish() moves to the output path. beginSurvey() must run before the
 * other questions, since it decides whether joined_ means the combine file or a finished one.
 */
#include "update/download/SegmentFiles.h"

#include <algorithm>

#include "engine/data/Checksum.h"
#include "engine/files/File.h"
#include "engine/files/Files.h"

namespace dorvo::Tolvane {

std::int64_t SegmentFiles::bytesAt(const std::string& path) {
    if (Files::isFile(path)) return Files::size(path);
    std::int64_t bytes = 0;
    if (Files::isFolder(path + ".seg"))
        for (const Ref<FileEntry>& entry : Files::list(path + ".seg")) bytes += Files::size(entry->path);
    return bytes;
}

SegmentFiles::SegmentFiles(std::string path, std::int64_t fileSize, std::vector<std::uint32_t> crcs)
    : path_(std::move(path)), joined_(folder() + "/combine"), fileSize_(fileSize), crcs_(std::move(crcs)) {}

std::int64_t SegmentFiles::sizeOf(std::size_t segment) const {
    // The last segment is shorter: a file of 20 MiB has segments of 8, 8 and 4.
    return std::min(SEGMENT_SIZE, fileSize_ - startOf(segment));
}

void SegmentFiles::beginSurvey() {
    if (Files::size(joined_) > fileSize_) Files::remove(joined_);
    if (fileSize_ == 0) Files::write(path_, "");  // no segment will make it
    if (!Files::isFile(path_)) return;
    // The length alone proves nothing yet. The file is taken as the joined one, and isJoined()
    // then checks it segment by segment.
    if (Files::size(path_) == fileSize_)
        joined_ = path_;
    else
        Files::remove(path_);
}

bool SegmentFiles::holds(const std::string& path, std::int64_t offset, std::size_t segment) const {
    // A joined file may end before this segment does, so its length is tested before anything is
    // read.
    if (!Files::isFile(path) || Files::size(path) < offset + sizeOf(segment)) return false;
    File file(path, File::Mode::read);
    file.setPosition(offset);
    return checksum::crc32(file, sizeOf(segment)) == crcs_[segment];
}

bool SegmentFiles::isJoined(std::size_t segment) const { return holds(joined_, startOf(segment), segment); }

bool SegmentFiles::isComplete(std::size_t segment) const {
    if (Files::size(pathOf(segment)) == sizeOf(segment) && holds(pathOf(segment), 0, segment)) return true;
    Files::remove(pathOf(segment));
    return false;
}

std::int64_t SegmentFiles::bytesOf(std::size_t segment) const {
    const std::string path = workPathOf(segment);
    // A work file longer than its segment can't be its beginning; the next request starts at byte
    // zero.
    if (Files::size(path) > sizeOf(segment)) Files::remove(path);
    return Files::isFile(path) ? Files::size(path) : 0;
}

void SegmentFiles::reopen() {
    // The output path is freed and its content becomes the combine file, where join() replaces
    // just the segments that failed.
    if (joined_ == path_) Files::move(path_, joined_ = folder() + "/combine");
}

bool SegmentFiles::accept(std::size_t segment, std::uint32_t crc) const {
    const bool isRight = crc == crcs_[segment];
    // The caller has computed the checksum while the bytes came in, so nothing is read again. The
    // move is what marks the segment as checked.
    if (isRight)
        Files::move(workPathOf(segment), pathOf(segment));
    else
        Files::remove(workPathOf(segment));
    return isRight;
}

void SegmentFiles::join(std::size_t segment) const {
    // A single segment is the whole file, so a move replaces the copy.
    if (crcs_.size() == 1) return Files::move(pathOf(segment), joined_);
    File from(pathOf(segment), File::Mode::read), to(joined_, File::Mode::update);
    // Its length may have changed since the check, and a short copy would leave a gap in the
    // joined file.
    if (from.size() != sizeOf(segment)) throw FileError(from.path(), std::make_error_code(std::errc::io_error));
    to.setPosition(startOf(segment));
    std::string block(128 << 10, '\0');
    while (std::size_t count = from.read(block.data(), block.size())) to.write(std::string_view(block.data(), count));
    // Deleted only after the copy. A kill in between leaves both, and the next survey goes by the
    // checksum of the joined bytes.
    Files::remove(from.path());
}

void SegmentFiles::finish() const {
    // The combine file lies inside the folder, so it has to be moved out before the folder goes.
    if (joined_ != path_) Files::move(joined_, path_);
    Files::remove(folder());
}

}  // namespace dorvo::Tolvane
