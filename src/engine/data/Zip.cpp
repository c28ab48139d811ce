#include "engine/data/Zip.h"

#include <zip.h>

#include <algorithm>
#include <mutex>

#include "engine/files/FileError.h"
#include "engine/files/MappedFile.h"
#include "engine/object/Error.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

[[noreturn]] void fail(zip_error_t* error) {
    std::string what = zip_error_strerror(error);
    zip_error_fini(error);
    throw FormatError("zip archive: " + what);
}

}  // namespace

bool ZipReader::Entry::leadsOut() const {
    std::string path = text::replace(name, "\\", "/");
    if (path.starts_with('/') || path.find(':') != path.npos) return true;
    std::vector<std::string> parts = text::split(path, "/");
    return std::find(parts.begin(), parts.end(), "..") != parts.end();
}

struct ZipReader::Archive {
    std::optional<MappedFile> file;  // in memory where there is none
    Bytes memory;
    zip_t* zip = nullptr;
    std::mutex lock, next;

    /// The library serves one thread at a time. They take turns: a small entry doesn't wait for all of a large one.
    std::unique_lock<std::mutex> takeTurn() {
        std::lock_guard waiting(next);
        return std::unique_lock(lock);
    }

    void open(std::string_view content) {
        if (content.empty()) throw FormatError("zip archive: empty");  // the library takes it for one without entries
        zip_error_t error;
        zip_error_init(&error);
        zip_source_t* source = zip_source_buffer_create(content.data(), content.size(), 0, &error);
        if (!source) fail(&error);
        zip = zip_open_from_source(source, ZIP_RDONLY, &error);
        if (zip) return;
        zip_source_free(source);
        fail(&error);
    }
    ~Archive() {
        if (zip) zip_discard(zip);
    }
};

ZipReader::ZipReader(std::unique_ptr<Archive> archive) : archive_(std::move(archive)) {
    zip_int64_t count = zip_get_num_entries(archive_->zip, 0);
    for (zip_int64_t i = 0; i < count; ++i) {
        zip_stat_t found;
        if (zip_stat_index(archive_->zip, i, 0, &found) != 0 || !found.name)
            throw FormatError("zip archive: damaged entry");
        entries_.push_back({found.name, static_cast<std::int64_t>(found.size)});
    }
}
ZipReader::ZipReader(ZipReader&& other) noexcept = default;
ZipReader::~ZipReader() = default;

ZipReader ZipReader::open(const std::string& path, std::int64_t offset, std::int64_t size) {
    auto archive = std::make_unique<Archive>();
    try {
        archive->file.emplace(path, offset, size);
    } catch (const FileError& error) {
        throw FormatError(std::string("zip archive: ") + error.what());
    }
    archive->open(archive->file->content());
    return ZipReader(std::move(archive));
}

ZipReader ZipReader::fromMemory(Bytes content) {
    auto archive = std::make_unique<Archive>();
    archive->memory = std::move(content);
    archive->open(view(archive->memory));
    return ZipReader(std::move(archive));
}

std::optional<std::size_t> ZipReader::find(std::string_view name) const {
    auto found = std::find_if(entries_.begin(), entries_.end(), [&](const Entry& one) { return one.name == name; });
    return found == entries_.end() ? std::nullopt : std::optional<std::size_t>(found - entries_.begin());
}

void ZipReader::setPassword(const std::string& password) {
    auto turn = archive_->takeTurn();
    zip_set_default_password(archive_->zip, password.c_str());
}

void ZipReader::read(std::size_t index, const std::function<bool(std::string_view)>& take) const {
    const Entry& entry = entries_.at(index);
    auto failure = [&](const char* what) { return FormatError("zip archive: " + entry.name + ": " + what); };
    auto close = [this](zip_file_t* file) {
        auto turn = archive_->takeTurn();
        zip_fclose(file);
    };
    std::unique_ptr<zip_file_t, decltype(close)> file(nullptr, close);
    {
        auto turn = archive_->takeTurn();
        file.reset(zip_fopen_index(archive_->zip, index, 0));
        if (!file) throw failure(zip_strerror(archive_->zip));
    }
    std::string piece(1 << 16, '\0');
    auto readPiece = [&] {
        if (archive_->file && archive_->file->isCutOff()) throw failure("the file was cut off meanwhile");
        auto turn = archive_->takeTurn();
        zip_int64_t count = zip_fread(file.get(), piece.data(), piece.size());
        if (count < 0) throw failure(zip_error_strerror(zip_file_get_error(file.get())));
        return count;
    };
    for (std::int64_t read = 0, count; (count = readPiece()) > 0;) {
        if ((read += count) > entry.size) throw failure("it is larger than it claims");
        if (!take(std::string_view(piece).substr(0, count))) return;
    }
}

Bytes ZipReader::read(std::size_t index) const {
    Bytes content;
    read(index, [&](std::string_view piece) {
        content.insert(content.end(), piece.begin(), piece.end());
        return true;
    });
    return content;
}

void ZipWriter::add(const std::string& name, std::string_view content) { entries_.emplace_back(name, content); }

Bytes ZipWriter::finish() {
    zip_error_t error;
    zip_error_init(&error);
    zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, &error);
    zip_t* zip = target ? zip_open_from_source(target, ZIP_TRUNCATE, &error) : nullptr;
    if (!zip) fail(&error);
    zip_source_keep(target);
    for (auto& [name, content] : entries_) {
        if (name.ends_with('/')) {
            zip_dir_add(zip, name.c_str(), ZIP_FL_ENC_UTF_8);
            continue;
        }
        zip_source_t* source = zip_source_buffer(zip, content.data(), content.size(), 0);
        zip_int64_t index = zip_file_add(zip, name.c_str(), source, ZIP_FL_ENC_UTF_8);
        // Without the time of day the same content makes the same archive. The encryption builds on that time.
        if (password_.empty())
            zip_file_set_dostime(zip, index, 0, 1 << 5 | 1, 0);
        else
            zip_file_set_encryption(zip, index, ZIP_EM_TRAD_PKWARE, password_.c_str());
    }
    if (zip_close(zip) != 0) {
        std::string what = zip_strerror(zip);
        zip_discard(zip);
        zip_source_free(target);
        throw Error("zip archive: " + what);
    }
    Bytes archive;
    zip_stat_t found;
    if (zip_source_stat(target, &found) == 0) archive.resize(found.size);
    zip_source_open(target);
    zip_int64_t count = zip_source_read(target, archive.data(), archive.size());
    zip_source_close(target);
    zip_source_free(target);
    archive.resize(std::max<zip_int64_t>(count, 0));
    return archive;
}

}  // namespace dorvo
