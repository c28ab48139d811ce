#pragma once
#include <exception>
#include <memory>
#include <string>

#include "engine/time/Routine.h"

namespace dorvo {

/// Brings a file onto the disk before it takes its place: the launch notes a finished package down, and after a power
/// cut it must be there. For a large one that takes seconds, so it happens beside the frames.
class FileFlush : public PendingOperation {
public:
    static void describe(ClassOf<FileFlush>& it);
    explicit FileFlush(const std::string& path);

    bool isDone() const override { return isDone_; }
    /// Once it is done: throws the `FileError`, if there was one.
    void requireSuccess() const;

private:
    std::shared_ptr<std::exception_ptr> error_ = std::make_shared<std::exception_ptr>();
    bool isDone_ = false;
};

}  // namespace dorvo
