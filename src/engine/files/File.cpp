/*
 * Wraps a POSIX file descriptor and keeps its own position, which reading and writing hand to the
 * system and move on by what was done. Calls that a signal interrupts are repeated where the code
 * waits or transfers data, and other failures are thrown as a `FileError` with the path.
 */
#include "engine/files/File.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <utility>

#include "engine/files/Files.h"

namespace dorvo {

File::File(const std::string& path, Mode mode) : path_(Files::systemPath(path)) {
    // Indexed by the mode, so the order has to be that of `Mode`.
    static constexpr int flags[] = {O_RDONLY, O_RDWR | O_CREAT | O_TRUNC, O_RDWR | O_CREAT,
                                    O_RDWR | O_CREAT | O_APPEND};
    if (mode != Mode::read) Files::createFolder(Files::above(path_));
    descriptor_ = ::open(path_.c_str(), flags[static_cast<int>(mode)] | O_CLOEXEC, 0666);
    if (descriptor_ < 0) fail();
    if (mode == Mode::append) position_ = size();
}

File::File(File&& other) noexcept
    : path_(std::move(other.path_)), descriptor_(std::exchange(other.descriptor_, -1)), position_(other.position_) {}

// The old descriptor goes to `other`, which then has to close it.
File& File::operator=(File&& other) noexcept {
    std::swap(path_, other.path_);
    std::swap(descriptor_, other.descriptor_);
    std::swap(position_, other.position_);
    return *this;
}

// Reads `errno`, so no other call may come between the failure and this.
void File::fail() const { throw FileError(path_, {errno, std::generic_category()}); }

std::size_t File::read(void* buffer, std::size_t count) {
    std::size_t done = 0;
    while (done < count) {
        ssize_t got = ::pread(descriptor_, static_cast<char*>(buffer) + done, count - done, position_);
        if (got < 0 && errno == EINTR) continue;
        if (got < 0) fail();
        if (got == 0) break;
        done += got;
        position_ += got;
    }
    return done;
}

Bytes File::read(std::size_t count) {
    // The size is only a hint: a file may grow meanwhile, and some files don't know theirs.
    constexpr std::size_t least = 4096;
    std::size_t expected = std::max<std::int64_t>(size() - position_, 0);
    Bytes content;
    while (content.size() < count) {
        std::size_t before = content.size();
        // With 10000 bytes expected, one step takes them all. With a size of 0 the steps are 4096,
        // 4096, 8192 and so on, doubling the content until a read falls short.
        std::size_t step = std::min(count - before, before < expected ? expected - before : std::max(before, least));
        content.resize(before + step);
        std::size_t got = read(content.data() + before, step);
        content.resize(before + got);
        if (got < step || (expected > 0 && content.size() == expected)) break;
    }
    return content;
}

void File::write(std::string_view content) {
    while (!content.empty()) {
        ssize_t written = ::pwrite(descriptor_, content.data(), content.size(), position_);
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) fail();
        content.remove_prefix(written);
        position_ += written;
    }
}
void File::write(const Bytes& content) { write(view(content)); }

void File::flush() {
    while (::fdatasync(descriptor_) != 0)
        if (errno != EINTR) fail();
}

void File::setPosition(std::int64_t position) {
    constexpr std::int64_t farthest = std::int64_t(1) << 62;  // lengths can be added to it without overflow
    // Places beyond the end are allowed; the file itself isn't touched here.
    if (position < 0 || position > farthest) throw FileError(path_, std::make_error_code(std::errc::invalid_seek));
    position_ = position;
}

std::int64_t File::size() const {
    struct stat found{};
    if (::fstat(descriptor_, &found) != 0) fail();
    return found.st_size;
}
void File::setSize(std::int64_t size) {
    if (::ftruncate(descriptor_, size) != 0) fail();
}

// Waits for the lock, then checks that the path still names the file held. False means it was
// removed or replaced meanwhile: the lock is then on the old file, and the caller has to open the
// path anew.
bool File::lock() {
    while (::flock(descriptor_, LOCK_EX) != 0)
        if (errno != EINTR) fail();
    struct stat held{}, named{};
    if (::fstat(descriptor_, &held) != 0) fail();
    if (::stat(path_.c_str(), &named) != 0) {
        if (errno != ENOENT) fail();
        return false;
    }
    return held.st_dev == named.st_dev && held.st_ino == named.st_ino;
}

void File::close() {
    // The -1 makes a second call harmless, which matters because the system may have given the
    // number to another file.
    if (descriptor_ >= 0) ::close(descriptor_);
    descriptor_ = -1;
}

}  // namespace dorvo
