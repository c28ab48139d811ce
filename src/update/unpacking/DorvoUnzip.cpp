/*
 * Unpacks a zip archive entry by entry inside a worker, asking before each entry and after each
 * piece whether it should stop. Errors aren't caught here, so the first one ends the unpacking and
 * passes to the caller of unpack.
 */
#include "update/unpacking/DorvoUnzip.h"

#include "engine/data/Zip.h"
#include "engine/files/Files.h"
#include "engine/files/Folders.h"
#include "engine/files/NewFile.h"

namespace dorvo {
namespace {

void extract(const ZipReader& archive, std::size_t index, const std::string& path, const Worker::Life& life) {
    NewFile file(path);
    archive.read(index, [&](std::string_view piece) {
        file.write(piece);
        return !life.isStopping();
    });
    // A stopped read may have delivered just part of the entry, so the file is left unfinished and
    // doesn't appear under its name.
    if (!life.isStopping()) file.finish();
}

}  // namespace

Value DorvoUnzip::unpack(const Worker::Life& life, const ScriptLoan*) {
    if (clientURL.empty()) throw ArgumentError("there is no folder to unzip into");
    const ZipReader archive = ZipReader::open(Folders::plainPath(httpURL));
    for (std::size_t i = 0; i < archive.entries().size(); ++i) {
        if (life.isStopping()) return {};
        const ZipReader::Entry& entry = archive.entries()[i];
        const std::string path = Folders::plainPath(clientURL) + "/" + entry.name;
        // This test comes first, so such a name creates neither a folder nor a file.
        if (entry.leadsOut())
            trace("unzip skips", entry.name);
        else if (path.ends_with('/') || path.ends_with('\\'))
            Files::createFolder(path);
        else
            extract(archive, i, path, life);
    }
    trace("unzip end: " + httpURL + "/client:" + clientURL);
    return {};
}

void DorvoUnzip::describe(ClassOf<DorvoUnzip>& it) { it.extends<ZipWorker>(); }
DORVO_CLASS(DorvoUnzip);

}  // namespace dorvo
