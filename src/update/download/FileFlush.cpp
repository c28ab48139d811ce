#include "update/download/FileFlush.h"

#include "engine/files/File.h"
#include "engine/files/FileError.h"
#include "engine/object/ClassOf.h"
#include "engine/threads/Background.h"

namespace dorvo {

FileFlush::FileFlush(const std::string& path) {
    Background::run(
        Background::large,
        [path, error = error_] {
            try {
                File(path, File::Mode::read).flush();
            } catch (const FileError&) {
                *error = std::current_exception();
            }
        },
        [self = Ref<FileFlush>(this)] { self->isDone_ = true; });
}

void FileFlush::requireSuccess() const {
    if (*error_) std::rethrow_exception(*error_);
}

void FileFlush::describe(ClassOf<FileFlush>& it) { it.extends<PendingOperation>(); }
DORVO_CLASS(FileFlush);

}  // namespace dorvo
