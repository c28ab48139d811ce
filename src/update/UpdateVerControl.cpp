/*
 * Reads the heads of package files and keeps, for each path listed there, which bytes of which
 * file hold its body; the bodies themselves aren't read here. `parserPath` checks whether a
 * package is due, `readPackage` walks through its head, and `addEntries` puts the entries into
 * `lst_path`, where `getFile` finds them. The order of reading matters: a package replaces entries
 * of earlier ones, while a sub-package gives way to them. The tables are static and shared by all
 * these functions without a lock. `Update` works on a separate list of entries that may hold
 * bytes.
 */
#include "update/UpdateVerControl.h"

#include <algorithm>
#include <optional>
#include <unordered_set>

#include "base/DorvoIO.h"
#include "base/StringConcat.h"
#include "base/StringUtils.h"
#include "base/ToolUtils.h"
#include "config/CacheFolder.h"
#include "config/DorvoCore.h"
#include "config/DorvoVer.h"
#include "core/DorvoDebug.h"
#include "core/GC.h"
#include "engine/data/Compression.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/object/Text.h"
#include "engine/time/Clock.h"
#include "sdk/SDK.h"
#include "update/UpdateVerOpenFile.h"
#include "update/VersionListVO.h"

namespace dorvo {
namespace {

using Store = UpdateVerControl;

constexpr std::int32_t releaseUnusedBytes = 73;  // the feature switch
constexpr std::size_t indexOfAnyPackage = 2 << 20;

/// As records, an index takes 70 times its size. That of a large package is smaller than what it lists.
std::size_t largestIndexOf(std::int64_t packageSize) {
    // The limit on the unpacked index follows the package's size between 2 MiB and 64 MiB: a
    // package of 500 KiB may unpack to 2 MiB, one of 10 MiB to 10 MiB, one of 3 GiB to 64 MiB.
    return std::clamp(static_cast<std::size_t>(packageSize), indexOfAnyPackage, Store::largestText);
}

/// The length that stands next in a file. None when it is negative, or more than the file has left.
std::optional<std::int32_t> readLength(File& file) {
    std::uint8_t word[4];
    // A file that ends here throws, while an impossible length gives no value. `readPackage` reads
    // lengths outside its `try`, so this error reaches the caller of `parserPath` instead of
    // becoming `badIndex`.
    if (file.read(word, sizeof word) != sizeof word) throw FormatError(file.path() + " ends inside a length");
    // The bytes 16, 1, 0, 0 give 16 + 256 = 272. A last byte of 128 or more makes the number
    // negative, which the next line refuses.
    const std::int32_t length = word[0] | word[1] << 8 | word[2] << 16 | word[3] << 24;
    if (length < 0 || length > file.size() - file.position()) return std::nullopt;
    return length;
}

// Takes the persistent data folder, and on Android, when that is empty, the folder above the SDK's
// cache path. The path may still be empty afterwards, so the caller has to check it.
void resetCacheFolder() {
    CacheFolder::path = Folders::persistentData();
    if (CacheFolder::path.empty() && ToolUtils::isAndroid()) {
        CacheFolder::path = Files::above(SDK::getCachePath());
        DorvoDebug::Log("OBB-----------parser---------2", CacheFolder::path);
    }
    DorvoDebug::Log("OBB-----------parser---------3", CacheFolder::path, Folders::persistentData());
}

/// Puts the archive at the head of a package in the place of the cached scripts. False when its length is wrong.
bool takeScriptArchive(File& file) {
    const std::optional<std::int32_t> length = readLength(file);
    if (!length) return false;
    // Worked out before anything is read, so that the file ends up at the index length whether or
    // not the archive was taken.
    const std::int64_t behind = file.position() + *length;
    resetCacheFolder();
    if (!CacheFolder::path.empty()) {  // else these would be paths at the root
        const std::string archive = CacheFolder::path + "/lua.zip";
        DorvoIO::DeleteDir(CacheFolder::path + "/lua", false);
        DorvoIO::DeleteFile(archive);
        // An old archive that couldn't be deleted is left as it is, and the package's index is
        // still read.
        if (!Files::isFile(archive)) {
            DorvoDebug::Log("OBB-----------parser---------4", *length, archive);
            DorvoIO::CreateFileByByte(archive, file.read(*length));
        }
    }
    file.setPosition(behind);
    return true;
}

/// The paths that a package has added, made when it has no such list yet.
Ref<List> pathListOf(const std::string& package) {
    // A list in `cache_pkg_list`, even an empty one, is also the mark by which `parserPath` knows
    // that a package was read.
    Ref<List> paths = Store::cache_pkg_list->get(package).as<List>();
    if (!paths) Store::cache_pkg_list->set(package, paths = create<List>());
    return paths;
}

/// A record for a package's file, in the place of an earlier one.
Ref<UpdateVerOpenFile> registerFile(const std::string& path) {
    // Entries of the earlier reading were made with the old record, so that one is retired and not
    // just dropped from the table.
    if (auto earlier = Store::openFiles->get(path).as<UpdateVerOpenFile>()) earlier->retire();
    Ref<UpdateVerOpenFile> package = create<UpdateVerOpenFile>(path);
    Store::openFiles->set(path, package);
    return package;
}

// Makes the entry for one item of the index. "a/b.lua,120" with `start` 5000 gets the bytes from
// 5000 up to, but not including, 5120.
Ref<UpdateVerFile> makeEntry(const Ref<UpdateVerOpenFile>& package, const std::string& item, std::int64_t start,
                             std::int64_t fileSize) {
    Ref<UpdateVerFile> entry = create<UpdateVerFile>(package);
    // Counts on across packages, and also for items that are refused or passed over later.
    entry->index = ++Store::updateVerFile_index;
    const std::vector<std::string> parts = text::split(item, ",");
    entry->fullPath = StringUtils::remove2Line(parts[0]);
    // A length that is missing or no number becomes -1, which the next check refuses like a
    // negative one.
    entry->fileLength = parts.size() < 2 ? -1 : text::to<std::int32_t>(parts[1]).value_or(-1);
    // Compared with what is left of the file, so that no sum can overflow.
    if (entry->fileLength < 0 || entry->fileLength > fileSize - start) throw FormatError("a wrong length");
    entry->start = start;
    entry->end = start + entry->fileLength;
    return entry;
}

/// The file stands at its index. Fails with a `FormatError` at the first item that is wrong.
void addEntries(File& file, std::int32_t indexLength, bool isSubPkg, List& paths) {
    const Ref<UpdateVerOpenFile> package = registerFile(file.path());
    const std::int64_t fileSize = file.size();
    Bytes index = file.read(indexLength);
    if (!isSubPkg) index = compression::gunzip(view(index), largestIndexOf(fileSize));

    // Read again with `flag1`, a package keeps its old path list; this set keeps a path from being
    // added to it twice.
    std::unordered_set<std::string> listed;
    for (const Value& path : paths.items) listed.insert(path.text());
    // The first body begins right behind the index as it is stored, so this has to be taken after
    // the index was read; its unpacked size plays no part.
    std::int64_t start = file.position();
    for (const std::string& item : text::split(view(index), "|")) {
        if (item.empty()) continue;
        const Ref<UpdateVerFile> entry = makeEntry(package, item, start, fileSize);
        // Moves on before a sub-package's item may be passed over, because its body takes up room
        // in the file all the same. With lengths 100 and 50 from 1000 on, the second body starts
        // at 1100 even if the first item is skipped.
        start += entry->fileLength;
        const Value path = entry->fullPath;
        if (isSubPkg && Store::lst_path->find(path)) {
            DorvoDebug::Log("subpkg have res", entry->fullPath);
            continue;
        }
        Store::lst_path->remove(path);  // the order of the store is that of the packages
        Store::lst_path->set(path, entry);
        // Without `flag3` the list stays empty, and `removePkg` then has no entries to dispose.
        if (Store::flag3 && listed.insert(entry->fullPath).second) paths.items.push_back(path);
    }
}

/// A package whose head is wrong doesn't count as read: a sound one may still come in its place.
Store::Result readPackage(const std::string& path, bool hasScripts, bool isSubPkg) {
    File file(path, File::Mode::read);
    if (hasScripts && !takeScriptArchive(file)) return Store::badIndex;
    const std::optional<std::int32_t> indexLength = readLength(file);
    if (!indexLength) return Store::badIndex;
    // This marks the package as read, so it comes after both lengths have proved possible. An
    // empty index, or a fault inside the index, comes later and leaves the mark: the next reading
    // answers `alreadyRead`, unless `flag1` is set or `removePkg` was called.
    const Ref<List> paths = pathListOf(path);
    if (*indexLength == 0) return Store::emptyIndex;
    try {
        addEntries(file, *indexLength, isSubPkg, *paths);
        return Store::done;
    } catch (const FormatError&) {
        return Store::badIndex;
    }
}

}  // namespace

constinit Ref<Dictionary> UpdateVerControl::lst_path;
constinit Ref<Dictionary> UpdateVerControl::openFiles;
constinit FirstUse<Dictionary> UpdateVerControl::cache_pkg_list(+[] { return create<Dictionary>(); });
constinit FirstUse<List> UpdateVerControl::watched_(+[] { return create<List>(); });
constinit Ref<Object> UpdateVerControl::dec_gzi;
constinit Ref<Object> UpdateVerControl::dec_re;

std::int32_t UpdateVerControl::parser(const Ref<FileEntry>& fi, bool isExp, bool isSubPkg, bool isObbParse) {
    return fi ? parserPath(fi->path, isExp, isSubPkg, isObbParse) : noFile;
}

std::int32_t UpdateVerControl::parserPath(const std::string& ph, bool isExp, bool isSubPkg, bool isObbParse) {
    if (!Files::isFile(ph)) return noFile;
    DorvoDebug::Log("parser pack/", ph, isExp, isSubPkg);
    if (!lst_path) lst_path = create<Dictionary>();
    if (!openFiles) openFiles = create<Dictionary>();
    if (!flag1 && cache_pkg_list->find(ph)) {
        DorvoDebug::Log("UpdateVerControl parser error1", ph);
        return alreadyRead;
    }
    const bool hasScripts = (isExp && DorvoVer::luaFromEXP()) || isObbParse;
    if (hasScripts) DorvoDebug::Log("OBB-----------parser---------1", isObbParse, ph);
    const Result result = readPackage(ph, hasScripts, isSubPkg);
    if (result == emptyIndex) return result;
    GC::runNow(0);
    DorvoDebug::Log("parser pack end/", ph, isExp, isSubPkg);
    return result;
}

Ref<UpdateVerFile> UpdateVerControl::getFile(const std::string& ph) {
    return lst_path ? lst_path->get(StringConcat::ToLower(ph)).as<UpdateVerFile>() : nullptr;
}

Ref<FileStream> UpdateVerControl::getReader(const std::string& ph) {
    const auto package = openFiles ? openFiles->get(ph).as<UpdateVerOpenFile>() : nullptr;
    return package ? package->getReader() : nullptr;
}

// Disposes the entries on the package's path list without taking them out of `lst_path`. Dropping
// the list from `cache_pkg_list` is what lets `parserPath` read the package again.
void UpdateVerControl::removePkg(const std::string& ph) {
    if (const Ref<List> paths = cache_pkg_list->get(ph).as<List>(); paths && lst_path)
        for (const Value& path : paths->items)
            if (auto entry = lst_path->get(path).as<UpdateVerFile>()) entry->Dispose();
    cache_pkg_list->remove(ph);
    if (!openFiles) return;
    if (auto package = openFiles->get(ph).as<UpdateVerOpenFile>()) package->retire();
    openFiles->remove(ph);
}

void UpdateVerControl::closeAll() {
    if (!openFiles) return;
    // The records stay in the table, so `getReader` can still ask them for a file.
    for (auto& [path, record] : openFiles->entries)
        if (auto package = record.as<UpdateVerOpenFile>()) package->close();
}

void UpdateVerControl::watch(UpdateVerFile& entry) {
    // The entry's own flag says whether it is in the list, so it stands there once at most,
    // without a search.
    if (!std::exchange(entry.watched_, true)) watched_->items.emplace_back(&entry);
}

void UpdateVerControl::Update() {
    if (!lst_path || !flag2 || !DorvoCore::httpVersion->isOpen(releaseUnusedBytes)) return;
    // An entry stays while `fileBy` still gives something after its update. Its flag is cleared in
    // the same step that drops it, so that `watch` can take it in again.
    std::erase_if(watched_->items, [](const Value& watched) {
        const Ref<UpdateVerFile> entry = watched.as<UpdateVerFile>();
        entry->Update(Clock::time());
        entry->watched_ = entry->fileBy() != nullptr;
        return !entry->watched_;
    });
}

// The second parameter isn't used: the limit is `largestText`, whatever length is passed.
Bytes UpdateVerControl::Decompress(const Bytes& inputBytes, std::int32_t) {
    return compression::gunzip(view(inputBytes), largestText);
}

void UpdateVerControl::describe(ClassOf<UpdateVerControl>& it) {
    it.extends<Object>();
    it.constructor();
    it.function("parser", &parser);
    it.function("parserPath", &parserPath);
    it.function("getFile", &getFile);
    it.function("checkIsExist", &checkIsExist);
    it.function("getReader", &getReader);
    it.function("removePkg", &removePkg);
    it.function("closeAll", &closeAll);
    it.function("Update", &Update);
    it.function("Decompress", &Decompress);
    it.variable("lst_path", &lst_path);
    it.variable("openFiles", &openFiles);
    it.variable("cache_pkg_list", &cache_pkg_list);
    it.variable("updateVerFile_index", &updateVerFile_index);
    it.variable("flag1", &flag1);
    it.variable("flag2", &flag2);
    it.variable("flag3", &flag3);
    it.variable("flag4", &flag4);
    it.variable("flag5", &flag5);
    it.variable("dec_gzi", &dec_gzi);
    it.variable("dec_re", &dec_re);
    it.variable("watched", &watched_);
}
DORVO_CLASS(UpdateVerControl);

}  // namespace dorvo
