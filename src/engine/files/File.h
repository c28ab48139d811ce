#pragma once
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/object/Value.h"

namespace dorvo {

/// An open file with a position; it closes itself. Others may hold it open too, and see at once what is written.
class File {
public:
    enum class Mode {
        read,
        write,   ///< emptied first, made where it is missing
        update,  ///< keeps its content, made where it is missing
        append   ///< the same, and whatever is written goes to its end
    };
    /// Makes the folder too where it writes.
    File(const std::string& path, Mode mode);
    ~File() { close(); }
    File(File&& other) noexcept;
    File& operator=(File&& other) noexcept;

    /// As many bytes as asked for, fewer where the file ends.
    std::size_t read(void* buffer, std::size_t count);
    Bytes read(std::size_t count = SIZE_MAX);
    void write(std::string_view content);
    void write(const Bytes& content);
    /// Waits until what was written is on the disk, where it outlasts a power cut.
    void flush();

    std::int64_t size() const;
    /// Cuts it off, or fills it up with zeros.
    void setSize(std::int64_t size);
    std::int64_t position() const { return position_; }
    /// It may lie behind the end, but not before the start or beyond what any disk holds.
    void setPosition(std::int64_t position);

    /// Waits until no other `File` holds the lock. False when the file has been moved away from its path by then.
    bool lock();

    void close();
    bool isOpen() const { return descriptor_ >= 0; }
    const std::string& path() const { return path_; }

private:
    [[noreturn]] void fail() const;

    std::string path_;
    int descriptor_;
    std::int64_t position_ = 0;
};

}  // namespace dorvo
