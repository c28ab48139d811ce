#include "engine/files/MappedFile.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

#include "engine/files/FileError.h"
#include "engine/files/Files.h"

namespace dorvo {

MappedFile::MappedFile(const std::string& path, std::int64_t offset, std::int64_t size)
    : path_(Files::systemPath(path)) {
    const int descriptor = ::open(path_.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat found = {};
    int error = descriptor < 0 || ::fstat(descriptor, &found) != 0 ? errno : 0;
    if (size < 0) size = found.st_size - offset;
    if (error == 0 && (offset < 0 || size < 0 || size > found.st_size - offset)) error = EINVAL;
    if (error == 0 && size > 0) {
        const std::int64_t before = offset % ::sysconf(_SC_PAGESIZE);  // a map begins with a whole page
        length_ = before + size;
        start_ = ::mmap(nullptr, length_, PROT_READ, MAP_PRIVATE, descriptor, offset - before);
        if (start_ == MAP_FAILED)
            error = errno;
        else
            content_ = {static_cast<const char*>(start_) + before, static_cast<std::size_t>(size)};
    }
    if (descriptor >= 0) ::close(descriptor);
    if (error != 0) throw FileError(path_, {error, std::generic_category()});
    device_ = found.st_dev;
    number_ = found.st_ino;
    end_ = offset + size;
}

MappedFile::~MappedFile() {
    if (start_) ::munmap(start_, length_);
}

bool MappedFile::isCutOff() const {
    struct stat now;
    return ::stat(path_.c_str(), &now) == 0 && now.st_dev == device_ && now.st_ino == number_ && now.st_size < end_;
}

}  // namespace dorvo
