#pragma once
#include <cstdint>
#include <string>

namespace dorvo {

/// A piece of a file that stays open without a descriptor, of which a phone has few. It stays the same when another
/// file takes its place or it is deleted.
class MappedFile {
public:
    /// `size` bytes from an offset on; below 0, all that follow. Fails when the file is shorter.
    explicit MappedFile(const std::string& path, std::int64_t offset = 0, std::int64_t size = -1);
    MappedFile(const MappedFile&) = delete;
    MappedFile& operator=(const MappedFile&) = delete;
    ~MappedFile();

    const std::string& path() const { return path_; }
    std::int64_t size() const { return size_; }
    /// Copies bytes of the piece, from any thread. False when some can't be read, because the storage is worn or
    /// somebody has shortened the file: zeros stand for them.
    bool read(void* buffer, std::size_t count, std::int64_t position) const;

private:
    const std::string path_;
    void* start_ = nullptr;  // of its first page. To look at a page that can't be read would end the program.
    std::size_t length_ = 0;
    std::int64_t size_ = 0;
};

}  // namespace dorvo
