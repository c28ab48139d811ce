/*
 * Opens, reads and writes packages: a header of 16 bytes followed by a zip archive. Archive::open
 * checks the header, then the archive's directory against the size limits, and the package shares
 * the Archive that results with the readers it hands out. open() turns a failure into a line in
 * the log and none; openLater() does the same work through Background and reports by a
 * PackageRequest. pack() writes the format and holds its own result to the same limits.
 */
#include "engine/assets/AssetPackage.h"

#include <algorithm>
#include <unordered_map>

#include "engine/data/Zip.h"
#include "engine/files/File.h"
#include "engine/files/Folders.h"
#include "engine/log/Log.h"
#include "engine/object/Text.h"
#include "engine/threads/Background.h"

namespace dorvo {
namespace {

// The header: seven letters, whether the first asset is the main one, and the archive's length in 8 bytes, the lowest
// first.
constexpr std::string_view mark = "dorvoAP";
// 7 letters, 1 byte for the main asset and 8 for the length.
constexpr std::size_t headerSize = 16;

std::int64_t lengthIn(const Bytes& header) {
    std::uint64_t length = 0;
    // The size is tested first, so that the reads below, and the callers' look at the byte behind
    // the mark, stay within the header.
    if (header.size() < headerSize || !std::equal(mark.begin(), mark.end(), header.begin()))
        throw FormatError("it is no asset package");
    // Goes from byte 15 down to byte 8, the highest first: bytes 44, 1 and six zeros give 1 * 256
    // + 44 = 300.
    for (std::size_t i = headerSize; i-- > mark.size() + 1;) length = length << 8 | header[i];
    // A length with the top bit set turns negative here, and both callers reject that.
    return static_cast<std::int64_t>(length);
}

constexpr std::size_t longestName = 512;
constexpr std::int64_t largestAsset = 256 << 20;
constexpr std::int64_t alwaysAllowed = 64 << 20, mostGrowth = 50;  // for all assets together

/// By what the directory claims. The reader holds each entry to that while it unpacks.
ZipReader withinLimits(ZipReader zip, std::int64_t length) {
    // A package of 1 MB may unpack to 64 MB, one of 2 MB to 100 MB. The callers have already held
    // the length to the real size of the package, which keeps the product small.
    std::int64_t room = std::max(alwaysAllowed, length * mostGrowth);
    for (const ZipReader::Entry& entry : zip.entries()) {
        if (entry.name.size() > longestName) throw FormatError("a name in it is longer than 512 bytes");
        // Tested before the subtraction below, as a negative size would add to the room.
        if (entry.size < 0 || entry.size > largestAsset) throw FormatError(entry.name + " is larger than 256 MB");
        if ((room -= entry.size) < 0) throw FormatError("it unpacks to more than 50 times its size");
    }
    return zip;
}

void warn(const std::string& name, const std::exception& error) {
    log::warning("the package " + name + " can't be opened: " + error.what());
}

}  // namespace

// What is read from a package, shared as const between the package, its readers and the work in
// the background.
struct AssetPackage::Archive {
    ZipReader zip;
    bool firstIsMain;

