#pragma once
#include <cstdint>
#include <string>
#include <vector>

namespace dorvo::Tolvane {

/// What a segmented download keeps on the disk, for an output path P:
///
///     P.seg/3.tmp      the beginning of segment 3
///     P.seg/3          all of it, checked
///     P.seg/combine    the segments that were joined, each at its place
///     P                the finished file
///
/// A kill may come between any two steps, and another version of the file may have been here: nothing counts before its
/// checksum is right. What fails throws a `FileError`.
class SegmentFiles {
public:
    static constexpr std::int64_t SEGMENT_SIZE = 8 << 20;
    static std::size_t countFor(std::int64_t fileSize) { return (fileSize + SEGMENT_SIZE - 1) / SEGMENT_SIZE; }
    /// The length of the finished file, else of all that lies in its folder.
    static std::int64_t bytesAt(const std::string& path);

    SegmentFiles() = default;
    /// With one checksum for each segment.
    SegmentFiles(std::string path, std::int64_t fileSize, std::vector<std::uint32_t> crcs);
    std::int64_t fileSize() const { return fileSize_; }
    std::int64_t startOf(std::size_t segment) const { return segment * SEGMENT_SIZE; }
    std::int64_t sizeOf(std::size_t segment) const;
    const std::string& joinedPath() const { return joined_; }
    std::string workPathOf(std::size_t segment) const { return pathOf(segment) + ".tmp"; }

    // What earlier starts have left, in this order.
    /// Deletes what can't be of this file by its length.
    void beginSurvey();
    bool isJoined(std::size_t segment) const;
    /// Whether it waits to be joined. A wrong one is deleted.
    bool isComplete(std::size_t segment) const;
    /// How much of its beginning is there.
    std::int64_t bytesOf(std::size_t segment) const;
    /// For a file with segments that aren't joined: it no longer stands for finished, and the good ones stay.
    void reopen();

    /// Takes the whole of a segment's work file for complete if this is its checksum; else deletes it.
    bool accept(std::size_t segment, std::uint32_t crc) const;
    void join(std::size_t segment) const;
    /// Once all are joined.
    void finish() const;

private:
    std::string folder() const { return path_ + ".seg"; }
    std::string pathOf(std::size_t segment) const { return folder() + "/" + std::to_string(segment); }
    bool holds(const std::string& path, std::int64_t offset, std::size_t segment) const;

    std::string path_;
    std::string joined_;  // the combine file, or a finished one that nothing is wrong with so far
    std::int64_t fileSize_ = 0;
    std::vector<std::uint32_t> crcs_;
};

}  // namespace dorvo::Tolvane
