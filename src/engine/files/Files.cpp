/*
 * Works on whole files and folders through std::filesystem, POSIX calls and the File and NewFile
 * classes. Paths from callers are put into the system's form by systemPath, which refuses a zero
 * byte and turns backslashes into slashes. Questions such as isFile and size answer false or 0
 * where looking fails, while operations throw a FileError. New content goes through NewFile, and
 * move falls back to copying and removing when a rename would cross disks.
 */
#include "engine/files/Files.h"

#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "engine/files/NewFile.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

namespace fs = std::filesystem;

// To be called right after the failing call, as the next one may overwrite errno.
std::error_code lastError() { return {errno, std::generic_category()}; }

/// Follows links. Of a path that can't be looked at: as of one where nothing is.
fs::file_status statusOf(const std::string& path) {
    std::error_code ignored;
    // systemPath would throw for a zero inside, so such a path gets a default status here, for
    // which exists and is_directory are both false.
    return path.find('\0') == path.npos ? fs::status(Files::systemPath(path), ignored) : fs::file_status();
}

/// Copies a file, a link, or a folder with everything in it.
void copyAll(const std::string& from, const std::string& to) {
    std::error_code error;
    // Links are tested first: isFolder follows them, and a link to a folder would be copied as a
    // folder with all its content.
    if (fs::is_symlink(from, error)) {
        // copy_symlink fails where the name is taken, so an older target goes first. Whether that
        // worked shows in the copy, which sets the error anew.
        fs::remove(to, error);
        fs::copy_symlink(from, to, error);
        if (error) throw FileError(to, error);
    } else if (Files::isFolder(from)) {
        Files::createFolder(to);
        for (const Ref<FileEntry>& entry : Files::list(from)) copyAll(entry->path, to + "/" + entry->name());
    } else {
        Files::copy(from, to);
    }
}

/// With a slash at its end, the path of a link means what the link leads to.
std::string withoutEndSlash(std::string path) {
    while (path.size() > 1 && path.ends_with('/')) path.pop_back();
    return path;
}

void listInto(std::vector<Ref<FileEntry>>& all, const std::string& folder, bool recursive) {
    std::error_code error;
    std::vector<Ref<FileEntry>> files, folders;
    // A failed step sets the error and ends the loop, so the check behind the loop tells a broken
    // listing from a finished one.
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        std::error_code unreadable;  // gone, or a link that leads nowhere
        bool isFolder = entry->is_directory(unreadable);
        std::int64_t size = isFolder ? 0 : static_cast<std::int64_t>(entry->file_size(unreadable));
        (isFolder ? folders : files)
            .push_back(create<FileEntry>(entry->path().string(), isFolder, unreadable ? 0 : size));
    }
    if (error) throw FileError(folder, error);
    // Compares bytes, not letters of a language: "B" comes before "a".
    auto byName = [](const Ref<FileEntry>& a, const Ref<FileEntry>& b) { return a->path < b->path; };
    std::sort(files.begin(), files.end(), byName);
    std::sort(folders.begin(), folders.end(), byName);
    all.insert(all.end(), files.begin(), files.end());
    for (const Ref<FileEntry>& one : folders) {
        all.push_back(one);
        // A linked folder is listed but not entered, since a link to a folder above would lead the
        // recursion in circles.
        if (recursive && !fs::is_symlink(one->path, error)) listInto(all, one->path, true);
    }
}

}  // namespace

std::string Files::systemPath(std::string path) {
    if (path.find('\0') != path.npos)
        throw FileError(text::replace(path, {"\0", 1}, "\\0"), std::make_error_code(std::errc::invalid_argument));
    std::replace(path.begin(), path.end(), '\\', '/');
    return path;
}

bool Files::isFile(const std::string& path) {
    fs::file_status status = statusOf(path);
    // Whatever exists and is no folder counts, so a device or a pipe is a file here too.
    return fs::exists(status) && !fs::is_directory(status);
}
bool Files::isFolder(const std::string& path) { return fs::is_directory(statusOf(path)); }
bool Files::exists(const std::string& path) { return fs::exists(statusOf(path)); }
std::int64_t Files::size(const std::string& path) {
    struct stat found{};
    // isFile must answer first: it rules out folders, for which stat gives a size too, and paths
    // with a zero inside, for which systemPath would throw.
    return isFile(path) && ::stat(systemPath(path).c_str(), &found) == 0 ? found.st_size : 0;
}
bool Files::isMissing(const std::string& path) {
    std::error_code ignored;
    // The link itself is looked at, and a refused look gives another type than not_found, so both
    // answer false.
    return fs::symlink_status(systemPath(path), ignored).type() == fs::file_type::not_found;
}

Bytes Files::read(const std::string& path) { return File(path, File::Mode::read).read(); }

Bytes Files::read(const std::string& path, std::int64_t offset, std::size_t count) {
    File file(path, File::Mode::read);
    file.setPosition(offset);
    return file.read(count);
}

std::string Files::readText(const std::string& path) {
    Bytes content = read(path);
    return text::decode(view(content));
}

void Files::write(const std::string& path, std::string_view content) {
    // When a write throws, finish isn't reached and the destructor unlinks the unfinished file, so
    // the target keeps its old content.
    NewFile file(path);
    file.write(content);
    file.finish();
}
void Files::write(const std::string& path, const Bytes& content) { write(path, view(content)); }

void Files::append(const std::string& path, std::string_view content) { File(path, File::Mode::append).write(content); }

std::string Files::above(const std::string& path) { return fs::path(systemPath(path)).parent_path().string(); }

void Files::createFolder(const std::string& path) {
    // An empty path is what `above` gives for a bare name; it stands for the current folder, and
    // nothing needs to be made.
    if (path.empty() || isFolder(path)) return;
    std::error_code error;
    fs::create_directories(systemPath(path), error);
    if (error) throw FileError(path, error);
}

void Files::copy(const std::string& from, const std::string& to) {
    // Opened before the new file, so that a missing source fails before anything is made at the
    // target.
    File source(from, File::Mode::read);
    NewFile file(to);
    std::string block(1 << 20, '\0');
    // One block of 1 MiB is used again and again, so memory use doesn't grow with the file. A
    // count of 0 marks the end.
    while (std::size_t count = source.read(block.data(), block.size()))
        file.write(std::string_view(block).substr(0, count));
    file.finish();
}

void Files::move(const std::string& from, const std::string& to) {
    std::string source = withoutEndSlash(systemPath(from)), target = systemPath(to);
    createFolder(above(target));
    if (::rename(source.c_str(), target.c_str()) == 0) return;
    // EXDEV means that the two lie on different file systems, where rename can't work. ENOENT is
    // put down to the source, because the target's folder has just been made.
    if (errno != EXDEV) throw FileError(errno == ENOENT ? source : target, lastError());
    copyAll(source, target);  // all of it, before anything goes: the other disk may fill up
    remove(source);
}

bool Files::remove(const std::string& path) {
    if (path.empty()) return false;
    std::error_code error;
    // On failure remove_all gives the largest unsigned number, which is above 0 as well, so
    // `removed` means something only after the error check. A link is removed itself, not what it
    // leads to.
    bool removed = fs::remove_all(withoutEndSlash(systemPath(path)), error) > 0;
    if (error) throw FileError(path, error);
    return removed;
}

std::vector<Ref<FileEntry>> Files::list(const std::string& folder, bool recursive) {
    std::vector<Ref<FileEntry>> all;
    listInto(all, systemPath(folder), recursive);
    return all;
}

}  // namespace dorvo
