#pragma once
#include <cstdint>

#include "engine/object/Object.h"

namespace dorvo {

/// A file or folder as a listing found it.
class FileEntry : public Object {
public:
    FileEntry(std::string path, bool isFolder, std::int64_t size)
        : path(std::move(path)), isFolder(isFolder), size(size) {}
    static void describe(ClassOf<FileEntry>& it);

    /// The last part of the path.
    std::string name() const;
    /// From the last dot of the name on, that dot included; empty when there is none.
    std::string extension() const;
    std::string toText() const override { return path; }

    const std::string path;
    const bool isFolder;
    const std::int64_t size;  // of a file
};

}  // namespace dorvo
