#include "engine/files/Files.h"

#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <filesystem>

#include "engine/files/File.h"
#include "engine/object/ClassOf.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

namespace fs = std::filesystem;

std::error_code lastError() { return {errno, std::generic_category()}; }

/// Fills a file beside the target, then puts it in the target's place. Two who write the same target take turns, and
/// what a kill left behind is used again.
template <class F>
void replace(const std::string& path, F&& fill) {
    std::string beside = path + ".~new";
    File file(beside, File::Mode::update);
    while (!file.lock()) file = File(beside, File::Mode::update);  // the one before has just moved it into place
    file.setSize(0);
    try {
        fill(file);
        if (::rename(beside.c_str(), path.c_str()) != 0) throw FileError(path, lastError());
    } catch (...) {
        ::unlink(beside.c_str());
        throw;
    }
}

void listInto(std::vector<Ref<FileEntry>>& all, const std::string& folder, bool recursive) {
    std::error_code error;
    std::vector<Ref<FileEntry>> files, folders;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error)) {
        std::error_code unreadable;  // gone, or a link that leads nowhere
        bool isFolder = entry->is_directory(unreadable);
        std::int64_t size = isFolder ? 0 : static_cast<std::int64_t>(entry->file_size(unreadable));
        (isFolder ? folders : files).push_back(create<FileEntry>(entry->path().string(), isFolder, unreadable ? 0 : size));
    }
    if (error) throw FileError(folder, error);
    auto byName = [](const Ref<FileEntry>& a, const Ref<FileEntry>& b) { return a->path < b->path; };
    std::sort(files.begin(), files.end(), byName);
    std::sort(folders.begin(), folders.end(), byName);
    all.insert(all.end(), files.begin(), files.end());
    for (const Ref<FileEntry>& one : folders) {
        all.push_back(one);
        if (recursive && !fs::is_symlink(one->path, error)) listInto(all, one->path, true);
    }
}

}  // namespace

bool Files::isFile(const std::string& path) {
    std::error_code ignored;
    fs::file_status status = fs::status(path, ignored);
    return fs::exists(status) && !fs::is_directory(status);
}
bool Files::isFolder(const std::string& path) {
    std::error_code ignored;
    return fs::is_directory(path, ignored);
}
bool Files::exists(const std::string& path) {
    std::error_code ignored;
    return fs::exists(path, ignored);
}
std::int64_t Files::size(const std::string& path) {
    struct stat found{};
    return ::stat(path.c_str(), &found) == 0 && !S_ISDIR(found.st_mode) ? found.st_size : 0;
}

Bytes Files::read(const std::string& path) {
    return File(path, File::Mode::read).read();
}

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
    replace(path, [&](File& file) { file.write(content); });
}
void Files::write(const std::string& path, const Bytes& content) {
    write(path, view(content));
}

void Files::append(const std::string& path, std::string_view content) {
    File(path, File::Mode::append).write(content);
}

std::string Files::above(const std::string& path) { return fs::path(path).parent_path().string(); }

void Files::createFolder(const std::string& path) {
    if (path.empty() || isFolder(path)) return;
    std::error_code error;
    fs::create_directories(path, error);
    if (error) throw FileError(path, error);
}

void Files::copy(const std::string& from, const std::string& to) {
    File source(from, File::Mode::read);
    replace(to, [&](File& file) {
        std::string block(1 << 20, '\0');
        while (std::size_t count = source.read(block.data(), block.size()))
            file.write(std::string_view(block).substr(0, count));
    });
}

void Files::move(const std::string& from, const std::string& to) {
    createFolder(above(to));
    if (::rename(from.c_str(), to.c_str()) == 0) return;
    if (errno != EXDEV) throw FileError(errno == ENOENT ? from : to, lastError());
    if (!isFolder(from)) {
        copy(from, to);
    } else {
        createFolder(to);
        for (const Ref<FileEntry>& entry : list(from)) move(entry->path, to + "/" + entry->name());
    }
    remove(from);
}

bool Files::remove(const std::string& path) {
    if (path.empty()) return false;
    std::error_code error;
    bool removed = fs::remove_all(path, error) > 0;
    if (error) throw FileError(path, error);
    return removed;
}

std::vector<Ref<FileEntry>> Files::list(const std::string& folder, bool recursive) {
    std::vector<Ref<FileEntry>> all;
    listInto(all, folder, recursive);
    return all;
}

}  // namespace dorvo
