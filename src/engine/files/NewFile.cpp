#include "engine/files/NewFile.h"

#include <unistd.h>

#include "engine/files/Files.h"

namespace dorvo {
namespace {

File openLocked(const std::string& path) {
    // The one before may just have moved it into place. Nobody loses that race so often: then it can't be looked up.
    for (int tries = 0; tries < 1000; ++tries)
        if (File file(path, File::Mode::update); file.lock()) return file;
    throw FileError(path, std::make_error_code(std::errc::no_such_file_or_directory));
}

}  // namespace

NewFile::NewFile(const std::string& target) : NewFile(target, target + ".~new") {
    keepsPart_ = false;
    setSize(0);  // what a kill left behind
    setPosition(0);
}

NewFile::NewFile(const std::string& target, const std::string& partial) : File(openLocked(partial)), target_(target) {
    setPosition(size());
}

NewFile::~NewFile() {
    if (isOpen() && !keepsPart_) ::unlink(path().c_str());
}

void NewFile::finish() {
    flush();
    Files::move(path(), target_);
    close();
}

}  // namespace dorvo
