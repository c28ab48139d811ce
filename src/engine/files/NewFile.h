#pragma once
#include <string>

#include "engine/files/File.h"

namespace dorvo {

/// A file that is written beside its place and takes it only when it is complete. Whoever reads meanwhile, and whoever
/// comes after a kill or a power cut, finds the old content or the new one, never a part.
///
///     NewFile file(target);
///     while (…) file.write(block);
///     if (isSound(file)) file.finish();
///
/// `Files::write` does this for a content that is at hand as a whole. Two who write the same target take turns, so
/// one thread must not have two of them open for it.
class NewFile : public File {
public:
    /// Begins empty. Without `finish` nothing of it stays.
    explicit NewFile(const std::string& target);
    /// Goes on behind what lies in `partial`, on the target's disk. Without `finish` that stays for the next attempt.
    NewFile(const std::string& target, const std::string& partial);
    ~NewFile();

    /// Flushes it to the disk, puts it in the target's place and closes it.
    void finish();

private:
    std::string target_;
    bool keepsPart_ = true;
};

}  // namespace dorvo
