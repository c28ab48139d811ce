/*
 * Maps a piece of a file read-only and closes the descriptor at once, as the map lasts without it.
 * `read` doesn't look at the mapped memory itself but has the kernel copy it, so a page that can't
 * be had shows up as an error and is replaced by zeros. The destructor gives the map back.
 */
#include "engine/files/MappedFile.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <sys/uio.h>
#include <unistd.h>

#include <algorithm>
#include <cstring>

#include "engine/files/FileError.h"
#include "engine/files/Files.h"

namespace dorvo {
namespace {

std::size_t pageSize() { return ::sysconf(_SC_PAGESIZE); }

// Both copy memory by the system, which answers with an error where a page can't be had, and sends no signal. They may
// copy less than they are asked for.

ssize_t copyThroughPipe(char* to, const char* from, std::size_t count) {
    int ends[2];
    // One thread serves both ends, so a write that waited for room would hang. With O_NONBLOCK a
    // full pipe takes less, and the loop in MappedFile::read asks for the rest.
    if (::pipe2(ends, O_CLOEXEC | O_NONBLOCK) != 0) return -1;
    ssize_t copied = ::write(ends[1], from, count);
    if (copied > 0) copied = ::read(ends[0], to, copied);
    for (int end : ends) ::close(end);
    return copied;
}

ssize_t copy(char* to, const char* from, std::size_t count) {
    const iovec target{to, count}, source{const_cast<char*>(from), count};
    const ssize_t copied = ::process_vm_readv(::getpid(), &target, 1, &source, 1, 0);
    // EFAULT is about the page itself, and the pipe would meet it too. Another error means that
    // the call is refused, so the pipe is tried.
    const bool isForbidden = copied < 0 && errno != EFAULT;  // as some containers do
    return isForbidden ? copyThroughPipe(to, from, count) : copied;
}

}  // namespace

MappedFile::MappedFile(const std::string& path, std::int64_t offset, std::int64_t size)
    : path_(Files::systemPath(path)) {
    const int descriptor = ::open(path_.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat found = {};
    int error = descriptor < 0 || ::fstat(descriptor, &found) != 0 ? errno : 0;
    if (size < 0) size = found.st_size - offset;
    // Compared as a difference, since offset + size could overflow. In a file of 100 bytes, offset
    // 120 with an open size gives -20 and is refused here.
    if (error == 0 && (offset < 0 || size < 0 || size > found.st_size - offset)) error = EINVAL;
    // mmap refuses a length of 0, so an empty piece has no map; start_ stays null and the
    // destructor skips it.
    if (error == 0 && size > 0) {
        const std::int64_t before = offset % pageSize();  // a map begins with a whole page
        // With pages of 4096 bytes, offset 5000 and size 100, the map starts at 4096, `before` is
        // 904 and length_ is 1004.
        length_ = before + size;
        start_ = ::mmap(nullptr, length_, PROT_READ, MAP_PRIVATE, descriptor, offset - before);
        if (start_ == MAP_FAILED) error = errno;
    }
    if (descriptor >= 0) ::close(descriptor);
    if (error != 0) throw FileError(path_, {error, std::generic_category()});
    size_ = size;
}

MappedFile::~MappedFile() {
    if (start_) ::munmap(start_, length_);
}

bool MappedFile::read(void* buffer, std::size_t count, std::int64_t position) const {
    char* to = static_cast<char*>(buffer);
    // The difference is `before` from the constructor, 904 in the example there. The caller keeps
    // position and count within size().
    std::size_t at = length_ - size_ + position;
    bool isWhole = true;
    for (const std::size_t end = at + count; at < end;) {
        ssize_t copied = copy(to, static_cast<const char*>(start_) + at, end - at);
        if (copied <= 0) {
            // Gives up only the rest of this page, since the next may be readable: at 5000 with
            // pages of 4096 that is 3192 bytes, or fewer if the request ends earlier.
            copied = std::min(end - at, pageSize() - at % pageSize());
            std::memset(to, 0, copied);
            isWhole = false;
        }
        to += copied;
        at += copied;
    }
    return isWhole;
}

}  // namespace dorvo
