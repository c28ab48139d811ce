/*
 * Reads zip archives from a file or from memory through libzip, and packs new ones in memory.
 * Opening copies the name and size of each entry into a list, which then answers lookups without
 * the library. Content is unpacked piece by piece, with the library locked anew for each piece, so
 * threads can share one archive. For an archive in a file the library calls back into a source
 * object, which remembers when the file itself was at fault, so that the error can name it.
 */
#include "engine/data/Zip.h"

#include <zip.h>

#include <algorithm>
#include <mutex>
#include <utility>

#include "engine/files/FileError.h"
#include "engine/files/MappedFile.h"
#include "engine/object/Error.h"
#include "engine/object/Text.h"

namespace dorvo {
namespace {

// The text is copied before the error is finished, because the library's string belongs to it.
[[noreturn]] void fail(zip_error_t* error, const std::optional<std::string>& cause = {}) {
    const std::string what = cause.value_or(zip_error_strerror(error));
    zip_error_fini(error);
    throw FormatError("zip archive: " + what);
}

/// A file, as the library asks for it.
class FileSource {
public:
    FileSource(const std::string& path, std::int64_t offset, std::int64_t size) : file_(path, offset, size) {}
    bool isEmpty() const { return file_.size() == 0; }
    // The library keeps this bare pointer, so the object must stay where it is and outlive the
    // archive. `Archive` lives on the heap for as long as the reader does, and moving a reader
    // moves only the pointer to it.
    zip_source_t* make(zip_error_t* error) { return zip_source_function_create(&answer, this, error); }

    /// From now on the library only reads what is asked for. Till then it reads the directory name by name, and looks
    /// at assets beside it that nobody wants yet.
    void endDirectory() {
        ahead_.reset();
        // A gap met while reading ahead may lie in bytes that nobody asked for. Left standing, it
        // would be blamed for a later failure of another kind.
        hasGap_ = false;
    }
    /// Why the library has failed, if that was the file's fault: it only says itself that the archive ends too soon.
    std::optional<std::string> takeFault() {
        if (!std::exchange(hasGap_, false)) return std::nullopt;
        return "a part of " + file_.path() + " can't be read";
    }

private:
    static zip_int64_t answer(void* source, void* data, zip_uint64_t length, zip_source_cmd_t command) {
        FileSource& self = *static_cast<FileSource*>(source);
        switch (command) {
            case ZIP_SOURCE_OPEN: return self.position_ = 0;
            case ZIP_SOURCE_READ: return self.read(data, length);
            case ZIP_SOURCE_SEEK: {
                // Works out the new place for all three kinds of seek. For one outside the file it
                // answers below 0, and the position stays as it was.
                const zip_int64_t found =
                    zip_source_seek_compute_offset(self.position_, self.file_.size(), data, length, nullptr);
                if (found < 0) return -1;
                self.position_ = found;
                return 0;
            }
            case ZIP_SOURCE_TELL: return self.position_;
            case ZIP_SOURCE_STAT: {
                auto& facts = *static_cast<zip_stat_t*>(data);
                zip_stat_init(&facts);
                facts.valid = ZIP_STAT_SIZE;
                facts.size = self.file_.size();
                return sizeof facts;
            }
            case ZIP_SOURCE_ERROR: {
                zip_error_t error;
                zip_error_init_with_code(&error, ZIP_ER_READ);
                return zip_error_to_data(&error, data, length);
            }
            case ZIP_SOURCE_SUPPORTS:
                return zip_source_make_command_bitmap(ZIP_SOURCE_OPEN, ZIP_SOURCE_READ, ZIP_SOURCE_CLOSE,
                                                      ZIP_SOURCE_STAT, ZIP_SOURCE_ERROR, ZIP_SOURCE_FREE,
                                                      ZIP_SOURCE_SEEK, ZIP_SOURCE_TELL, ZIP_SOURCE_SUPPORTS, -1);
            // Closing and freeing end up here. They have nothing to do, since the archive owns
            // this object and not the library.
            default: return 0;
        }
    }

