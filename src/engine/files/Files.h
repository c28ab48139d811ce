#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/FileEntry.h"
#include "engine/files/FileError.h"
#include "engine/object/Value.h"

namespace dorvo {

/// Whole files and folders, from any thread. Paths are plain; `Folders::plainPath` makes one of an address.
/// "\" separates as "/" does. What fails throws a `FileError`, except where another answer is named.
class Files {
public:
    /// The path as the system's own functions need it. Fails for one with a zero inside: they would cut it off there.
    static std::string systemPath(std::string path);

    // False and 0 also for a path that can't be looked at.
    static bool isFile(const std::string& path);
    static bool isFolder(const std::string& path);
    static bool exists(const std::string& path);
    static std::int64_t size(const std::string& path);
    /// Only when it is certain that nothing has this name, not even a link that leads nowhere. What merely can't be
    /// looked at or read just now may be the player's, and come back: don't write over it.
    static bool isMissing(const std::string& path);

    static Bytes read(const std::string& path);
    /// A part of a file, shorter where the file ends. Others may hold the file open.
    static Bytes read(const std::string& path, std::int64_t offset, std::size_t count);
    /// The text in a file, without its byte-order mark.
    static std::string readText(const std::string& path);

    /// Replaces the whole content, in a folder that is made where it is missing. Whoever reads meanwhile, and whoever
    /// comes after a kill or a power cut, finds the old content or the new one. Piece by piece: `NewFile`.
    static void write(const std::string& path, std::string_view content);
    static void write(const std::string& path, const Bytes& content);
    /// Adds to the end; makes the file and its folder where they are missing.
    static void append(const std::string& path, std::string_view content);

    /// The folder that a path lies in; empty for a bare name.
    static std::string above(const std::string& path);
    /// With every missing folder above it. Nothing happens when it is there.
    static void createFolder(const std::string& path);
    /// Replaces an existing target, as a whole. Makes the target's folder where it is missing.
    static void copy(const std::string& from, const std::string& to);
    /// A file or folder, also to another disk. Replaces an existing file. Links move as links.
    static void move(const std::string& from, const std::string& to);
    /// A file, or a folder with everything in it. False when there was none.
    static bool remove(const std::string& path);

    /// What lies in a folder, by name. With `recursive` each folder's files come first, then each subfolder, followed
    /// by what lies in it.
    static std::vector<Ref<FileEntry>> list(const std::string& folder, bool recursive = false);
};

}  // namespace dorvo