    static std::shared_ptr<const Archive> open(const std::string& path, std::int64_t offset) {
        File file(path, File::Mode::read);
        file.setPosition(offset);
        Bytes header = file.read(headerSize);
        std::int64_t length = lengthIn(header), start = offset + static_cast<std::int64_t>(headerSize);
        // Compares with what is left behind the header; start + length could overflow for a huge
        // length. Bytes after the archive are allowed, as the package may lie in the middle of a
        // file.
        if (length < 0 || length > file.size() - start) throw FormatError("it is cut off");
        // The zip reader gets the path and the range, since the file opened above serves just for
        // the header.
        ZipReader zip = withinLimits(ZipReader::open(path, start, length), length);
        return std::make_shared<Archive>(Archive{std::move(zip), header[mark.size()] != 0});
    }
    static std::shared_ptr<const Archive> open(Bytes package) {
        std::int64_t length = lengthIn(package);
        // Must be read before the header is erased below.
        bool firstIsMain = package[mark.size()] != 0;
        // The subtraction can't wrap, because lengthIn() has refused anything shorter than the
        // header.
        if (length < 0 || length > static_cast<std::int64_t>(package.size() - headerSize))
            throw FormatError("it is cut off");
        package.erase(package.begin(), package.begin() + headerSize);
        package.resize(length);
        ZipReader zip = withinLimits(ZipReader::fromMemory(std::move(package)), length);
        return std::make_shared<Archive>(Archive{std::move(zip), firstIsMain});
    }
};

AssetPackage::AssetPackage(std::shared_ptr<const Archive> archive) : archive_(std::move(archive)) {
    std::vector<std::string> names;
    // Keeps the order of the directory, so an index into the names is also the index of the entry
    // in the zip. reader(), fileSize() and mainAsset() depend on that.
    for (const ZipReader::Entry& entry : archive_->zip.entries()) names.push_back(text::toLower(entry.name));
    setNames(std::move(names), true);
}

Ref<AssetPackage> AssetPackage::open(const std::string& path, std::int64_t offset) {
    try {
        // The path is resolved inside the try, so a failure there is logged like a damaged
        // package.
        return create<AssetPackage>(Archive::open(Folders::fileToLoad(path), offset));
    } catch (const std::exception& error) {
        warn(path, error);
        return nullptr;
    }
}

Ref<AssetPackage> AssetPackage::open(Bytes package) {
    try {
        return create<AssetPackage>(Archive::open(std::move(package)));
    } catch (const std::exception& error) {
        warn("in memory", error);
        return nullptr;
    }
}

template <class Open>
Ref<PackageRequest> AssetPackage::openBeside(const std::string& name, Open open) {
    // Carries the archive from the first function below to the second; it stays empty when opening
    // fails.
    struct Work {
        std::shared_ptr<const Archive> archive;
    };
    auto work = std::make_shared<Work>();
    Ref<PackageRequest> request = create<PackageRequest>();
    Background::run(
        0,  // only its directory is read
        [work, name, open]() mutable {
            // The error ends here, so the second function still finds the request to complete, and
            // done_ is set after a failure too.
            try {
                work->archive = open();
            } catch (const std::exception& error) {
                warn(name, error);
            }
        },
        [work, request] {
            // The package is created here and not above, because its constructor enters it in the
            // list of sources that all share. It is stored before done_ is set, so a finished
            // request already has its result.
            if (work->archive) request->package_ = create<AssetPackage>(work->archive);
            request->done_ = true;
        });
    return request;
}

Ref<PackageRequest> AssetPackage::openLater(const std::string& path, std::int64_t offset) {
    return openBeside(path, [path, offset] { return Archive::open(Folders::fileToLoad(path), offset); });
}
Ref<PackageRequest> AssetPackage::openLater(Bytes package) {
    return openBeside("in memory",
                      [package = std::move(package)]() mutable { return Archive::open(std::move(package)); });
}

AssetSource::Read AssetPackage::reader(std::size_t index) const {
    // Holds its own reference to the archive, so a read that is still to come works even after
    // unload() has dropped the package's.
    return [archive = archive_, index] { return archive->zip.read(index); };
}

std::int64_t AssetPackage::fileSize(std::size_t index) const { return archive_->zip.entries()[index].size; }

Ref<Object> AssetPackage::mainAsset() {
    // After unload() there is no archive to look into, so this has to come first.
    requireAlive();
    return archive_->firstIsMain && !names().empty() ? load(names().front(), classOf<Object>()) : nullptr;
}

void AssetPackage::unload(bool withAssets) {
    // A second call does nothing.
    if (isDestroyed()) return;
    if (withAssets) destroyAll();
    releaseHeld();
    archive_ = nullptr;
    markDestroyed();
}

Bytes AssetPackage::pack(const std::vector<std::pair<std::string, std::string>>& files, bool firstIsMain) {
    ZipWriter writer;
    // Keys are the lower-case names, values the names as given, which point into the files and
    // serve for the message: Ui/A.png and ui/a.png are refused together.
    std::unordered_map<std::string, std::string_view> given;  // by the name in the package
    for (auto& [name, content] : files) {
        auto [entry, isNew] = given.emplace(text::toLower(name), name);
        if (!isNew) throw ArgumentError(std::string(entry->second) + " and " + name + " are one name in a package");
        writer.add(entry->first, content);
    }
    Bytes archive = writer.finish(), package(mark.begin(), mark.end());
    // Reads the finished archive back, so a package that open() would refuse for its sizes or
    // names already fails here. Without files there is no entry to test.
    if (!files.empty()) withinLimits(ZipReader::fromMemory(archive), std::ssize(archive));
    package.push_back(firstIsMain);
    // The lowest byte first, as lengthIn() expects it.
    for (int i = 0; i < 8; ++i) package.push_back(static_cast<std::uint8_t>(archive.size() >> (8 * i)));
    package.insert(package.end(), archive.begin(), archive.end());
    return package;
}

void AssetPackage::describe(ClassOf<AssetPackage>& it) {
    it.extends<AssetSource>();
    it.abstract();
    it.function(
        "LoadFromFile",
        +[](std::string path, std::optional<std::int64_t> offset) { return open(path, offset.value_or(0)); });
    it.function(
        "LoadFromFileAsync",
        +[](std::string path, std::optional<std::int64_t> offset) { return openLater(path, offset.value_or(0)); });
    it.function("LoadFromMemory", +[](Bytes package) { return open(std::move(package)); });
    it.function("LoadFromMemoryAsync", +[](Bytes package) { return openLater(std::move(package)); });
    it.property("mainAsset", &AssetPackage::mainAsset);
    it.operation("Unload", &AssetPackage::unload);
}

void PackageRequest::describe(ClassOf<PackageRequest>& it) {
    it.extends<PendingOperation>();
    it.abstract();
    it.property("package", &PackageRequest::package);
}
DORVO_CLASS(AssetPackage);
DORVO_CLASS(PackageRequest);

}  // namespace dorvo