    zip_int64_t read(void* data, zip_uint64_t length) {
        // Cuts the request at the end of the file: at position 90 of 100, a request for 64 bytes
        // gives 10. At the end it gives 0, which tells the library that nothing follows.
        const std::int64_t count = std::min<std::int64_t>(length, file_.size() - position_);
        if (ahead_) {
            readAhead(data, count);
        } else {
            hasGap_ = !file_.read(data, count, position_);
            if (hasGap_) return -1;
        }
        position_ += count;
        return count;
    }

    void readAhead(void* data, std::int64_t count) {
        // Fills the buffer anew unless it holds all that is wanted. With 65536 bytes from 1000 on,
        // it ends at 66536: a read of 46 bytes at 66500 would end at 66546, so a new block starts
        // at 66500.
        if (position_ < aheadFrom_ || position_ + count > aheadFrom_ + std::ssize(*ahead_)) {
            constexpr std::int64_t block = 1 << 16;
            ahead_->resize(std::min(std::max(count, block), file_.size() - position_));
            aheadFrom_ = position_;
            // A gap is only noted here and doesn't stop the reading. The `|=` keeps an earlier one
            // in mind when a later block reads well.
            hasGap_ |= !file_.read(ahead_->data(), ahead_->size(), position_);
        }
        std::copy_n(ahead_->begin() + (position_ - aheadFrom_), count, static_cast<std::uint8_t*>(data));
    }

    const MappedFile file_;
    std::int64_t position_ = 0, aheadFrom_ = 0;
    std::optional<Bytes> ahead_ = Bytes();  // until the directory is read
    bool hasGap_ = false;                   // the library has met something that can't be read
};

}  // namespace

// Goes by the parts of the name and doesn't resolve them: "a/../b" counts as leading out although
// it would end inside, while "a..b" doesn't. A colon anywhere counts too, which covers drives such
// as "C:".
bool ZipReader::Entry::leadsOut() const {
    std::string path = text::replace(name, "\\", "/");
    if (path.starts_with('/') || path.find(':') != path.npos) return true;
    std::vector<std::string> parts = text::split(path, "/");
    return std::find(parts.begin(), parts.end(), "..") != parts.end();
}

struct ZipReader::Archive {
    std::optional<FileSource> file;  // in memory where there is none
    Bytes memory;
    zip_t* zip = nullptr;
    // `lock` guards the library's state, `next` is held only while waiting for `lock`.
    std::mutex lock, next;

    /// The library serves one thread at a time. They take turns: a small entry doesn't wait for all of a large one.
    std::unique_lock<std::mutex> takeTurn() {
        // The thread that waits for the lock holds `next`, and the others queue behind it. One
        // that has just finished a piece must get `next` first, so it can't snatch the lock back
        // from the one waiting.
        std::lock_guard waiting(next);
        return std::unique_lock(lock);
    }

