/*
 * Turns an archive held in memory into one value per script, keyed by module name. The size check
 * on the directory comes first; then each file entry is read, handed to `prepare`, which
 * subclasses can replace, and stored unless the result is none. A `FormatError` on the way ends
 * the whole run, so no partial dictionary is answered.
 */
#include "update/unpacking/UnzipToCache.h"

#include <algorithm>
#include <utility>

#include "engine/data/Zip.h"
#include "engine/object/Text.h"
#include "resources/ResTempData.h"
#include "update/UpdateVerControl.h"

namespace dorvo {
namespace {

/// By what the directory claims, before anything is unpacked. The reader holds each entry to that.
void checkSizes(const ZipReader& archive, std::size_t packedSize) {
    constexpr std::size_t mostGrowth = 50;
    // A small archive still gets the room of one largest script. 2 MB packed gives 100 MB, or
    // `largestText` if that is more.
    std::size_t room = std::max(UpdateVerControl::largestText, packedSize * mostGrowth);
    for (const ZipReader::Entry& entry : archive.entries()) {
        const auto size = static_cast<std::size_t>(entry.size);
        if (size > UpdateVerControl::largestText) throw FormatError(entry.name + " is too large for a script");
        if (size > room) throw FormatError("the scripts unpack to more than 50 times their archive");
        // Can't wrap below zero, as `size` was just found to be no more than `room`.
        room -= size;
    }
}

}  // namespace

UnzipToCache::UnzipToCache(const ResTempData& request, Bytes archive)
    : clientURL(request.clientURL), Password(request.Password.value_or("")), streamBytes(std::move(archive)) {}

Value UnzipToCache::unpack(const Worker::Life& life, const ScriptLoan* loan) {
    // Taken before the bytes are moved out, as `checkSizes` still needs it.
    const std::size_t packedSize = streamBytes.size();
    trace("unzip start 1", packedSize);
    ZipReader archive = ZipReader::fromMemory(std::move(streamBytes));
    checkSizes(archive, packedSize);
    archive.setPassword(Password);
    const Ref<Dictionary> luacache = create<Dictionary>();
    for (std::size_t i = 0; i < archive.entries().size(); ++i) {
        if (life.isStopping()) return {};
        const ZipReader::Entry& entry = archive.entries()[i];
        if (entry.name.empty() || entry.name.ends_with('/')) continue;
        // Cut first, then replaced: the other way round, "ui/main/login.lua" would end at the dot
        // after "ui".
        const std::string name = text::replace(entry.name.substr(0, entry.name.find('.')), "/", ".");
        Value script = prepare(name, archive.read(i), loan);
        if (script.isNone()) continue;
        if (luacache->find(name)) throw FormatError("the archive has two scripts named " + name);
        luacache->set(name, std::move(script));
    }
    trace("unzip end: " + clientURL);
    return luacache;
}

void UnzipToCache::describe(ClassOf<UnzipToCache>& it) { it.extends<ZipWorker>(); }
DORVO_CLASS(UnzipToCache);

}  // namespace dorvo
