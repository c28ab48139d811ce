#include "engine/files/NewFile.h"

#include <unistd.h>

#include "engine/files/Files.h"

namespace dorvo {
namespace {

File openLocked(const std::string& path) {
    File file(path, File::Mode::update);
    while (!file.lock()) file = File(path, File::Mode::update);  // the one before has just moved it into place
    return file;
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