    void open() {
        // The library takes an empty one for an archive without entries.
        if (file ? file->isEmpty() : memory.empty()) throw FormatError("zip archive: empty");
        zip_error_t error;
        zip_error_init(&error);
        zip_source_t* source =
            file ? file->make(&error) : zip_source_buffer_create(memory.data(), memory.size(), 0, &error);
        if (!source) fail(&error);
        // From here on a successful archive owns the source. After a failure it is still ours to
        // free.
        zip = zip_open_from_source(source, ZIP_RDONLY, &error);
        if (!zip) {
            zip_source_free(source);
            fail(&error, file ? file->takeFault() : std::nullopt);
        }
        if (file) file->endDirectory();
    }
    // Runs before the members are destroyed, so the library can still reach the file or the memory
    // while it lets go of them.
    ~Archive() {
        if (zip) zip_discard(zip);
    }
};

ZipReader::ZipReader(std::unique_ptr<Archive> archive) : archive_(std::move(archive)) {
    zip_int64_t count = zip_get_num_entries(archive_->zip, 0);
    for (zip_int64_t i = 0; i < count; ++i) {
        zip_stat_t found;
        // One bad entry rejects the whole archive. Skipping it would shift the list against the
        // library's own numbers, which `read` relies on.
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
    archive->open();
    return ZipReader(std::move(archive));
}

ZipReader ZipReader::fromMemory(Bytes content) {
    auto archive = std::make_unique<Archive>();
    archive->memory = std::move(content);
    archive->open();
    return ZipReader(std::move(archive));
}

std::optional<std::size_t> ZipReader::find(std::string_view name) const {
    // Of several entries with the same name the first one is found.
    auto found = std::find_if(entries_.begin(), entries_.end(), [&](const Entry& one) { return one.name == name; });
    return found == entries_.end() ? std::nullopt : std::optional<std::size_t>(found - entries_.begin());
}

void ZipReader::setPassword(const std::string& password) {
    auto turn = archive_->takeTurn();
    zip_set_default_password(archive_->zip, password.c_str());
}

void ZipReader::read(std::size_t index, const std::function<bool(std::string_view)>& take) const {
    const Entry& entry = entries_.at(index);
    auto failure = [&](const std::string& what) { return FormatError("zip archive: " + entry.name + ": " + what); };
    auto failureOf = [&](zip_error_t* error) {
        // Called only while a turn is held, since the flag and the library's error may change as
        // soon as another thread gets its turn.
        std::optional<std::string> cause = archive_->file ? archive_->file->takeFault() : std::nullopt;
        return failure(cause.value_or(zip_error_strerror(error)));
    };
    auto close = [this](zip_file_t* file) {
        auto turn = archive_->takeTurn();
        zip_fclose(file);
    };
    // Its deleter takes a turn of its own and would wait forever if this thread still held one.
    // Hence each turn below ends in an inner scope, also when something is thrown.
    std::unique_ptr<zip_file_t, decltype(close)> file(nullptr, close);
    {
        auto turn = archive_->takeTurn();
        file.reset(zip_fopen_index(archive_->zip, index, 0));
        if (!file) throw failureOf(zip_get_error(archive_->zip));
    }
    std::string piece(1 << 16, '\0');
    auto readPiece = [&] {
        auto turn = archive_->takeTurn();
        zip_int64_t count = zip_fread(file.get(), piece.data(), piece.size());
        if (count < 0) throw failureOf(zip_file_get_error(file.get()));
        return count;
    };
    for (std::int64_t read = 0, count; (count = readPiece()) > 0;) {
        // Checked before the piece is handed over: if an entry claims 100 bytes and its first
        // piece has 150, the taker gets nothing of it. The taker runs without the lock, so a slow
        // one doesn't hold up other threads.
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
    // Closing the archive gives up its hold on the target. This second one keeps the packed bytes
    // alive until they are read below.
    zip_source_keep(target);
    for (auto& [name, content] : entries_) {
        // Only names that need it are marked as UTF-8. Newer libraries would mark all, and change every archive.
        if (name.ends_with('/')) {
            zip_dir_add(zip, name.c_str(), ZIP_FL_ENC_GUESS);
            continue;
        }
        // The content isn't copied. The library reads it only in `zip_close`, so the entries must
        // stay unchanged till then.
        zip_source_t* source = zip_source_buffer(zip, content.data(), content.size(), 0);
        zip_int64_t index = zip_file_add(zip, name.c_str(), source, ZIP_FL_ENC_GUESS);
        // Without the time of day the same content makes the same archive. The encryption builds on that time.
        if (password_.empty())
            zip_file_set_dostime(zip, index, 0, 1 << 5 | 1, 0);
        else
            zip_file_set_encryption(zip, index, ZIP_EM_TRAD_PKWARE, password_.c_str());
    }
    // The packing happens here. After a failure the archive is still open, so its message is
    // copied first, then the archive is discarded and our own hold on the target released.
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
