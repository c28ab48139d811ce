/*
 * Serves byte ranges of one package file to several entries and threads through a single shared
 * reader. A read opens the file on demand, then sets the position and reads under one lock, so no
 * other read can move the position in between. The lock is recursive because these methods call
 * each other while holding it.
 */
#include "update/UpdateVerOpenFile.h"

#include "engine/object/ClassOf.h"

namespace dorvo {

Ref<FileStream> UpdateVerOpenFile::getReader() {
    std::lock_guard guard(lock);
    if (!isOpen()) reader_ = create<FileStream>(updateFile, File::Mode::read);
    return reader_;
}

bool UpdateVerOpenFile::isOpen() const {
    std::lock_guard guard(lock);
    return reader_ && reader_->isOpen();
}

void UpdateVerOpenFile::close() {
    std::lock_guard guard(lock);
    if (Ref<FileStream> reader = std::exchange(reader_, nullptr)) reader->close();
}

void UpdateVerOpenFile::retire() {
    std::lock_guard guard(lock);
    retired_ = true;
    close();
}

Bytes UpdateVerOpenFile::read(std::uint64_t start, std::int32_t length) {
    std::lock_guard guard(lock);
    const Ref<FileStream> reader = getReader();
    const std::uint64_t size = reader->size();
    Bytes body;
    // Subtracting after start <= size avoids the overflow that start + length could have. With
    // size 100 and start 90, 10 bytes pass and 11 don't.
    if (length >= 0 && start <= size && static_cast<std::uint64_t>(length) <= size - start) {
        reader->setPosition(static_cast<std::int64_t>(start));
        body = reader->read(length);
    }
    // Comes before the length check, so that a retired package is closed even when that check
    // throws.
    if (retired_) close();
    if (std::ssize(body) != length) throw FormatError(updateFile + " is shorter than its index says");
    return body;
}

void UpdateVerOpenFile::describe(ClassOf<UpdateVerOpenFile>& it) {
    it.extends<Object>();
    it.operation("getReader", &UpdateVerOpenFile::getReader);
    it.operation("close", &UpdateVerOpenFile::close);
    it.property("isOpen", &UpdateVerOpenFile::isOpen);
    it.property("updateFile", +[](UpdateVerOpenFile& self) { return self.updateFile; });
}
DORVO_CLASS(UpdateVerOpenFile);

}  // namespace dorvo
