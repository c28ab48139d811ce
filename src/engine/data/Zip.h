#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Value.h"

struct zip;

namespace dorvo {

/// An open zip archive. Several threads may read it at once. What can't be read fails with a `FormatError`, and so
/// does an entry as soon as it grows beyond the size that the directory claims.
class ZipReader {
public:
    /// The whole file, or `size` bytes of it from an offset on.
    static ZipReader open(const std::string& path, std::int64_t offset = 0, std::int64_t size = -1);
    static ZipReader fromMemory(Bytes archive);
    ZipReader(ZipReader&& other) noexcept;
    ~ZipReader();

    /// In the order of the archive. A name with "/" at its end is a folder.
    struct Entry {
        std::string name;
        std::int64_t size = 0;
        /// Whether the name, as a path below some folder, would lead out of that. Names come from outside: ask this
        /// before one becomes a file.
        bool leadsOut() const;
    };
    const std::vector<Entry>& entries() const { return entries_; }
    std::optional<std::size_t> find(std::string_view name) const;
    /// For entries with the traditional encryption.
    void setPassword(const std::string& password);

    Bytes read(std::size_t index) const;
    /// Hands over a large entry piece by piece, until the taker answers false.
    void read(std::size_t index, const std::function<bool(std::string_view piece)>& take) const;

private:
    struct Archive;
    explicit ZipReader(std::unique_ptr<Archive> archive);

    std::unique_ptr<Archive> archive_;
    std::vector<Entry> entries_;
};

/// Packs a zip archive in memory.
class ZipWriter {
public:
    /// With a password every entry is encrypted in the traditional way.
    explicit ZipWriter(std::string password = {}) : password_(std::move(password)) {}
    void add(const std::string& name, std::string_view content);
    Bytes finish();

private:
    std::string password_;
    std::vector<std::pair<std::string, std::string>> entries_;
};

}  // namespace dorvo
