#pragma once
#include <cstdint>
#include <string>
#include <string_view>

namespace dorvo {

/// A piece of a file as if it were in memory, read where it is looked at. It takes no descriptor, of which a phone has
/// few, and stays the same when another file takes its place or it is deleted.
class MappedFile {
public:
    /// `size` bytes from an offset on; below 0, all that follow. Fails when the file is shorter.
    explicit MappedFile(const std::string& path, std::int64_t offset = 0, std::int64_t size = -1);
    MappedFile(const MappedFile&) = delete;
    MappedFile& operator=(const MappedFile&) = delete;
    ~MappedFile();

    std::string_view content() const { return content_; }
    /// Somebody has shortened the file itself. To look at what is missing then would end the program.
    bool isCutOff() const;

private:
    std::string path_;
    std::string_view content_;
    void* start_ = nullptr;  // of its first page
    std::size_t length_ = 0;
    std::uint64_t device_ = 0, number_ = 0;  // tell the file from another at its path
    std::int64_t end_ = 0;
};

}  // namespace dorvo
